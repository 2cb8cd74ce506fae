#include "format_dialogs/own_format_wizard.h"

#include <commctrl.h>
#include <windowsx.h>

#include <iterator>

#include "format_dialogs/own_measure_fields.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/controls/own_formats.h"
#include "ui/dialog_parts.h"
#include "ui/file_errors.h"
#include "ui/property_sheet.h"
#include "ui/questions.h"

namespace {
struct OwnFormatWizard {
    OwnFormatFields fields;
    bool saved = false;
};

struct Paper {
    const char* name;
    double width_mm, height_mm;
};
constexpr Paper papers[] = {{"unbekannt", 210, 297},  {"DIN A4", 210, 297},   {"DIN A5", 148, 210},
                            {"Letter", 215.9, 279.4}, {"DIN Lang", 110, 220}, {"C4", 229, 324},
                            {"C5", 162, 229},         {"C6", 114, 162},       {"C65", 114, 229},
                            {"B4", 250, 353},         {"B5", 176, 250},       {"B6", 125, 176},
                            {"Italy", 110, 230},      {"DIN A3", 297, 420}};
constexpr int paper_of_any_size = 0, paper_at_first = 1;

constexpr DialogLook page_look(const char* movie)
{
    return {.position_key = "EigeneFormateNeuDialog",
            .banner = txt::eigene_formate_32440,
            .help_page = "Eigene_Formate.htm",
            .movie = movie};
}

// ---- Names

bool take_names(HWND page, SheetFormat& format)
{
    const std::pair<int, std::string&> names[] = {{id_new_format_brand, format.brand},
                                                  {id_new_format_article_number, format.article_number},
                                                  {id_new_format_description, format.description}};
    for (const auto& [control, name] : names) {
        name = trimmed(ui_get_text(page, control));
        if (name.empty()) {
            ui_error(page, txt::bitte_fuellen_sie_dieses_feld);
            ui_focus(page, control);
            return false;
        }
    }
    return true;
}

INT_PTR CALLBACK OwnWizardNameProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogLook look = page_look("IDB0101031.SCM");
    if (auto done = dialog_look(page, look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        for (const auto& [control, length] : {std::pair(id_new_format_brand, own_brand_length),
                                              {id_new_format_article_number, own_article_number_length},
                                              {id_new_format_description, own_description_length}})
            SendDlgItemMessageA(page, control, EM_LIMITTEXT, length, 0);
        return TRUE;
    }
    if (message != WM_NOTIFY)
        return FALSE;
    const auto& notice = *reinterpret_cast<NMHDR*>(lparam);
    if (notice.code == PSN_SETACTIVE)
        wizard_offer(page, false, WizardStep::next);
    else if (notice.code == PSN_WIZNEXT)
        return sheet_answer(page, notice, take_names(page, dialog_record<OwnFormatWizard>(page).fields.format));
    return FALSE;
}

// ---- Measures

void choose_paper(HWND page, OwnFormatFields& fields, int index)
{
    const Paper& paper = papers[index];
    const bool any_size = index == paper_of_any_size;
    fields.measures[own_sheet_width] = paper.width_mm, fields.measures[own_sheet_height] = paper.height_mm;
    fields.bounds = {};
    if (!any_size)
        fields.bounds.most_sheet_width = paper.width_mm, fields.bounds.most_sheet_height = paper.height_mm;
    fields.format.sheet_width = paper.width_mm, fields.format.sheet_height = paper.height_mm;
    for (const int control :
         {id_own_sheet_width, id_own_sheet_height, id_own_sheet_width_label, id_own_sheet_height_label})
        ui_enable(page, control, any_size);
    fmt_show_own_fields(page, fields);
    ui_repaint(page, id_format_picture);
}

void set_up_paper(HWND page, OwnFormatFields& fields)
{
    HWND box = GetDlgItem(page, id_new_format_paper);
    for (const Paper& paper : papers)
        ComboBox_AddString(box, paper.name);
    ComboBox_SetCurSel(box, paper_at_first);
    choose_paper(page, fields, paper_at_first);
}

// A single column has no gap beside it, a single row none below.
void show_gap(HWND page, OwnFormatFields& fields, OwnMeasure count, OwnMeasure gap, int control)
{
    if (fields.measures[count] == 1)
        fields.measures[gap] = 0;
    ui_enable(page, control, fields.measures[count] > 1);
}

bool has_right_measures(HWND page, const OwnFormatFields& fields, OwnMeasure last)
{
    const auto wrong = fmt_find_wrong_measure(fields.measures, fields.bounds);
    if (!wrong || *wrong > last)
        return true;
    const bool too_many = *wrong == own_rows && fmt_has_too_many_labels(fields.measures);
    ui_error(page, too_many ? txt::maximale_anzahl_von_elementen : txt::dieses_mass_passt_nicht);
    fmt_focus_measure(page, *wrong);
    return false;
}

bool finish(HWND page, OwnFormatWizard& wizard)
{
    if (!has_right_measures(page, wizard.fields, own_gap_y) ||
        !ui_ask_yes_no(page, txt::moechten_sie_abspeichern, "Quorvantel"))
        return false;
    SheetFormat& format = wizard.fields.format;
    fmt_set_own_measures(format, wizard.fields.measures);
    if (format.shape_code != shape_ring)
        format.inner_diameter = 0;
    wizard.saved = fmt_add_own_format(format);
    if (!wizard.saved)
        ui_tell_save_error(page, own_library_path());
    return wizard.saved;
}

// One page for the measures up to `last`
template <OwnMeasure last, const DialogLook& look>
INT_PTR CALLBACK measures_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(page, look, message, wparam, lparam))
        return *done;
    auto& wizard = dialog_record<OwnFormatWizard>(page);
    OwnFormatFields& fields = wizard.fields;
    if (message == WM_INITDIALOG) {
        fmt_set_up_own_fields(page, fields);
        if (last == own_sheet_height)
            set_up_paper(page, fields);
        return TRUE;
    }
    if (message == WM_COMMAND) {
        if (LOWORD(wparam) == id_new_format_paper && HIWORD(wparam) == CBN_SELCHANGE)
            choose_paper(page, fields, ComboBox_GetCurSel(GetDlgItem(page, id_new_format_paper)));
        return fmt_follow_own_fields(page, fields, LOWORD(wparam), HIWORD(wparam));
    }
    if (message != WM_NOTIFY)
        return FALSE;

    const auto& notice = *reinterpret_cast<NMHDR*>(lparam);
    switch (notice.code) {
    case PSN_SETACTIVE:
        if (last == own_gap_y) {
            show_gap(page, fields, own_columns, own_gap_x, id_own_gap_x);
            show_gap(page, fields, own_rows, own_gap_y, id_own_gap_y);
        }
        fmt_show_own_fields(page, fields);
        wizard_offer(page, true, last == own_gap_y ? WizardStep::finish : WizardStep::next);
        wizard_focus_first(page);
        return FALSE;
    case PSN_WIZNEXT:
        return sheet_answer(page, notice, has_right_measures(page, fields, last));
    case PSN_WIZFINISH:
        return sheet_answer(page, notice, finish(page, wizard));
    case PSN_QUERYCANCEL:
        return sheet_answer(page, notice, ui_may_drop_entries(page));
    }
    return FALSE;
}

constexpr DialogLook sheet_look = page_look("IDB0101032.SCM"), label_look = page_look("IDB0101033.SCM"),
                     offset_look = page_look("IDB0101034.SCM"), count_look = page_look("IDB0101035.SCM"),
                     gap_look = page_look("IDB0101036.SCM");
constexpr SheetPage pages[] = {
    {"#2035", txt::bezeichnung, OwnWizardNameProc},
    {"#188", txt::blattgroesse, measures_proc<own_sheet_height, sheet_look>},
    {"#189", txt::etiketten_32641, measures_proc<own_inner_diameter, label_look>},
    {"#190", txt::offset, measures_proc<own_top_offset, offset_look>},
    {"#192", txt::anzahl, measures_proc<own_rows, count_look>},
    {"#193", txt::abstand, measures_proc<own_gap_y, gap_look>},
};
}  // namespace

bool fmt_run_own_format_wizard(HWND owner)
{
    OwnFormatWizard wizard;
    for (int i = own_label_width; i < own_gap_x; ++i)
        wizard.fields.measures[i] = i == own_inner_diameter ? 0 : -1;
    wizard.fields.format.code = own_format_code;
    wizard.fields.format.columns = wizard.fields.format.rows = 1;
    run_wizard(owner, txt::eigenes_format, pages, 0, &wizard);
    return wizard.saved;
}
