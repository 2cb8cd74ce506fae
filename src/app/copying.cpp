#include "app/copying.h"

#include <algorithm>

#include "app/command_steps.h"
#include "canvas/element_clipboard.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "files/document_files.h"
#include "geometry/element_sets.h"
#include "geometry/orientation.h"
#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/picture_file.h"
#include "picture/picture_clipboard.h"
#include "render/label_painter.h"
#include "strings_main.h"
#include "support/clipboard.h"
#include "support/measure.h"
#include "support/paths.h"
#include "ui/file_dialog.h"
#include "ui/file_errors.h"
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
    undo_push_before_change();
    g_open.modified = true;
    canvas_select(canvas_add_copies(geo_copy_elements(g_open.document.elements(), g_open.selection)));
    ui_show_notice(txt::duplikat_befindet_genau_sich_auf_dem);
}

void app_take_selection() { canvas_take_elements(g_open.document, g_open.selection); }

// What lies in an area of the label, on white paper
static Dib painted(const Scene& scene, const RECT& area)
{
    const PixelBitmap paper(width_of(area), height_of(area));
    if (!paper.pixels)
        return {};
    {
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, paper.bitmap.get());
        PatBlt(dc, 0, 0, paper.width, paper.height, WHITENESS);
        SetViewportOrgEx(dc, -area.left, -area.top, nullptr);
        draw_label(dc, scene);
    }
    return dib_from_bitmap(paper.bitmap.get());
}

static Dib selection_picture()
{
    if (g_open.selection.size() == 1 && app_selected_elements().front()->bitmap)
        return app_selected_elements().front()->bitmap;
    Document document = g_open.document;
    document.elements() = g_element_clipboard.elements;
    document.background = {};
    View view;
    view.zoom = 1 / dots_per_unit;  // so that it comes back from the clipboard in its size
    view.target = View::preview;
    geo_apply_label_size(document, view);
    const RECT& box = g_element_clipboard.box;
    const auto dots = [](LONG units) { return cut(units * dots_per_unit); };
    return painted({document, view}, {dots(box.left), dots(box.top), dots(box.right), dots(box.bottom)});
}

// Nothing unless all that is selected is text
static std::string selected_text()
{
    std::string text;
    for (const ElementRecord* element : app_selected_elements()) {
        if (!element->is_text() || element->kind == ElementKind::db_field)
            return {};
        const std::string& part = doc_content(*element);
        if (!part.empty())
            text += (text.empty() ? "" : "\r\n") + part;
    }
    return text;
}

// Never both: pasting takes all there is, and the label would hold the text twice.
void app_fill_system_clipboard(HWND owner)
{
    if (const std::string text = selected_text(); !text.empty())
        write_clipboard_text(owner, text);
    else if (const Dib picture = selection_picture())
        pic_copy_to_clipboard(owner, picture);
}

struct SavedKind {
    const char* extension;
    PictureKind kind;
};
static constexpr SavedKind saved_kinds[] = {
    {".bmp", PictureKind::bmp}, {".png", PictureKind::png}, {".jpg", PictureKind::jpeg}, {".tif", PictureKind::tiff}};
static constexpr DialogLook save_look = {
    .position_key = "SaveDialog", .help_page = "Arbeitsfläche_speichern.htm", .movie = "IM0208.SCM"};

void app_save_label_picture(HWND owner)
{
    FileChoice choice;
    choice.filter = "Bitmap (*.bmp)|*.bmp|PNG (*.png)|*.png|JPEG (*.jpg)|*.jpg|TIFF (*.tif)|*.tif|";
    choice.name = g_open.path.empty() ? "" : file_stem(g_open.path);
    auto path = ui_show_save_dialog(owner, choice, save_look);
    if (!path)
        return;
    const SavedKind* kind = &saved_kinds[std::clamp(choice.filter_index - 1, 0, 3)];
    for (const SavedKind& row : saved_kinds)
        if (has_extension(*path, row.extension))
            kind = &row;
    if (!has_extension(*path, kind->extension)) {
        *path += kind->extension;
        if (!file_may_be_written(owner, *path))  // the dialog has looked for the name as it was typed
            return;
    }
    const View& view = g_open.view;
    const Dib picture = painted(g_open.scene(), {0, 0, view.shown_width_px(), view.shown_height_px()});
    if (save_picture_file(*path, picture, kind->kind, 24) != PictureError::none)
        ui_tell_save_error(owner, *path);
}
