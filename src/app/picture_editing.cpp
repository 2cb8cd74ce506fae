#include "app/picture_editing.h"

#include <algorithm>

#include "app/command_steps.h"
#include "canvas/label_change.h"
#include "doc/document_operations.h"
#include "doc/named_files.h"
#include "doc/taken_pictures.h"
#include "geometry/picture_frame.h"
#include "kits/imaging/dib_rows.h"
#include "paint/picture_editor.h"
#include "picture/picture_element.h"
#include "picture/picture_loading.h"
#include "picture_dialogs/picture_insert.h"
#include "support/paths.h"
#include "ui/wait_cursor.h"

constexpr COLORREF white = RGB(255, 255, 255);

// The colour that is now where a transparent one was, when all of that has changed: made brighter and the like. Where
// pixels have moved it is another part of the picture that lies there.
static COLORREF transparent_after(COLORREF color, const Dib& before, const Dib& edited)
{
    if (before.width() != edited.width() || before.height() != edited.height())
        return color;
    std::optional<COLORREF> changed;
    for (int y = 0; y < edited.height(); ++y)
        for (int x = 0; x < edited.width(); ++x)
            if (before.color(x, y) == color) {
                if (edited.color(x, y) == color)
                    return color;
                changed = changed.value_or(edited.color(x, y));
            }
    int in_place = 0, elsewhere = 0;
    for (int y = 0; changed && y < edited.height(); ++y)
        for (int x = 0; x < edited.width(); ++x) {
            const bool was = before.color(x, y) == color, is = edited.color(x, y) == *changed;
            in_place += was && is, elsewhere += was != is;
        }
    return in_place > elsewhere ? *changed : color;
}

// Colour has come to where there was none and gone from elsewhere, as in a mirrored picture.
static bool has_moved(const Dib& before, const Dib& edited)
{
    if (before.width() != edited.width() || before.height() != edited.height())
        return true;
    bool has_come = false, has_gone = false;
    for (int y = 0; y < edited.height(); ++y)
        for (int x = 0; x < edited.width(); ++x) {
            const bool was = before.color(x, y) != white, is = edited.color(x, y) != white;
            has_come |= is && !was, has_gone |= was && !is;
        }
    return has_come && has_gone;
}

// What is only black and white shows the ground through its white, other pictures by themselves; the editor has white
// there instead. The ground still shines through what is white on the new one, but for white that was to be seen there.
// A ground that has got another colour, as in a negative, is to be seen.
static Dib with_its_holes(const Dib& edited, const Dib& before)
{
    if (transparent_after(white, before, edited) != white)
        return edited;
    const bool knows_holes = before.bits_per_pixel() == 32 && !has_moved(before, edited);
    DibDraft draft(edited.width(), edited.height(), 32);
    bool has_holes = false;
    for (int y = 0; draft && y < edited.height(); ++y)
        for (int x = 0; x < edited.width(); ++x) {
            const COLORREF color = edited.color(x, y);
            int cover = color == white ? 0 : 255;
            if (knows_holes) {
                const int was = before.row(y)[4 * x + 3];
                if (color == before.color(x, y))
                    cover = was;
                else if (was && was < 255)  // soft edges and shadows; darker colours cover more
                    cover = std::max(was, 255 - std::min({GetRValue(color), GetGValue(color), GetBValue(color)}));
            }
            draft.set(x, y, rgb_value(color));
            draft.row(y)[4 * x + 3] = static_cast<uint8_t>(cover);
            has_holes |= cover < 255;
        }
    return has_holes ? draft.finish() : edited;
}

// Most of its colours come so near to white that they would be transparent with it.
static bool goes_with_white(const Dib& picture)
{
    ColorRows rows = ColorRows::covering(picture, white);
    int seen = 0, lost = 0;
    for (int y = 0; y < picture.height(); ++y) {
        const uint8_t* row = rows.row(y);
        for (int x = 0; x < picture.width(); ++x)
            row[4 * x + 3] ? ++seen : lost += picture.color(x, y) != white;
    }
    return lost > seen;
}

static bool loses_its_holes(const ElementRecord& element, const Dib& edited)
{
    if (element.has_style(style_transparent))
        return element.transparent_color() == white && goes_with_white(edited) && !goes_with_white(element.bitmap);
    const int bits = element.bitmap.bits_per_pixel();
    return bits == 32 || (bits == 1 && edited.bits_per_pixel() > 1);
}

// Its file becomes one of our own, which label files take along.
static bool take_edited_picture(int index, const Dib& edited)
{
    ElementRecord& element = g_open.document.elements()[index];
    const Dib picture = loses_its_holes(element, edited) ? with_its_holes(edited, element.bitmap) : edited;
    const std::string file = pic_save_in_temp_file(g_hwnd_paint_frame, picture, element.picture_file());
    if (file.empty())
        return false;
    LabelChange change;
    const SIZE pixels_before = {element.bitmap.width(), element.bitmap.height()};
    if (picture.bits_per_pixel() == 32)
        element.set_style(style_transparent, false);  // its own holes are enough
    else if (element.has_style(style_transparent))
        element.set_transparent_color(transparent_after(element.transparent_color(), element.bitmap, picture));
    pic_change_pixels(element, picture, file);
    geo_take_new_proportions(element, pixels_before);
    change.keep();
    return true;
}

static bool is_same_picture(const Dib& a, const Dib& b) { return a == b || (a && b && a.packed() == b.packed()); }

void app_fetch_changed_pictures()
{
    const WaitCursor wait;
    LabelChange change;
    bool any = false;
    const auto changed = [&](const std::string& file, const Dib& shown) {
        const Dib now = file_exists(file) ? pic_load_file(file).dib : Dib();  // lost ones stay as they were
        return now && !is_same_picture(now, shown) ? now : Dib();
    };
    for (Elements* elements : doc_element_lists(g_open.document))
        for (ElementRecord& element : *elements) {
            if (!pic_is_image(element) || !element.has_trait(trait_file))
                continue;
            const SIZE pixels_before = {element.bitmap.width(), element.bitmap.height()};
            const Dib picture = changed(element.picture_file(), element.bitmap);
            if (!picture)
                continue;
            any = true;
            pic_change_pixels(element, picture, element.picture_file());
            if (element.kind != ElementKind::db_picture)  // its field knows how it lies in its frame
                geo_take_new_proportions(element, pixels_before);
        }
    LabelBackground& background = g_open.document.background;
    if (const Dib picture = changed(background.picture_file, background.bitmap))
        any = true, background.bitmap = picture;
    if (any)
        change.keep();
}

bool app_can_be_edited(const ElementRecord& element)
{
    return element.has_trait(trait_edited_picture) && !element.picture_file().empty();
}

void app_edit_picture(int)
{
    g_document_events.leave_tool_mode();
    const int index = g_open.selection[0];
    const ElementRecord& element = g_open.document.elements()[index];
    std::string file = element.picture_file();
    doc_write_lost_pictures({{&file, &element.bitmap}});
    if (!file_exists(file))  // else another picture of that name may lie beside the label
        file = FileFinder().find(file, g_open.path);
    if (!file.empty())
        app_open_picture_editor(file, [index](const Dib& picture) { return take_edited_picture(index, picture); });
}
