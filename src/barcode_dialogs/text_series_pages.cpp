#include <windows.h>
#include <commctrl.h>

#include <algorithm>

#include "barcode_dialogs/series_maker.h"
#include "barcode_dialogs/series_pages.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "text/new_text.h"
#include "ui/controls/barcode.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"

// The pages for months and for registers: a list of texts, and how they stand on the label.

static constexpr DialogLook month_look = {.position_key = "SerienDialog",
                                          .banner = txt::monat_serien,
                                          .help_page = "Monatsserien.htm",
                                          .movie = "IM040603.SCM"};
static constexpr DialogLook register_look = {.position_key = "SerienDialog",
                                             .banner = txt::registerserien,
                                             .help_page = "Registerserien.htm",
                                             .movie = "IM040604.SCM"};

static int chosen_list(HWND page) { return ui_chosen_row(GetDlgItem(page, id_series_list)); }

// The first texts, the longest, for which there must be room, and the last
static std::string preview(ElementKind kind, int list)
{
    constexpr size_t most = 8, first = 5;
    const std::vector<std::string>& texts = ser_text_list(kind, list).texts;
    ElementRecord series = text_new_element("");
    series.kind = kind, series.set_series_type(list);
    const std::string longest = ser_widest_text(series);
    const size_t place = std::ranges::find(texts, longest) - texts.begin();
    std::string lines;
    for (size_t i = 0; i + 1 < texts.size(); ++i) {
        const bool is_shown = texts.size() <= most || i < first || i == place;
        if (is_shown)
            lines += texts[i] + "\n";
        else if (i == first || i == place + 1)
            lines += "...\n";
    }
    return lines + texts.back();
}

static void show_list(HWND page, ElementKind kind)
{
    const int count = static_cast<int>(ser_text_list(kind, chosen_list(page)).texts.size());
    const int on_a_sheet = ser_labels_left(g_open.document), sheets = (count + on_a_sheet - 1) / on_a_sheet;
    ui_set_text(page, id_series_sheets, ui_string(txt::anzahl_benoetigter_druckbogen) + std::to_string(sheets));
    ui_set_text(page, id_series_preview, preview(kind, chosen_list(page)));
}

template <ElementKind kind>
static void set_up(HWND page)
{
    const HWND lists = GetDlgItem(page, id_series_list);
    int number = 0;
    for (const TextList& list : ser_text_lists(kind))
        ui_add_row(lists, std::to_string(++number) + " - " + list.heading);
    ui_choose_row(lists, 0);
    ui_set_checked(page, id_series_left, true);
    show_list(page, kind);
}

static bool make_series(HWND page, ElementKind kind)
{
    if (!g_open.selection.empty()) {  // there is nothing that a list of texts could replace
        ui_message(page, txt::diese_funktion_wird_fuer_dieses_32508);
        return false;
    }
    const SeriesAlignment alignment = ui_is_checked(page, id_series_centred) ? series_centred
                                      : ui_is_checked(page, id_series_right) ? series_right
                                                                             : series_left;
    return ser_make_text_series(page, kind, chosen_list(page), alignment);
}

template <ElementKind kind>
static void on_command(HWND page, int control, int notice)
{
    if (control == id_series_list && notice == CBN_SELCHANGE)
        show_list(page, kind);
}

template <ElementKind kind>
static bool on_notice(HWND page, NMHDR& notice)
{
    return ser_answer_sheet(page, notice, [=] { return make_series(page, kind); });
}

INT_PTR CALLBACK MonthSerPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    constexpr ElementKind kind = ElementKind::month_series;
    return dialog_procedure<month_look, set_up<kind>, on_command<kind>, on_notice<kind>>(page, message, wparam, lparam);
}

INT_PTR CALLBACK RegisterSerPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    constexpr ElementKind kind = ElementKind::register_series;
    return dialog_procedure<register_look, set_up<kind>, on_command<kind>, on_notice<kind>>(page, message, wparam,
                                                                                            lparam);
}
