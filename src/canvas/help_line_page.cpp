#include "canvas/help_line_page.h"

#include <commctrl.h>

#include <algorithm>

#include "canvas/help_line_wizard.h"
#include "canvas/label_change.h"
#include "canvas/view_aids_sheet.h"
#include "doc/open_document.h"
#include "doc/seen_help_line.h"
#include "kits/table/table.h"
#include "picture/color_fields.h"
#include "picture/color_sheet.h"
#include "strings_main.h"
#include "ui/controls/canvas.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/questions.h"

static constexpr DialogControl controls[] = {{id_choose_color, 0, "BT_PALETTE"}};
static constexpr DialogLook look = {.position_key = "HelpLineDialog",
                                    .banner = txt::hilfslinien_32806,
                                    .help_page = "Hilfslinien_bearbeiten.htm",
                                    .movie = "IM0603.SCM",
                                    .controls = controls};

static std::vector<HelpLine>& lines() { return g_open.document.help_lines; }
static const SheetFormat& format() { return g_open.document.format; }
static int orientation() { return g_open.document.orientation; }

static std::vector<int> selected_lines(HWND page)
{
    std::vector<int> selected = CKTBLGetSelectedRows(GetDlgItem(page, id_table));
    for (int& row : selected)
        --row;  // the first one is that of the titles
    std::erase_if(selected, [](int line) { return line < 0 || line >= static_cast<int>(lines().size()); });
    return selected;
}

// ---- What is shown

static void set_up_table(HWND table)
{
    constexpr struct {
        int title, width_px;
    } columns[] = {{txt::farbe_32959, 40}, {txt::typ_32958, 80},    {txt::position, 62},
                   {txt::anfang, 62},      {txt::laenge_31151, 62}, {txt::drucken_4100, 62}};
    CKTBLSetSize(table, 0, std::size(columns));
    for (int i = 0; i < static_cast<int>(std::size(columns)); ++i) {
        CKTBLSetText(table, 0, i + 1, ui_string(columns[i].title));
        CKTBLSetColumnWidth(table, i + 1, columns[i].width_px);
    }
}

static void view_fill_help_line_grid(HWND page)
{
    const HWND table = GetDlgItem(page, id_table);
    CKTBLSetSize(table, static_cast<int>(lines().size()), CKTBLGetColumnCount(table));
    int row = 0;
    for (const HelpLine& line : lines()) {
        const SeenHelpLine seen = help_line_as_seen(line, format(), orientation());
        const std::string texts[] = {seen.vertical ? "Vertikal" : "Horizontal", shown_decimal(seen.from_top, 1),
                                     shown_decimal(seen.from_left, 1), shown_decimal(seen.length, 1),
                                     line.printed ? "x" : ""};
        ++row;
        CKTBLModifyRectAttr(table, {1, row, 1, row}, {.background = line.color});
        for (int i = 0; i < static_cast<int>(std::size(texts)); ++i)
            CKTBLSetText(table, row, i + 2, texts[i]);
        CKTBLModifyRectAttr(table, {3, row, 6, row}, {.align = TableAttr::Align::centre});
    }
}

static void show_fields(HWND page, const SeenHelpLine& seen)
{
    CheckRadioButton(page, id_horizontal, id_vertical, seen.vertical ? id_vertical : id_horizontal);
    ui_set_decimal(page, id_from_top, seen.from_top, 1);
    ui_set_decimal(page, id_from_left, seen.from_left, 1);
    ui_set_decimal(page, id_help_line_length, seen.length, 1);
}

// The fields speak of the selected line or of the next one; of several they show what can be changed together.
static void show_selected(HWND page)
{
    const std::vector<int> selected = selected_lines(page);
    for (const int control : {id_from_top, id_from_left, id_help_line_length, id_centre, id_longest, id_horizontal,
                              id_vertical, id_help_line_add})
        ui_enable(page, control, selected.size() < 2);
    ui_enable(page, id_change_group, selected.size() > 1);
    SendMessageA(page, DM_SETDEFID, selected.empty() ? int{id_help_line_add} : IDOK, 0);  // Enter adds what was typed
    if (selected.empty())
        return;
    const HelpLine& first = lines()[selected[0]];
    show_fields(page, help_line_as_seen(first, format(), orientation()));
    ui_set_checked(page, id_printed, first.printed);
    dialog_record<ViewAidsSheet>(page).line_color = first.color;
    color_show_swatch(page, id_color, first.color);
}

static LRESULT CALLBACK on_table(HWND table, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    const LRESULT result = DefSubclassProc(table, message, wparam, lparam);
    if (message == table_selection_changed)
        show_selected(GetParent(table));
    else if (message == table_button_down && lparam == 0)  // the titles
        CKTBLClearSelection(table);
    return result;
}

// As long as the label
static void view_reset_help_line_fields(HWND page, bool vertical)
{
    const SurfaceSize label = help_line_label(format(), orientation());
    CKTBLClearSelection(GetDlgItem(page, id_table));
    show_fields(page, vertical ? SeenHelpLine{true, 0, 1, label.height} : SeenHelpLine{false, 1, 0, label.width});
}

template <class Change>
static void change_lines(HWND page, Change change)
{
    change_label([&](Document&) { change(); });
    view_fill_help_line_grid(page);
}

// ---- What the user does

static SeenHelpLine read_fields(HWND page)
{
    const auto mm = [=](int field) { return ui_typed_decimal(page, field).value_or(-1); };  // which fits nowhere
    return {ui_is_checked(page, id_vertical), mm(id_from_top), mm(id_from_left), mm(id_help_line_length)};
}

// The one selected line follows the fields as soon as they say something that fits.
static void change_selected(HWND page)
{
    const std::vector<int> selected = selected_lines(page);
    const SeenHelpLine seen = read_fields(page);
    if (selected.size() != 1 || help_line_fault(seen, format(), orientation()) != HelpLineFault::none)
        return;
    change_lines(page, [&] { help_line_place(lines()[selected[0]], seen, format(), orientation()); });
}

static void centre(HWND page)
{
    const SurfaceSize surface = help_line_surface(format(), orientation());
    const SeenHelpLine seen = read_fields(page);
    const double before = ((seen.vertical ? surface.height : surface.width) - seen.length) / 2;
    ui_set_decimal(page, seen.vertical ? id_from_top : id_from_left, std::max(before, 0.0), 1);
    change_selected(page);
}

static void make_longest(HWND page)
{
    const SurfaceSize surface = help_line_surface(format(), orientation());
    const bool vertical = ui_is_checked(page, id_vertical);
    ui_set_text(page, vertical ? id_from_top : id_from_left, "0");
    ui_set_decimal(page, id_help_line_length, vertical ? surface.height : surface.width, 1);
    change_selected(page);
}

static void change_look(HWND page, const std::function<void(HelpLine&)>& change)
{
    change_lines(page, [&] {
        for (const int line : selected_lines(page))
            change(lines()[line]);
    });
}

static void choose_color(HWND page)
{
    COLORREF& color = dialog_record<ViewAidsSheet>(page).line_color;
    const auto chosen = color_show_color_sheet(page, color);
    if (!chosen)
        return;
    color = *chosen;
    color_show_swatch(page, id_color, color);
    change_look(page, [=](HelpLine& line) { line.color = *chosen; });
}

static void add_line(HWND page)
{
    const SeenHelpLine seen = read_fields(page);
    if (lines().size() >= max_help_lines) {
        ui_error(page, txt::maximale_anzahl_von_elementen);
        return;
    }
    if (const HelpLineFault fault = help_line_fault(seen, format(), orientation()); fault != HelpLineFault::none) {
        MessageBeep(0);
        ui_focus(page, fault == HelpLineFault::from_top    ? id_from_top
                       : fault == HelpLineFault::from_left ? id_from_left
                                                           : id_help_line_length);
        return;
    }
    HelpLine line = {.color = dialog_record<ViewAidsSheet>(page).line_color,
                     .printed = ui_is_checked(page, id_printed)};
    help_line_place(line, seen, format(), orientation());
    change_lines(page, [&] { lines().push_back(line); });
    view_reset_help_line_fields(page, seen.vertical);
}

static void delete_selected(HWND page)
{
    const std::vector<int> selected = selected_lines(page);
    if (selected.empty()) {
        ui_message(page, txt::bitte_markieren_sie_eine_hilfslinie);
        return;
    }
    if (!ui_ask_yes_no(page, txt::moechten_sie_wirklich_loeschen_11010, txt::hinweis))
        return;
    change_lines(page, [&] { doc_remove_help_lines(g_open.document, selected); });
    view_reset_help_line_fields(page, false);
}

static void change_group(HWND page)
{
    const std::vector<int> selected = selected_lines(page);
    const bool vertical = lines()[selected.at(0)].vertical;
    if (std::ranges::any_of(selected, [=](int line) { return lines()[line].vertical != vertical; })) {
        ui_error(page, txt::bitte_markieren_sie_nur_gleiche);
        return;
    }
    view_show_help_line_change_dialog(page, selected, [=] { view_fill_help_line_grid(page); });
    show_selected(page);
}

static void replace_lines(HWND page, int command)
{
    if (!lines().empty() && !ui_ask_yes_no(page, txt::moechten_sie_die_alten_hilfslinien, txt::hinweis))
        return;
    if (command == id_wizard)
        view_run_help_line_wizard(page);
    else
        view_show_preset_help_lines_dialog(page);
    view_fill_help_line_grid(page);
    view_reset_help_line_fields(page, false);
}

static void on_click(HWND page, int control)
{
    switch (control) {
    case id_horizontal:
    case id_vertical:
        return view_reset_help_line_fields(page, control == id_vertical);
    case id_centre:
        return centre(page);
    case id_longest:
        return make_longest(page);
    case id_choose_color:
        return choose_color(page);
    case id_printed:
        return change_look(page, [=](HelpLine& line) { line.printed = ui_is_checked(page, id_printed); });
    case id_help_line_add:
        return add_line(page);
    case id_help_line_delete:
        return delete_selected(page);
    case id_change_group:
        return change_group(page);
    case id_select_all:
        if (!lines().empty())
            CKTBLSetSelection(GetDlgItem(page, id_table), {1, 1, 6, static_cast<int>(lines().size())});
        return;
    case id_wizard:
    case id_help_line_presets:
        return replace_lines(page, control);
    case id_keep_as_preset:
        return view_show_preset_save_dialog(page);
    }
}

static void set_up(HWND page)
{
    const HWND table = GetDlgItem(page, id_table);
    const SurfaceSize surface = help_line_surface(format(), orientation());
    const int longest = static_cast<int>(std::max(surface.width, surface.height));
    ui_attach_numeric_edit(page, id_from_top, {5, false, true, 0, static_cast<int>(surface.height)});
    ui_attach_numeric_edit(page, id_from_left, {5, false, true, 0, static_cast<int>(surface.width)});
    ui_attach_numeric_edit(page, id_help_line_length, {5, false, true, 1, longest});
    color_show_swatch(page, id_color, dialog_record<ViewAidsSheet>(page).line_color);
    set_up_table(table);
    view_fill_help_line_grid(page);
    SetWindowSubclass(table, on_table, 0, 0);
    show_selected(page);
    view_reset_help_line_fields(page, false);
}

static void on_command(HWND page, int control, int notice)
{
    if (notice == BN_CLICKED)
        on_click(page, control);
    else if (notice == EN_CHANGE && GetFocus() == GetDlgItem(page, control))
        change_selected(page);
    else if (notice == EN_KILLFOCUS)
        show_selected(page);  // in place of what did not fit
}

INT_PTR CALLBACK HelpLinePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    return dialog_procedure<look, set_up, on_command>(page, message, wparam, lparam);
}
