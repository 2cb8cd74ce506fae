#include "canvas/register_page.h"

#include <algorithm>
#include <string>

#include "canvas/label_change.h"
#include "doc/open_document.h"
#include "overlays/register_division.h"
#include "strings_main.h"
#include "ui/controls/canvas.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/list_rows.h"

static constexpr int tab_counts[] = {5, 6, 10, 12, 15, 20, 24, 31};

static constexpr DialogLook look = {.position_key = "HelpLineDialog",
                                    .banner = txt::hilfslinien_32806,
                                    .help_page = "Registerdeckblatt_Hilfslinie.htm",
                                    .movie = "IM040405.SCM"};

bool view_can_have_register(const SheetFormat& format)
{
    return format.label_count() == 1 && format.label_width == 210 && format.label_height == 297;
}

static int chosen_tabs(HWND page) { return tab_counts[std::max(ui_chosen_row(GetDlgItem(page, id_register_tabs)), 0)]; }

static bool has_letters(int tabs) { return tabs == 12 || tabs == 20 || tabs == 24; }

// Sheets with a layout of their own leave only its printing to the user.
static void show(HWND page)
{
    const RegisterDivision& division = g_open.document.division;
    const bool is_free = !ovl_has_register_layout(g_open.document.format.code);
    const int tabs = chosen_tabs(page);
    ui_set_checked(page, id_without_marks, !division.numbers && !division.letters);
    ui_set_checked(page, id_numbers, division.numbers);
    ui_set_checked(page, id_letters, division.letters);
    ui_set_checked(page, id_international, division.style);
    const bool is_hidden = is_free && division.tabs < 0;
    ui_set_checked(page, id_not_shown, is_hidden);
    ui_set_checked(page, id_shown, !is_hidden && !division.printed);
    ui_set_checked(page, id_register_printed, division.printed);
    for (const int control : {id_register_tabs, id_without_marks, id_numbers, id_not_shown})
        ui_enable(page, control, is_free);
    ui_enable(page, id_letters, is_free && has_letters(tabs));
    ui_show(page, id_international, is_free && tabs == 20);
}

static void fill_tabs(HWND page)
{
    for (const int count : tab_counts)
        ui_add_row(GetDlgItem(page, id_register_tabs), std::to_string(count));
    const auto present = std::ranges::find(tab_counts, g_open.document.division.tabs);
    const auto row = present == std::end(tab_counts) ? 0 : present - std::begin(tab_counts);
    ui_choose_row(GetDlgItem(page, id_register_tabs), row);
}

static void on_change(HWND page, int control)
{
    LabelChange change;
    RegisterDivision& division = g_open.document.division;
    const auto tabs = static_cast<int16_t>(chosen_tabs(page));
    switch (control) {
    case id_register_tabs:
        division.letters = division.letters && (tabs == 20 || tabs == 24);
        division.style = false;
        if (division.tabs >= 0)
            division.tabs = tabs;
        break;
    case id_without_marks:
    case id_numbers:
    case id_letters:
        division.numbers = control == id_numbers;
        division.letters = control == id_letters;
        division.style = division.style && division.letters;
        break;
    case id_international:
        division.style = !division.style;
        division.letters = true;
        division.numbers = false;
        break;
    case id_not_shown:
    case id_shown:
    case id_register_printed: {
        const bool has_layout = ovl_has_register_layout(g_open.document.format.code);  // then it is always seen
        division.printed = control == id_register_printed;
        division.tabs = division.printed || (control == id_shown && !has_layout) ? tabs : -1;
        break;
    }
    default:
        return;
    }
    if (!has_letters(tabs))
        division.letters = division.style = false;
    change.keep();
    show(page);
}

INT_PTR CALLBACK RegisterDivisionPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (const auto done = dialog_look(page, look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        fill_tabs(page);
        show(page);
        return TRUE;
    }
    const int control = LOWORD(wparam), notice = HIWORD(wparam);
    if (message == WM_COMMAND && notice == (control == id_register_tabs ? CBN_SELCHANGE : BN_CLICKED))
        on_change(page, control);
    return FALSE;
}
