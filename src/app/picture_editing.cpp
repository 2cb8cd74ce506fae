#include "app/picture_editing.h"

#include <algorithm>

#include "app/command_steps.h"
#include "canvas/label_change.h"
#include "doc/named_files.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/turning.h"
#include "paint/picture_editor.h"
#include "picture/picture_element.h"
#include "picture/picture_errors.h"
#include "picture_dialogs/picture_insert.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/paths.h"

// Cut or turned pictures have other proportions: they take the largest size without distortion in their old one.
static void keep_proportions(ElementRecord& element, SIZE pixels_before)
{
    if (!element.size_kept || pixels_before.cx < 1 || pixels_before.cy < 1)
        return;  // as large as its pixels
    const SIZE size = geo_get_unturned_picture_size(element);
    const double wider = static_cast<double>(element.bitmap.width()) / pixels_before.cx;
    const double higher = static_cast<double>(element.bitmap.height()) / pixels_before.cy,
                 larger = std::max(wider, higher);
    geo_set_picture_size(
        element, {std::max(nearest(size.cx * wider / larger), 1), std::max(nearest(size.cy * higher / larger), 1)});
}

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

// What is only black and white always shows the ground through its white; with more colours it has to be told to.
static bool loses_its_ground(const ElementRecord& element, const Dib& edited)
{
    return !element.has_style(style_transparent) && element.bitmap.bits_per_pixel() == 1 && edited.bits_per_pixel() > 1;
}

// Its file becomes one of our own, which label files take along.
static bool take_edited_picture(int index, const Dib& picture)
{
    const std::string file = pic_new_temp_file();
    const PictureError error = save_picture_file(file, picture, PictureKind::bmp, picture.bits_per_pixel());
    if (error != PictureError::none) {
        pic_show_kit_error(g_hwnd_paint_frame, error, txt::fehler, file);
        return false;
    }
    LabelChange change;
    ElementRecord& element = g_open.document.elements()[index];
    const SIZE pixels_before = {element.bitmap.width(), element.bitmap.height()};
    if (loses_its_ground(element, picture)) {
        constexpr COLORREF white = RGB(255, 255, 255);
        element.set_transparent_color(white);  // a ground that has got another colour, as in a negative, is to be seen
        element.set_style(style_transparent, transparent_after(white, element.bitmap, picture) == white);
    } else if (element.has_style(style_transparent)) {
        element.set_transparent_color(transparent_after(element.transparent_color(), element.bitmap, picture));
    }
    element = geo_as_seen(g_open.scene(), element);
    pic_change_pixels(element, picture, file);
    keep_proportions(element, pixels_before);
    geo_place_rotated(g_open.scene(), element);
    change.keep();
    return true;
}

bool app_can_be_edited(const ElementRecord& element)
{
    return element.has_trait(trait_edited_picture) && !element.picture_file().empty();
}

void app_edit_picture(int)
{
    g_document_events.leave_tool_mode();
    const int index = g_open.selection[0];
    const std::string& shown = g_open.document.elements()[index].picture_file();
    // Another picture of that name may lie beside the label.
    const std::string file = file_exists(shown) ? shown : FileFinder().find(shown, g_open.path);
    if (!file.empty())
        app_open_picture_editor(file, [index](const Dib& picture) { return take_edited_picture(index, picture); });
}
