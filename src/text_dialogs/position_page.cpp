#include <algorithm>

#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/selected_elements.h"
#include "canvas/view_aids.h"
#include "geometry/next_element.h"
#include "geometry/orientation.h"
#include "strings_main.h"
#include "text_dialogs/text_pages.h"
#include "text_dialogs/text_sheet.h"
#include "ui/common_value.h"
#include "ui/controls/text.h"
#include "ui/list_rows.h"

constexpr int places[] = {at_line_start, at_line_middle, at_line_end, free_along_help_line};  // from id_first_place on

static constexpr DialogControl controls[] = {
    {id_position_apply, txt::hiermit_uebernehmen_sie_die_32447},
    {id_next, txt::hiermit_wechseln_sie_zum_naechsten},
    {IDCANCEL, txt::hiermit_schliessen_sie_die_dialogbox},
};
static constexpr DialogLook look = {
    .position_key = text_sheet_position,
    .title = txt::position,
    .banner = txt::position,
    .help_page = "Text_zur_Hilfslinie.htm",
    .movie = "IM050401.SCM",
    .controls = controls,
};

static void text_load_text_position(HWND page)
{
    const auto elements = canvas_selected_elements();
    const bool has_lines = view_count_help_lines(g_open.document) > 0,
               has_raster = g_canvas.grid.shown || g_canvas.dots.shown;
    const bool is_level = std::ranges::all_of(elements, [](const ElementRecord* element) {
        return geo_add_orientation(g_open.view, element->angle) == 0 && element->arc_amount == 0;
    });
    const bool is_centred =
        std::ranges::any_of(elements, [](const ElementRecord* element) { return element->has_state(state_centred); });
    const bool can_align = !elements.empty() && (has_lines || (has_raster && is_level));
    const bool is_tied =
        std::ranges::any_of(elements, [](const ElementRecord* e) { return e->help_line_align & on_help_line; });
    ui_enable(page, id_aligned, can_align || is_tied);
    for (const int control : {id_below, id_position_apply})
        ui_enable(page, control, can_align);
    ui_enable(page, id_line, has_lines);
    for (int i = 0; i < 4; ++i)
        ui_enable(page, id_first_place + i, can_align && !is_centred);
    text_enable_next(page, id_next);

    const auto tie = [](const ElementRecord& element) { return std::pair(element.help_line_align, element.help_line); };
    const auto common = elements.empty() ? std::nullopt : common_value(elements, tie);
    const auto [align, line] = common.value_or(std::pair<int16_t, int16_t>());
    ui_set_checked(page, id_aligned, align & on_help_line);
    ui_set_checked(page, id_below, align & below_help_line);
    int place = 0;  // one is always chosen: without it the Tab key would pass them by
    while (place < 3 && align & on_help_line && !(align & places[place]))
        ++place;
    CheckRadioButton(page, id_first_place, id_first_place + 3, id_first_place + place);
    ui_choose_row(GetDlgItem(page, id_line), align & on_help_line ? line : 0);
}

// Without its tick the elements are free at once.
static void release_selected()
{
    change_label([](Document&) {
        for (ElementRecord* element : canvas_selected_elements())
            element->help_line_align = element->help_line_align & ~on_help_line;
    });
}

static void align_selected(HWND page)
{
    const bool is_aligned = ui_is_checked(page, id_aligned);
    const int line = ui_chosen_row(GetDlgItem(page, id_line));
    int align = on_help_line | (ui_is_checked(page, id_below) ? below_help_line : 0);
    for (int i = 0; i < 4; ++i)
        if (ui_is_checked(page, id_first_place + i))
            align |= places[i];
    if (line >= 0)
        align |= on_help_line_only;
    LabelChange change;
    for (ElementRecord* element : canvas_selected_elements()) {
        element->help_line_align = is_aligned ? align : 0;
        if (is_aligned && line >= 0)
            element->help_line = line;
        view_align_element_to_help_line(g_open.document, *element);
        if (line < 0)  // the grid places it, but does not hold it
            element->help_line_align = 0;
    }
    change.keep();
    text_load_text_position(page);
}

static void set_up(HWND page)
{
    for (int line = 1; line <= view_count_help_lines(g_open.document); ++line)
        ui_add_row(GetDlgItem(page, id_line), (line < 10 ? " " : "") + std::to_string(line));
    text_load_text_position(page);
    SendMessageA(page, DM_SETDEFID, id_position_apply, 0);
}

static void on_command(HWND page, int control, int notice)
{
    switch (control) {
    case id_line:
        if (notice == CBN_SELCHANGE)
            ui_set_checked(page, id_aligned, true);
        return;
    case id_aligned:
        if (!ui_is_checked(page, id_aligned))
            release_selected();
        return;
    case id_position_apply:
        return align_selected(page);
    case id_next:
        text_select_next(geo_next_element_below);
        return text_load_text_position(page);
    case IDCANCEL:
        EndDialog(page, IDCANCEL);
    }
}

INT_PTR CALLBACK TextPositionPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    return dialog_procedure<look, set_up, on_command, load_when_shown<text_load_text_position>>(page, message, wparam,
                                                                                                lparam);
}

void text_show_picture_position_dialog(HWND owner)
{
    LabelChange change;
    run_dialog(owner, "BILDPOSITION", TextPositionPageProc);
    change.keep();
}
