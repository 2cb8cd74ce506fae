#include "picture_dialogs/picture_insert.h"

#include <cstdio>

#include "canvas/new_element.h"
#include "canvas/selected_elements.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/open_document.h"
#include "doc/taken_pictures.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/free_place.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/picture_frame.h"
#include "geometry/seen_place.h"
#include "kits/imaging/picture_file.h"
#include "picture/builtin_symbols.h"
#include "picture/picture_clipboard.h"
#include "picture/picture_element.h"
#include "picture/picture_errors.h"
#include "picture/picture_loading.h"
#include "picture_dialogs/picture_open_dialog.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/main_window.h"
#include "ui/wait_cursor.h"

// What a new picture may take of the label or its work area, label units as the user sees them
static SIZE room_for_picture()
{
    const Document& document = g_open.document;
    const RECT room = geo_get_room(document, geo_unit_view(document, g_open.view.orientation));
    const int edge = document.work_area() ? 2 : 1;
    return {width_of(room) - edge, height_of(room) - edge};
}

// A photo that covers the label reaches beyond it on all sides alike: where it ends at an edge, cutting leaves it
// white.
static void centre_on_covered_label(ElementRecord& photo)
{
    const Scene units = {g_open.document, geo_unit_view(g_open.document, g_open.view.orientation)};
    const RECT label = geo_get_room_for_new(units.document, units.view), box = geo_get_element_view_box(units, photo);
    const SIZE beyond = {width_of(box) - width_of(label), height_of(box) - height_of(label)};
    if (beyond.cx >= 0 && beyond.cy >= 0)
        geo_set_seen_place(units, photo, {label.left - beyond.cx / 2, label.top - beyond.cy / 2});
}

// A large one would cover what is there, but mostly has room beside it when it is smaller. Nobody wants a tiny one.
static ElementRecord make_placed(const Dib& picture, const std::string& file, std::optional<COLORREF> transparent)
{
    constexpr int least_percent = 30, step = 2;
    const SIZE room = room_for_picture();
    ElementRecord largest = pic_make_element(picture, file, room, transparent);
    if (canvas_place_new_element(largest) || !doc_is_filled(g_open.document.elements()))
        return largest;
    for (int percent = 100 - step; percent >= least_percent; percent -= step) {
        const SIZE part = {MulDiv(room.cx, percent, 100), MulDiv(room.cy, percent, 100)};
        ElementRecord smaller = pic_make_element(picture, file, part, transparent);
        if (canvas_place_new_element(smaller))
            return smaller;
    }
    return largest;
}

static void put_into_frame(ElementRecord& element, Dib picture, const std::string& file,
                           std::optional<COLORREF> transparent)
{
    if (element.is_cut_picture() || element.has_style(style_cropped)) {
        const SIZE pixels_before = {element.bitmap.width(), element.bitmap.height()};
        pic_take_next_picture(element, std::move(picture), file, transparent);
        geo_show_part_of_next(element, pixels_before);
    } else {
        const ElementRecord before = element;
        element.kind = ElementKind::picture;
        pic_take_picture(element, std::move(picture), file, transparent);
        geo_take_new_proportions(element, geo_get_unturned_picture_size(element));  // also where it was stretched
        geo_bring_onto_label(g_open.scene(), before, element);
    }
}

// Photos that are loaded label by label lie at one place. Nothing: it is taken here.
static std::optional<ElementRecord> make_like_on_label_before(const Dib& picture, const std::string& file,
                                                              std::optional<COLORREF> transparent)
{
    auto element = canvas_photo_of_label_before();
    if (!element)
        return std::nullopt;
    put_into_frame(*element, picture, file, transparent);
    ser_take_group_of(*element, {});
    element->origin = element->edition = element->help_line = element->help_line_align = 0;
    ElementRecord free = *element;
    return geo_find_free_place(g_open.scene(), free) && free == *element ? element : std::nullopt;
}

bool pic_insert_new(const Dib& picture, const std::string& file, std::optional<COLORREF> transparent)
{
    if (auto element = make_like_on_label_before(picture, file, transparent))
        return canvas_insert_element(std::move(*element));
    ElementRecord element = make_placed(picture, file, transparent);
    geo_bring_onto_label(g_open.scene(), element);
    centre_on_covered_label(element);
    return canvas_insert_element(std::move(element));
}

static std::optional<int> selected_picture() { return canvas_selected_alone(pic_is_image); }

bool pic_insert_picture(Dib picture, const std::string& file, std::optional<COLORREF> transparent)
{
    const auto replaced = selected_picture();
    if (!replaced)
        return pic_insert_new(picture, file, transparent);
    ElementRecord element = g_open.document.elements()[*replaced];
    put_into_frame(element, std::move(picture), file, transparent);
    canvas_change_element(*replaced, std::move(element));
    return true;
}

bool pic_insert_file(std::string path, std::optional<COLORREF> transparent)
{
    Dib picture = pic_load_file_dib(path);
    return picture && pic_insert_picture(std::move(picture), path, transparent);
}

bool pic_ask_what_it_replaces(HWND owner)
{
    return !selected_picture() || canvas_ask_to_replace_selected(owner, txt::markiertes_bild_ersetzen);
}

bool pic_open_picture_file(HWND owner)
{
    const auto choice = pic_choose_picture_file(owner);
    return choice && pic_ask_what_it_replaces(owner) && pic_insert_file(choice->path, choice->transparent);
}

std::string pic_new_temp_file(const std::string& extension)
{
    static int number = 0;  // goes on, so that steps back find their pictures
    std::string path;
    do {
        char name[32];
        snprintf(name, sizeof name, "%s%.3d", temporary_picture, number++);
        path = join_path(folders.temp, name) + extension;
    } while (file_exists(path));
    return path;
}

std::string pic_save_in_temp_file(HWND owner, const Dib& picture, const std::string& made_from)
{
    const WaitCursor wait;
    const PictureForm form = form_to_keep(picture.bits_per_pixel() == 32 ? "" : made_from);  // photos have no holes
    const std::string file = pic_new_temp_file(form.extension);
    const PictureError error = save_picture_file(file, picture, form.kind, picture.bits_per_pixel(), form.quality);
    if (error == PictureError::none)
        return file;
    pic_show_kit_error(owner, error, txt::fehler, file);
    return "";
}

bool pic_paste_clipboard_picture(HWND owner)
{
    const Dib picture = pic_clipboard_picture(owner);
    if (!picture)
        return false;
    if (const std::string file = pic_save_in_temp_file(owner, picture);
        !file.empty() && pic_ask_what_it_replaces(owner))
        pic_insert_picture(picture, file);
    return true;
}

bool pic_insert_euro_symbol()
{
    auto symbol = pic_make_symbol("Euro", {});
    if (symbol)
        canvas_place_new_element(*symbol);
    if (!symbol || !geo_bring_onto_label(g_open.scene(), *symbol)) {
        ui_error(g_hwnd_main, txt::passt_nicht_komplett_auf_die_11500);
        return false;
    }
    return canvas_insert_element(std::move(*symbol));
}
