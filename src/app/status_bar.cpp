#include "app/status_bar.h"

#include <algorithm>
#include <cstdio>
#include <optional>

#include "canvas/canvas_state.h"
#include "canvas/sheet_overview.h"
#include "canvas/turned_copies.h"
#include "database/fill_label.h"
#include "doc/document_operations.h"
#include "formats/format_lookup.h"
#include "geometry/blocks.h"
#include "geometry/orientation.h"
#include "print/adjustment_table.h"
#include "print/printer.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/paint_at_once.h"
#include "support/text.h"
#include "support/window_class.h"
#include "text/arc_text.h"
#include "ui/painting.h"
#include "ui/unit_choice.h"

static HWND status_bar;
static std::optional<LabelPoint> moved_to;

// Millimetres and inches count from where an adjusted printer begins, by a tenth of its offset.
static std::string place_text(char axis, int units, double printer_offset_mm)
{
    constexpr struct {
        int letters;
        const char* name;
    } looks[] = {{4, ""}, {3, " mm"}, {3, " i."}};  // of each `MeasureUnit`
    const auto [letters, name] = looks[static_cast<int>(measure_unit)];
    const double moved = measure_unit == MeasureUnit::pixel ? 0 : mm_to_units(printer_offset_mm / 10);
    const std::string place = ui_measure_text(std::max(units + moved, 0.0), measure_unit);
    char text[32];
    snprintf(text, sizeof text, "%c:%*s%s", axis, letters, place.c_str(), name);
    return text;
}

static void show_place(StatusTexts& texts, LabelPoint place, PointMm printer_offset)
{
    texts[panel_x] = place_text('X', place.x, printer_offset.x);
    texts[panel_y] = place_text('Y', place.y, printer_offset.y);
}

static std::string angle_text(const Scene& scene, const Selection& selection)
{
    const Elements& elements = scene.document.elements();
    const auto angle = [&](int index) {
        const ElementRecord seen = geo_as_seen(scene, elements[index]);
        return seen.is_arc_text() ? nearest(text_arc_turn(seen)) % 360 : seen.angle % 360;
    };
    const int first = angle(selection.front());
    const bool all_alike =
        std::all_of(selection.begin(), selection.end(), [&](int index) { return angle(index) == first; });
    char text[32];
    snprintf(text, sizeof text, all_alike ? ": %3d\xB0" : ": ", first);
    return ui_string(txt::winkel) + text;
}

// Label units, as "Platzieren" tells them
static LabelPoint place_of_selection(const Scene& scene, const Selection& selection)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const RECT box = geo_box_round(geo_blocks_of({scene.document, units}, selection));
    return {box.left, box.top};
}

StatusTexts app_status_texts(const Scene& scene, Selection selection, int current_element, bool typing,
                             PointMm printer_offset)
{
    StatusTexts texts;
    texts[panel_format] = fmt_shown_name(scene.document.format.name);
    const Elements& elements = scene.document.elements();
    if (typing && selection.empty())
        selection = {current_element};
    if (selection.empty() || current_element < 0 || current_element >= static_cast<int>(elements.size()))
        return texts;

    const ElementRecord& current = elements[current_element];
    constexpr size_t longest_font_text = 24;
    const std::string font = current.has_font() ? current.face_name : "";  // others may keep something else there
    texts[panel_font] = (ui_string(txt::schr) + font).substr(0, longest_font_text);
    show_place(texts, place_of_selection(scene, selection), printer_offset);
    texts[panel_angle] = angle_text(scene, selection);
    return texts;
}

// What the next click does, or why typing goes no further
static int next_step()
{
    const bool is_full = g_canvas.at_edge == txt::passt_nicht_komplett_auf_die_11500;
    if (g_canvas.at_edge && (!is_full || g_canvas.caret_shown))
        return g_canvas.at_edge;
    if (g_canvas.filling_in)
        return txt::in_ein_feld_klicken;
    switch (g_canvas.tool.mode) {
    case ToolMode::type_text:
    case ToolMode::select:
        break;
    case ToolMode::draw_shape:
        return txt::form_aufziehen;
    case ToolMode::freehand:
        return txt::mit_der_maus_zeichnen;
    case ToolMode::polygon_by_clicks:
        return txt::punkt_fuer_punkt_klicken;
    case ToolMode::crop_picture:
    case ToolMode::frame_text_box:
    case ToolMode::frame_work_area:
    case ToolMode::place_import:
        return txt::rahmen_aufziehen;
    case ToolMode::scale_tool:
        return txt::auswahl_ziehen;
    case ToolMode::rotate_about_corner:
    case ToolMode::rotate_about_centre:
    case ToolMode::rotate_about_far_corner:
        return txt::oberseite_ziehen;
    case ToolMode::split_text:
        return txt::buchstaben_anklicken;
    case ToolMode::put_clipboard_down:
        return txt::klicken_wohin_es_soll;
    case ToolMode::pick_same_size:
        return txt::vorbild_anklicken;
    case ToolMode::toggle_lock:
        return txt::element_anklicken;
    case ToolMode::help_pointer:
        return txt::befehl_waehlen;
    }
    const bool lacks_fields = !g_open.document.database.path.empty() && !dbs_has_fields(g_open.document);
    return lacks_fields ? txt::felder_einfuegen : txt::klicken_und_schreiben;
}

// Read from a shared file, so only when a place is shown.
static std::optional<PointMm> known_printer_offset;

static PointMm adjusted_printer_offset()
{
    if (!known_printer_offset) {
        const auto adjustment = prt_lookup_printer_adjustment(prt_program_printer_name());
        known_printer_offset = adjustment ? adjustment->offset : PointMm();
    }
    return *known_printer_offset;
}

static bool is_typing() { return g_canvas.tool.mode == ToolMode::type_text && g_canvas.caret_shown; }

// As after duplicating: the user sees one where there are two.
static bool hides_its_original(const Elements& elements, const Selection& selection)
{
    if (selection.empty())
        return false;
    ElementRecord copy = elements[selection.front()];
    for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
        copy.group_number = elements[i].group_number, copy.link_number = elements[i].link_number;
        if (copy == elements[i] && !std::ranges::count(selection, i))
            return true;
    }
    return false;
}

static bool hints_at_format_change;
void app_hint_at_format_change()
{
    hints_at_format_change = true;
    app_refresh_status_bar();
}

std::string app_status_hint()
{
    if (hints_at_format_change)
        return ui_string(txt::neues_format_beginnt_leer);
    const Selection& selection = g_open.selection;
    if (hides_its_original(g_open.document.elements(), selection))
        return ui_string(txt::duplikat_befindet_genau_sich_auf_dem);
    const int text = is_typing() ? g_open.current_element : selection.size() == 1 ? selection.front() : -1;
    return canvas_find_turned_copy(g_open.document, text) >= 0
               ? ui_string(txt::text_und_schrift_gelten_auch_auf_dem_kopf)
               : view_way_to_other_labels();
}

struct PanelPlace {
    int left, right, text_left;
};
static constexpr std::array<PanelPlace, panel_count> places = {
    {{6, 180, 10}, {184, 252, 187}, {254, 322, 257}, {324, 422, 328}, {426, 0, 432}}};

static void draw_sunken_frame(HDC dc, const RECT& panel)
{
    const UniquePen dark(CreatePen(PS_SOLID, 1, RGB(160, 160, 160))), light(CreatePen(PS_SOLID, 1, RGB(255, 255, 255)));
    const POINT shaded[] = {{panel.left, panel.bottom}, {panel.left, panel.top}, {panel.right, panel.top}};
    const POINT lit[] = {{panel.left, panel.bottom}, {panel.right, panel.bottom}, {panel.right, panel.top}};
    const Selected selected_dark(dc, dark.get());
    Polyline(dc, shaded, 3);
    const Selected selected_light(dc, light.get());
    Polyline(dc, lit, 3);
}

static void paint(HWND window)
{
    const PaintAtOnce dc(window);
    const RECT& area = dc.area();
    FillRect(dc, &area, GetSysColorBrush(COLOR_BTNFACE));
    const UniqueFont font = ui_create_font("Arial", 16, FW_NORMAL), small = ui_create_font("Arial", 13, FW_NORMAL);
    const Selected selected(dc, font.get());
    SetBkMode(dc, TRANSPARENT);

    const bool typing = is_typing();
    const bool shows_place = moved_to || typing || !g_open.selection.empty();
    const PointMm printer_offset = shows_place ? adjusted_printer_offset() : PointMm();
    StatusTexts texts =
        app_status_texts(g_open.scene(), g_open.selection, g_open.current_element, typing, printer_offset);
    if (moved_to)
        show_place(texts, *moved_to, printer_offset);
    if (const std::string hint = app_status_hint(); !hint.empty())
        texts[panel_format] += " – " + hint;
    int first = panel_font;
    if (!moved_to && (g_canvas.tool.is_armed() || g_canvas.at_edge || !shows_place)) {
        RECT panel = {places[panel_font].left, 1, places[panel_angle].right, area.bottom - 4};
        draw_sunken_frame(dc, panel);
        panel.left = places[panel_font].text_left;
        DrawTextA(dc, ui_string(next_step()).c_str(), -1, &panel,
                  DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
        first = panel_format;
    }
    for (int i = first; i < panel_count; ++i) {
        const LONG right = i == panel_format ? std::max<LONG>(places[i].text_left, area.right - 8) : places[i].right;
        const RECT panel = {places[i].left, 1, right, area.bottom - 4};
        draw_sunken_frame(dc, panel);
        RECT text = {places[i].text_left, panel.top + 1, panel.right, panel.bottom};
        const bool has_unit = (i == panel_x || i == panel_y) && measure_unit != MeasureUnit::pixel;
        SelectObject(dc, (has_unit ? small : font).get());
        const UINT cut_off = i == panel_font || i == panel_format ? DT_END_ELLIPSIS : 0;
        DrawTextA(dc, texts[i].c_str(), -1, &text, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | cut_off);
    }
}

static LRESULT CALLBACK StatChildProc(HWND window, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_ERASEBKGND:
        return 1;
    case WM_PAINT:
        paint(window);
        return 0;
    }
    return DefWindowProcA(window, message, wparam, lparam);
}

void app_register_status_bar() { register_window_class({.name = "Stat:CHILD", .procedure = StatChildProc}); }

HWND app_create_status_bar(HWND frame)
{
    status_bar = CreateWindowExA(0, "Stat:CHILD", "stat", WS_CHILD | WS_VISIBLE, 0, 0, 0, 0, frame, nullptr,
                                 GetModuleHandleA(nullptr), nullptr);
    return status_bar;
}

void app_refresh_status_bar()
{
    moved_to.reset();
    hints_at_format_change = hints_at_format_change && doc_is_blank(g_open.document);
    InvalidateRect(status_bar, nullptr, FALSE);
}

void app_forget_printer_offset() { known_printer_offset.reset(); }

void app_show_place(LabelPoint place)
{
    moved_to = place;
    InvalidateRect(status_bar, nullptr, FALSE);
}
