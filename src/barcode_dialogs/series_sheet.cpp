#include "barcode_dialogs/series_sheet.h"

#include <utility>

#include "barcode/check_characters.h"
#include "barcode/series_number.h"
#include "barcode_dialogs/series_pages.h"
#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/dialog_look.h"
#include "ui/property_sheet.h"
#include "ui/questions.h"

static constexpr SheetPage pages[] = {{"SERIAL_ZAHL", txt::laufende_nummer, SerialZahlPageProc},
                                      {"SERIAL_BARCODE", txt::laufender_barcode, SerialBarcodePageProc},
                                      {"MonthSer", txt::monatsserien, MonthSerPageProc},
                                      {"RegisterSer", txt::registerserien, RegisterSerPageProc}};

INT_PTR ser_answer_sheet(HWND page, const NMHDR& notice, const std::function<bool()>& make)
{
    auto& sheet = dialog_record<SeriesSheet>(page);
    if (notice.code == PSN_KILLACTIVE)
        sheet.last_page = page;
    return notice.code == PSN_APPLY ? sheet_answer(page, notice, sheet.last_page != page || make()) : FALSE;
}

// Many want number and barcode together, and the one just made is still selected.
bool ser_may_become(HWND owner, SeriesSheet& sheet, bool barcode)
{
    const ElementRecord* replaced = sheet.replaced ? &g_open.document.elements()[*sheet.replaced] : nullptr;
    if (!replaced || replaced->kind != ElementKind::running_number || replaced->is_barcode() == barcode ||
        std::exchange(sheet.has_asked, true) || ui_may_be_lost(owner, txt::laufende_nummer_ist_markiert, txt::serien))
        return true;
    sheet.replaced.reset();
    return false;
}

bool ser_can_count(const std::string& text, SeriesPage page)
{
    const bool has_just_typed_it = canvas_typed_text() && !text.empty() && bc_is_digits(text.substr(text.size() - 1));
    const bool may_have_words = page == SeriesPage::number && (g_open.selection.size() == 1 || has_just_typed_it);
    return may_have_words ? text.find_first_of("0123456789") != std::string::npos : bc_is_digits(text);
}

// Finds the element that the series takes the place of: the selected one, or for a running number the digits being
// typed; all other series leave what is being typed alone. False when the user was told that there is none to be had.
static bool find_replaced(SeriesSheet& sheet, SeriesPage first_page)
{
    const bool selected = !g_open.selection.empty();
    const std::optional<int> typed = first_page == SeriesPage::number ? canvas_typed_text() : std::nullopt;
    const std::optional<int> index = selected ? g_open.selection.front() : typed;
    if (!index)
        return true;

    const ElementRecord& element = g_open.document.elements()[*index];
    const bool for_numbers = first_page == SeriesPage::number || first_page == SeriesPage::barcode;
    const bool is_number = element.kind == ElementKind::running_number, is_text = element.kind == ElementKind::text;
    if (element.kind == ElementKind::barcode && first_page == SeriesPage::barcode) {
        sheet.replaced = index;
        return true;
    }
    if (selected && (!for_numbers || (!is_number && !is_text))) {
        ui_message(GetFocus(), txt::diese_funktion_wird_fuer_dieses_32508);
        return false;
    }
    if (is_text && bc_is_digits(element.text) && element.text.size() > longest_series_number) {
        ui_message(GetFocus(), txt::zahl_ist_zu_gross);
        return false;
    }
    sheet.replaced = index;
    ser_may_become(GetFocus(), sheet, first_page == SeriesPage::barcode);  // else the new one comes beside it
    if (is_number || (is_text && ser_can_count(element.text, first_page))) {
        sheet.first.text = element.text;  // both mostly say the same
        if (!bc_is_digits(element.text))
            sheet.first_type = series_code128;  // has room for words, should the user go on to the barcodes
        return true;
    }
    sheet.replaced.reset();
    if (selected)
        ui_message(GetFocus(), txt::textcursor_positionieren_oder_zahl);
    return !selected;
}

void ser_show_series_sheet(HWND owner, SeriesPage first_page, const BarcodeRequest& first)
{
    if (g_open.selection.size() > 1)
        return;
    if (g_open.document.current_part >= 0) {  // parts of a label do not repeat
        ui_message(owner, txt::diese_funktion_wird_fuer_dieses_32508);
        return;
    }
    const int type = bc_row(first.symbology).series;
    if (!type)
        ui_message(owner, fill_in(txt::barcode_zaehlt_nicht_weiter, {bc_row(first.symbology).name}));
    SeriesSheet sheet = {.first_type = type ? type : series_code93, .first = type ? first : BarcodeRequest()};
    if (!find_replaced(sheet, first_page))
        return;
    const ElementRecord* replaced = sheet.replaced ? &g_open.document.elements()[*sheet.replaced] : nullptr;
    const bool is_barcode = replaced && replaced->series_type() > series_text;
    if (is_barcode && first_page == SeriesPage::number)
        first_page = SeriesPage::barcode;
    const bool changes_series = replaced && replaced->kind == ElementKind::running_number;
    run_sheet(owner, changes_series ? txt::markierte_serie_aendern : txt::serien, pages, static_cast<int>(first_page),
              true, &sheet);
    g_document_events.leave_tool_mode();
}
