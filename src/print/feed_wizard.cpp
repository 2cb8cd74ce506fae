#include "print/feed_wizard.h"

#include <commctrl.h>

#include "kits/table/table.h"
#include "print/adjustment_table.h"
#include "print/check_sheets.h"
#include "print/feed_adjustment.h"
#include "strings_main.h"
#include "ui/controls/print.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/property_sheet.h"

struct FeedWizard {
    const Document& document;
    const Printer& printer;
    FeedAdjustment feed;
};

static constexpr DialogControl controls[] = {
    {id_info, 0, "INFO_Button"},
};
static constexpr DialogLook look = {.position_key = "FormatjustierungDialog",
                                    .banner = txt::formatjustierung,
                                    .help_page = "Vorschubmanager.htm",
                                    .movie = "ID12000.SCM",
                                    .controls = controls};

// ---- The table that sums up the adjustment

static void show_summary(HWND page, const FeedWizard& wizard)
{
    const auto measures = [](int text, PointMm point) {
        return fill_in(text, {shown_decimal(point.x, 2), shown_decimal(point.y, 2)});
    };
    const std::string values[] = {
        wizard.printer.name,
        measures(txt::seitenabstand_prozent_2_2f_mm, prt_printer_offset(wizard.printer.name)),
        measures(txt::x_abstand_prozent_2_2f_mm_y_abstand, wizard.feed.first),
        measures(txt::x_abstand_prozent_2_2f_mm_y_abstand, wizard.feed.last),
    };
    int row = 0;
    for (const std::string& value : values)
        CKTBLSetText(GetDlgItem(page, id_table), ++row, 2, value);
}

static void set_up_table(HWND page)
{
    CKTBLShowTitles(GetDlgItem(page, id_table), 62, {txt::drucker, txt::justierung_29201, txt::erster, txt::letzter});
}

// ---- First and last label

static void show_shift(HWND page, PointMm shift)
{
    CheckRadioButton(page, id_shift_left, id_shift_right, shift.x < 0 ? id_shift_left : id_shift_right);
    CheckRadioButton(page, id_shift_up, id_shift_down, shift.y < 0 ? id_shift_up : id_shift_down);
    ui_set_decimal(page, id_feed_x, 0, 2);
    ui_set_decimal(page, id_feed_y, 0, 2);
}

// Adds what the user typed; false after telling him what is wrong with it.
static bool add_to_shift(HWND page, PointMm& shift)
{
    const auto x = ui_read_decimal(page, id_feed_x, 0, farthest_shift_mm);
    const auto y = x ? ui_read_decimal(page, id_feed_y, 0, farthest_shift_mm) : std::nullopt;
    if (!y)
        return false;
    shift.x += ui_is_checked(page, id_shift_left) ? -*x : *x;
    shift.y += ui_is_checked(page, id_shift_up) ? -*y : *y;
    return true;
}

template <PointMm FeedAdjustment::*label>
static INT_PTR CALLBACK shift_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(page, look, message, wparam, lparam))
        return *done;
    FeedWizard& wizard = dialog_record<FeedWizard>(page);
    PointMm& shift = wizard.feed.*label;
    const auto show = [&] { show_shift(page, shift), show_summary(page, wizard); };

    if (message == WM_INITDIALOG)
        return set_up_table(page), TRUE;
    if (message == WM_NOTIFY) {
        const auto& notice = *reinterpret_cast<NMHDR*>(lparam);
        if (notice.code == PSN_SETACTIVE)
            show(), wizard_offer(page, label == &FeedAdjustment::last, WizardStep::next), wizard_focus_first(page);
        else if (notice.code == PSN_WIZNEXT || notice.code == PSN_WIZBACK)
            return sheet_answer(page, notice, add_to_shift(page, shift));
    }
    if (message != WM_COMMAND || HIWORD(wparam) != BN_CLICKED)
        return FALSE;
    if (LOWORD(wparam) == id_reset) {
        shift = {0, 0};
        show();
    } else if (LOWORD(wparam) == id_feed_check_sheet && add_to_shift(page, shift)) {
        show();
        prt_print_check_sheet(page, wizard.document, wizard.printer, {.tried = wizard.feed});
    }
    return TRUE;
}

// ---- Summary

static bool save(HWND page, const FeedWizard& wizard)
{
    if (prt_save_feed_adjustment(wizard.printer.name, wizard.document.format, wizard.feed))
        return true;
    ui_error(page, txt::kann_datei_nicht_speichern);
    return false;
}

static INT_PTR CALLBACK summary_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(page, look, message, wparam, lparam))
        return *done;
    const FeedWizard& wizard = dialog_record<FeedWizard>(page);
    if (message == WM_INITDIALOG)
        return set_up_table(page), TRUE;
    if (message == WM_NOTIFY) {
        const auto& notice = *reinterpret_cast<NMHDR*>(lparam);
        if (notice.code == PSN_SETACTIVE)
            show_summary(page, wizard), wizard_offer(page, true, WizardStep::finish);
        else if (notice.code == PSN_WIZFINISH)
            return sheet_answer(page, notice, save(page, wizard));
    }
    if (message == WM_COMMAND && LOWORD(wparam) == id_feed_check_sheet)
        prt_print_check_sheet(page, wizard.document, wizard.printer, {.tried = wizard.feed});
    return FALSE;
}

void prt_show_feed_wizard(HWND owner, const Document& document, const Printer& printer)
{
    FeedWizard wizard = {document, printer,
                         prt_find_feed_adjustment(printer.name, document.format).value_or(FeedAdjustment())};
    const SheetPage pages[] = {{"#2105", 0, shift_proc<&FeedAdjustment::first>},
                               {"#2104", 0, shift_proc<&FeedAdjustment::last>},
                               {"#2108", 0, summary_proc}};
    run_wizard(owner, txt::formatjustierung, pages, 0, &wizard);
}
