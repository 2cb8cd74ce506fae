#include "app/copying.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "canvas/element_clipboard.h"
#include "canvas/new_element.h"
#include "canvas/selected_elements.h"
#include "canvas/selecting.h"
#include "canvas/text_place.h"
#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "doc/taken_pictures.h"
#include "files/element_import.h"
#include "geometry/element_sets.h"
#include "geometry/orientation.h"
#include "kits/imaging/dib_conversion.h"
#include "picture/picture_clipboard.h"
#include "picture/picture_saving.h"
#include "picture_dialogs/picture_insert.h"
#include "render/element_drawer.h"
#include "strings_main.h"
#include "support/clipboard.h"
#include "support/folders.h"
#include "support/measure.h"
#include "support/paths.h"
#include "ui/questions.h"

bool app_suits_any_format(const ElementRecord& element)
{
    return element.kind != ElementKind::db_field && !ser_is_spread(element);
}

bool app_can_be_copied(const ElementRecord& element) { return app_suits_any_format(element) && !element.is_edit_box(); }

void app_duplicate_selection()
{
    if (!doc_has_room_for(static_cast<int>(g_open.selection.size())))
        return;
    canvas_insert_copies(geo_copy_elements(g_open.document.elements(), g_open.selection));
    ui_show_notice(txt::duplikat_befindet_genau_sich_auf_dem);
}

void app_take_selection() { canvas_take_elements(g_open.document, g_open.selection); }

// In dots of 1/300 inch, on white paper
template <class Draw>
static Dib painted(const RECT& area, Draw draw)
{
    const PixelBitmap paper(width_of(area), height_of(area));
    if (!paper.pixels)
        return {};
    {
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, paper.bitmap.get());
        PatBlt(dc, 0, 0, paper.width, paper.height, WHITENESS);
        SetViewportOrgEx(dc, -area.left, -area.top, nullptr);
        draw(static_cast<HDC>(dc));
    }
    return dib_from_bitmap(paper.bitmap.get());
}

static View view_in_dots(int orientation)
{
    View view;
    view.zoom = 1 / dots_per_unit;
    view.target = View::preview;
    view.orientation = orientation;
    geo_apply_label_size(g_open.document, view);
    return view;
}

static Dib selection_picture()
{
    if (g_open.selection.size() == 1 && canvas_selected_elements().front()->bitmap)
        return canvas_selected_elements().front()->bitmap;
    const View view = view_in_dots(g_open.view.orientation);
    const Elements& elements = g_element_clipboard.elements;
    const RECT box = geo_orient_rect(geo_unit_view(g_open.document, view.orientation), g_element_clipboard.box);
    const auto dots = [](LONG units) { return cut(units * dots_per_unit); };
    return painted({dots(box.left), dots(box.top), dots(box.right), dots(box.bottom)}, [&](HDC dc) {
        for (const ElementRecord& element : elements)
            draw_element(dc, {g_open.document, view}, elements, element);
    });
}

// As it is read, whichever line was written first. Nothing unless all that is selected is text
static std::string selected_text()
{
    std::vector<ElementRecord*> elements = canvas_selected_elements();
    std::ranges::stable_sort(elements, {}, [](const ElementRecord* element) {
        const RECT box = canvas_box_to_read(*element);
        return std::pair(box.top, box.left);
    });
    std::string text;
    for (const ElementRecord* element : elements) {
        if (!element->is_text() || element->kind == ElementKind::db_field)
            return {};
        const std::string& part = doc_content(*element);
        if (!part.empty())
            text += (text.empty() ? "" : "\r\n") + part;
    }
    return text;
}

// The elements themselves, for this program, as the file of a label
static UINT elements_format()
{
    static const UINT format = RegisterClipboardFormatA("Quorvantel:Elements");
    return format;
}

static bool add_elements_to_clipboard(HWND owner)
{
    const Elements& elements = g_element_clipboard.elements;
    if (std::ranges::any_of(elements, &ElementRecord::is_edit_box))
        return false;
    Document label = doc_new_on_format(g_open.document.format, 1);
    label.elements() = elements;
    label.database = g_open.document.database;
    label.orientation = g_open.view.orientation;
    return add_to_clipboard(owner, elements_format(), doc_build_label_file(label, {.single_label = true}));
}

// Those that another running program has pasted or edited go when it ends.
static void take_temporary_pictures(Elements& elements)
{
    for (const NamedFile& file : doc_named_files({&elements})) {
        if (!app_get_file_name(*file.path).starts_with(temporary_picture) || file.path->starts_with(folders.temp))
            continue;
        const std::string own = pic_new_temp_file(file_extension(*file.path));
        if (CopyFileA(file.path->c_str(), own.c_str(), TRUE))
            *file.path = own;
    }
}

bool app_has_elements_on_clipboard() { return IsClipboardFormatAvailable(elements_format()); }

bool app_take_from_system_clipboard(HWND owner)
{
    const Bytes bytes = read_clipboard(owner, elements_format());
    if (bytes.empty())
        return false;
    Document label = doc_parse_label_file(bytes, "", {.single_label = true}).document;
    complete_elements(label, "");
    const auto has_lost_picture = [](const ElementRecord& e) { return e.has_picture() && !e.bitmap; };
    if (label.elements().empty() || std::ranges::any_of(label.elements(), has_lost_picture))
        return false;
    take_temporary_pictures(label.elements());
    return file_take_elements(owner, std::move(label));
}

// For others never both: they would paste the text twice.
bool app_fill_system_clipboard(HWND owner)
{
    if (const std::string text = selected_text(); !text.empty())
        write_clipboard_text(owner, text);
    else if (const Dib picture = selection_picture())
        pic_copy_to_clipboard(owner, picture);
    else
        return false;
    return add_elements_to_clipboard(owner);
}

static constexpr DialogLook save_look = {
    .position_key = "SaveDialog", .help_page = "Arbeitsfläche_speichern.htm", .movie = "IM0208.SCM"};

void app_save_label_picture(HWND owner)
{
    static PictureSaveDialog dialog = {txt::datei_speichern_unter, "BildSave", 2, true, 55, {}, save_look};
    dialog.name = g_open.path.empty() ? "" : file_stem(g_open.path);
    const View view = view_in_dots(g_open.view.orientation);
    const Dib label = painted({0, 0, view.shown_width_px(), view.shown_height_px()}, [&](HDC dc) {
        draw_element_array(dc, {g_open.document, view}, g_open.document.elements(), {0, 0});
    });
    pic_save_by_dialog(owner, label, dialog);
}
