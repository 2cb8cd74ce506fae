#include "canvas/sheet_overview.h"

#include <algorithm>

#include "barcode/series.h"
#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/text_input.h"
#include "canvas/text_place.h"
#include "doc/document_operations.h"
#include "formats/product.h"
#include "geometry/element_box.h"
#include "geometry/run_together.h"
#include "render/sheet_contents.h"
#include "render/sheet_picture.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/text.h"
#include "text/new_text.h"
#include "ui/main_window.h"
#include "ui/questions.h"

static constexpr COLORREF red = RGB(255, 0, 0), blue = RGB(0, 0, 255), grey = RGB(128, 128, 128);

static SheetView overview(POINT origin)
{
    const SheetFormat& format = g_open.document.format;
    SheetView view = {origin, format.sheet_height > 300 ? 1 / 1.3 : 1, g_open.view.orientation};
    RECT room = {0, 0, 297, 420};  // millimetres: single labels can be far longer
    if (g_canvas.sheet_only) {
        GetClientRect(g_canvas.sheet_panel, &room);
        room.right -= 20, room.bottom -= 80;
        view.px_per_mm = ovl_fit_sheet(format, room, view.orientation).px_per_mm;
    } else if (format.label_count() == 1) {
        view.px_per_mm *= std::min(ovl_fit_sheet(format, room).px_per_mm, 1.0);
    }
    return view;
}

// ---- Labels and parts

// Its records fill the labels one after the other when they are printed, each with what goes along with it.
static bool is_design_for_records()
{
    const Document& document = g_open.document;
    return doc_has_fields(document.elements()) || doc_has_fields(document.labels[document.current_label].elements);
}

static COLORREF outline_color(bool is_edited, bool is_filled, COLORREF highlight)
{
    if (!g_open.sheet_view)
        return 0;
    return is_edited ? highlight : is_filled ? grey : 0;
}

static void draw_outline(HDC dc, COLORREF color, const auto& draw)
{
    const UniquePen pen(CreatePen(PS_INSIDEFRAME, 1, color));
    const Selected with_pen(dc, pen.get()), with_brush(dc, GetStockObject(NULL_BRUSH));
    draw();
}

void view_draw_sheet_overview(HDC dc, POINT origin)
{
    const Document& document = g_open.document;
    const SheetFormat& format = document.format;
    const SheetView view = overview(origin);
    const COLORREF highlight = fmt_product(format.code).paper == red ? blue : chosen_label_color;
    const bool with_contents = g_open.sheet_view && g_canvas.sheet_preview;
    draw_sheet_paper(dc, format, view);
    draw_top_of_sheet(dc, format, view, highlight);

    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label) {
        const bool is_edited = document.current_part < 0 && label == document.current_label;
        const bool is_filled = doc_is_filled(document.labels[label].elements);
        if (with_contents && doc_is_printed(document, label))
            draw_label_contents(dc, document, label, view, View::preview);
        draw_outline(dc, outline_color(is_edited, is_filled, highlight),
                     [&] { draw_label_outline(dc, format, view, label); });
    }
    for (int part = 0; part < static_cast<int>(document.parts.size()); ++part) {
        const bool is_filled = doc_is_filled(document.parts[part]);
        if (is_filled && with_contents)
            draw_part_contents(dc, document, part, view, View::preview);
        draw_outline(dc, outline_color(part == document.current_part, is_filled, highlight),
                     [&] { draw_part_outline(dc, format, view, part); });
    }
}

static bool waits_for_click()  // on the label that is shown
{
    switch (g_canvas.tool.mode) {
    case ToolMode::split_text:
    case ToolMode::put_clipboard_down:
    case ToolMode::pick_same_size:
    case ToolMode::toggle_lock:
        return true;
    default:
        return false;
    }
}

static bool choose(int label, int part)  // -1 = none
{
    const SheetFormat& format = g_open.document.format;
    const int shown_with = part >= 0 ? ovl_label_of_part(format, part) : label;
    const bool goes_along = shown_with < 0 || shown_with == g_open.document.current_label;
    const bool may_leave = g_open.sheet_view && !waits_for_click() && (goes_along || !is_design_for_records());
    if (may_leave && (part >= 0 ? doc_switch_part(part) : doc_switch_label(label))) {
        if (g_canvas.filling_in)
            g_canvas_events.show_record();
        return true;
    }
    MessageBeep(0);
    return false;
}

static void show_sheet()
{
    if (g_open.sheet_view)
        return;
    g_open.sheet_view = true;  // the file of a single label would lose what lies on the others
    change_label([](Document& sheet) { ser_spread_all(sheet); });
    ui_run_command(g_open.document.format.zoom_command);  // with room for the overview
}

bool view_work_on_sheet()
{
    if (!g_open.sheet_view && !ui_ask_yes_no(g_hwnd_main, txt::diese_funktion_wird_nur_bei_zu, txt::hinweis))
        return false;
    show_sheet();
    return true;
}

static int place_count() { return static_cast<int>(g_open.document.labels.size() + g_open.document.parts.size()); }

std::string view_way_to_other_labels()
{
    const Document& document = g_open.document;
    if (!doc_is_filled(document.elements()) || is_design_for_records())
        return "";
    if (!g_open.sheet_view)
        return place_count() > 1 ? ui_string(txt::anderer_text_auf_dem_naechsten) : "";
    const bool can_copy = document.labels.size() > 1 && document.current_part < 0;
    return can_copy ? ui_string(txt::text_und_grafiken_auf_einen_oder) + ": " + ui_string(txt::taste_strg) + "+K" : "";
}

// Its text may have been written earlier or later on this label than on the one that was left, or may still be lacking.
static void go_on_in_line(const Scene& left, std::optional<int> typed)
{
    const Scene scene = g_open.scene();
    const auto box_of = [](const Scene& label, int text) {
        return geo_get_element_view_box(label, label.document.elements()[text]);
    };
    const RECT line = typed ? box_of(left, *typed) : RECT();
    const auto text = canvas_text_in_line(scene, line);
    if (!text)
        return;
    const RECT box = box_of(scene, *text);
    const bool is_other_line = typed && left.document.current_part < 0 && scene.document.current_part < 0 &&
                               canvas_text_in_line(left, box) != typed && !geo_run_together(box, line);
    if (!is_other_line) {
        const ElementRecord look = text_new_element("");
        canvas_place_caret(*text, static_cast<int>(scene.document.elements()[*text].text.size()));
        return text_take_look_of(look);  // the user has not chosen that text, and may click elsewhere
    }
    const FirstLine lacking = canvas_line_of(left.document, left.view, *typed);
    text_take_look_of(lacking.text);
    canvas_begin_line(lacking.place, lacking.hold);
}

static void choose_and_type_on(int label, int part)
{
    const std::optional<int> typed = canvas_typed_text();
    const bool types = typed || g_canvas.at_edge;  // or did until the last label had no next one
    const Document left = g_open.document;
    const View view = g_open.view;
    if (!choose(label, part))
        return;
    const auto before = canvas_line_of_label_before(g_open.view);
    if (before && !canvas_has_symbols(before->text))
        text_take_look_of(before->text);
    if (types && !canvas_begin_first_text() && !g_open.document.elements().empty())
        go_on_in_line({left, view}, typed);
}

void view_choose_next_label(int step)
{
    const Document& document = g_open.document;
    const int labels = static_cast<int>(document.labels.size()), count = place_count();
    const int now = document.current_part >= 0 ? labels + document.current_part : document.current_label;
    const int next = now + step;
    if (next < 0 || next >= count) {
        MessageBeep(0);
        canvas_end_typing();  // who goes on without looking would write into what stands here, or over it
        canvas_select({});
        g_canvas.at_edge = step > 0 ? txt::das_ist_der_letzte_aufkleber : txt::das_ist_der_erste_aufkleber;
        return doc_show_again();
    }
    if (count > 1 && !waits_for_click() && !is_design_for_records())
        show_sheet();
    next < labels ? choose_and_type_on(next, -1) : choose_and_type_on(-1, next - labels);
}

void view_choose_label_at(POINT origin, POINT point)
{
    const Document& document = g_open.document;
    const SheetView view = overview(origin);
    const int label = ovl_label_at(view, document.format, point), part = ovl_part_at(view, document.format, point);
    if (part != document.current_part || (part < 0 && label != document.current_label))  // else it would beep
        choose_and_type_on(label, part);
}
