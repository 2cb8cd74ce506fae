#include "paint/picture_mouse.h"

#include "canvas/tool_mode.h"
#include "paint/picture_editor.h"
#include "support/mouse.h"

static bool is_on_picture(const PictureWindow& window, POINT pixel)
{
    const Dib& dib = window.picture.dib;
    return pixel.x >= 0 && pixel.y >= 0 && pixel.x < dib.width() && pixel.y < dib.height();
}

// What of the window shows the held button's work
static RECT work_area(const PictureWindow& window)
{
    if (window.stroke.pixels.empty())
        return {};
    RECT pixels = window.stroke.box();
    if (window.lifted) {
        const POINT distance = window.stroke.distance();
        pixels = window.lifted->shape.box();
        OffsetRect(&pixels, distance.x, distance.y);
    }
    RECT area = window.view.place_of(pixels);
    InflateRect(&area, 2, 2);
    return area;
}

// ---- Tools

static void pick_color(PictureWindow& window, POINT pixel)
{
    if (!is_on_picture(window, pixel))
        return;
    g_paint_tools.color = window.picture.dib.color(pixel.x, pixel.y);
    g_paint_tools.tool = PaintTool::none;
    g_paint_palette.open();  // with the new colour
}

static void begin_selecting(PictureWindow& window, POINT pixel)
{
    EditedPicture& picture = window.picture;
    if (picture.selection.contains(pixel))
        window.lifted = pic_lift_selection(picture);
    else
        pic_drop_selection(picture);
    InvalidateRect(window.handle, nullptr, FALSE);
}

void pic_mouse_down(PictureWindow& window, POINT point)
{
    const POINT pixel = window.view.pixel_at(point);
    const PaintTool tool = g_paint_tools.tool;
    if (tool == PaintTool::pipette)
        return pick_color(window, pixel);
    if (!draws(tool) && !(selects(tool) && is_on_picture(window, pixel)))
        return;
    if (selects(tool))
        begin_selecting(window, pixel);
    window.press = {point};
    window.stroke = {window.lifted ? PaintTool::none : tool, {pixel}};
    SetCapture(window.handle);
}

// A click selects nothing and moves nothing, though a pixel of the screen may be ten of a photo.
static bool is_still_click(const PictureWindow& window, POINT point)
{
    if (window.stroke.pixels.size() > 1 || draws(window.stroke.tool))
        return false;
    return !(window.lifted ? window.press.is_drag_to(point) : window.press.is_far_from(point));
}

void pic_mouse_move(PictureWindow& window, POINT point)
{
    if (window.stroke.pixels.empty() || is_still_click(window, point))
        return;
    const RECT before = work_area(window);
    window.stroke.go_to(window.view.pixel_at(point));
    const RECT after = work_area(window);
    InvalidateRect(window.handle, &before, FALSE);
    InvalidateRect(window.handle, &after, FALSE);
    UpdateWindow(window.handle);
}

void pic_drop_stroke(PictureWindow& window)
{
    if (window.stroke.pixels.empty())
        return;
    window.stroke = {};
    window.lifted.reset();
    InvalidateRect(window.handle, nullptr, FALSE);
}

void pic_mouse_up(PictureWindow& window, POINT point)
{
    if (window.stroke.pixels.empty())
        return;
    pic_mouse_move(window, point);
    const Stroke stroke = window.stroke;
    const auto lifted = window.lifted;
    pic_drop_stroke(window);
    ReleaseCapture();

    EditedPicture& picture = window.picture;
    if (lifted && stroke.pixels.size() > 1) {
        pic_put_down(picture, *lifted, stroke.distance());
        pic_show_changed(window);
    } else if (draws(stroke.tool)) {
        pic_change(window, pic_add_stroke(picture.dib, stroke));
    } else if (!lifted) {
        picture.selection = pic_selection_of(stroke).within(picture.dib);
        pic_show_changed(window);
    }
}

bool pic_set_cursor(const PictureWindow& window)
{
    const POINT pixel = window.view.pixel_at(mouse_point_in(window.handle));
    if (!is_on_picture(window, pixel))
        return false;
    const auto cursor_name = [&]() -> const char* {
        switch (g_paint_tools.tool) {
        case PaintTool::none:
            return IDC_ARROW;
        case PaintTool::points:
            return "Malen";
        case PaintTool::line:
            return "M_LINE";
        case PaintTool::rectangle:
            return "M_RECT";
        case PaintTool::ellipse:
            return "M_ARC";
        case PaintTool::pipette:
            return "Pipette";
        default:
            return window.picture.selection.contains(pixel) ? "Hand" : window.picture.selection ? IDC_ARROW : IDC_CROSS;
        }
    };
    SetCursor(canvas_cursor(cursor_name()));
    return true;
}
