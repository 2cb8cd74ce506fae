#include "app/view_zoom.h"

#include <algorithm>

#include "canvas/canvas_state.h"
#include "canvas/work_windows.h"
#include "doc/document_operations.h"
#include "formats/format_applier.h"
#include "geometry/orientation.h"
#include "geometry/special_background.h"
#include "picture/shapes.h"
#include "text/new_text.h"

static void zoom_to(const ZoomStep& step)
{
    g_canvas.fit_page = g_canvas.sheet_only = false;
    g_open.view.zoom = step.divisor;
    g_open.document.zoom_percent = step.percent;
    g_document_events.layout();
}

void app_set_zoom(const ZoomStep& step)
{
    g_document_events.leave_tool_mode();
    zoom_to(step);
}

void app_zoom_in()
{
    const auto is_larger = [](const ZoomStep& step) { return step.divisor < g_open.view.zoom; };
    const auto step = std::ranges::find_if(zoom_steps, is_larger);
    if (step != zoom_steps.end() && fmt_allows_zoom(g_open.document.format, step->percent))
        zoom_to(*step);
}

void app_zoom_out()
{
    constexpr ZoomStep full_size = zoom_step_of_percent(100), double_size = zoom_step_of_percent(200);
    if (g_open.view.zoom == double_size.divisor)  // 150 % is only on the way in
        return zoom_to(full_size);
    const auto is_smaller = [](const ZoomStep& step) { return step.divisor > g_open.view.zoom; };
    if (const auto step = std::find_if(zoom_steps.rbegin(), zoom_steps.rend(), is_smaller); step != zoom_steps.rend())
        zoom_to(*step);
}

double app_filling_zoom(SIZE area, SIZE label)
{
    if (area.cx <= 0 || area.cy <= 0 || label.cx <= 0 || label.cy <= 0)
        return 1;
    return std::max(static_cast<double>(label.cx) / area.cx, static_cast<double>(label.cy) / area.cy);
}

static void fill_desk()
{
    constexpr LONG margin_x = 25, margin_y = 30;  // enough that nothing is left to be scrolled
    const LONG rulers = g_canvas.rulers_px();
    const FrameLayout& layout = g_canvas.layout;
    const View& view = g_open.view;
    const SIZE label = {static_cast<LONG>(view.shown_width_px() * view.zoom),
                        static_cast<LONG>(view.shown_height_px() * view.zoom)};
    g_open.view.zoom =
        app_filling_zoom({layout.desk_width - rulers - margin_x, layout.desk_height - rulers - margin_y}, label);
}

void app_lay_out()
{
    if (g_canvas.fit_page) {
        canvas_divide_frame();
        geo_apply_label_size(g_open.document, g_open.view);
        fill_desk();
    }
    canvas_update_layout();
}

void app_show_whole_label()
{
    g_canvas.sheet_only = false;
    g_canvas.fit_page = true;
    g_canvas.scroll = {};
    g_open.document.zoom_percent = whole_page_percent;
    app_lay_out();
}

void app_switch_sheet_view()
{
    static bool showed_whole_label;  // before; any other zoom stays as it was
    g_document_events.leave_tool_mode();
    if (!g_canvas.sheet_only)
        showed_whole_label = g_canvas.fit_page;
    g_canvas.sheet_only = !g_canvas.sheet_only;
    g_canvas.fit_page = !g_canvas.sheet_only && showed_whole_label;
    g_document_events.layout();
}

void app_show_with_overview() { app_set_zoom(zoom_step_of_command(g_open.document.format.zoom_command)); }

DocumentEvents::ShowAsBefore app_keep_view()
{
    return [scroll = g_canvas.scroll, fit_page = g_canvas.fit_page, sheet_only = g_canvas.sheet_only,
            filling_in = g_canvas.filling_in, look_of_new_texts = text_new_element(""),
            next_shape = g_next_shape](bool was_other_sheet) {
        text_take_look_of(look_of_new_texts);
        g_next_shape = next_shape;
        if (!was_other_sheet)
            return;
        g_canvas.scroll = scroll;
        g_canvas.laid_out_zoom = g_open.view.zoom;  // at which it was scrolled so far
        g_canvas.fit_page = fit_page, g_canvas.sheet_only = sheet_only;
        g_canvas.filling_in = filling_in;
    };
}

void app_show_opened_document()
{
    ovl_load_special_background(g_open.document);
    text_take_default_look(g_open.document.format.code, g_open.view.zoom);
    g_canvas.filling_in = g_open.sheet_view && doc_has_edit_boxes(g_open.document);
    g_canvas.scroll = {};
    g_canvas.sheet_only = false;
    g_canvas.fit_page = !g_open.sheet_view || g_open.document.zoom_percent == whole_page_percent;
    if (g_canvas.fit_page)
        app_show_whole_label();
}
