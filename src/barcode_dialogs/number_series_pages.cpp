#include <windows.h>
#include <commctrl.h>

#include <algorithm>

#include "barcode/check_characters.h"
#include "barcode_dialogs/barcode_maker.h"
#include "barcode_dialogs/series_fields.h"
#include "barcode_dialogs/series_maker.h"
#include "barcode_dialogs/series_pages.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/controls/barcode.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/questions.h"

// The pages for running numbers, as text and as barcode.

static constexpr DialogLook number_look = {.position_key = "SerienDialog",
                                           .banner = txt::serien,
                                           .help_page = "Laufende_Nummer_genrieren.htm",
                                           .movie = "IM040601.SCM"};

static constexpr DialogLook barcode_look = {.position_key = "SerienDialog",
                                            .banner = txt::barcode_32642,
                                            .help_page = "Barcodeserie.htm",
                                            .movie = "IM040601.SCM"};

// ---- What both have

static const ElementRecord* replaced_element(const SeriesSheet& sheet)
{
    return sheet.replaced ? &g_open.document.elements()[*sheet.replaced] : nullptr;
}

// As many as the label has other numbers still to come, also on further sheets; without them one for each label
static int usual_count()
{
    const auto other = std::ranges::find_if(g_open.document.elements(), [](const ElementRecord& element) {
        return element.kind == ElementKind::running_number && element.series_count > 0;
    });
    return other == g_open.document.elements().end() ? ser_labels_left(g_open.document) : other->series_count;
}

// A series is shown as it begins, on whatever label it was selected.
static void show_series(HWND page)
{
    const auto& sheet = dialog_record<SeriesSheet>(page);
    const ElementRecord* selected = replaced_element(sheet);
    if (!selected || selected->kind != ElementKind::running_number) {
        ser_show_fields(page, {.first = sheet.first.text, .count = usual_count()});
        ser_take_texts_off(page);  // 1 von 12 tells how many
        return ser_on_field_left(page, id_first);
    }
    const ElementRecord series = ser_find_start(g_open.document, *selected).element;
    if (IsWindowEnabled(GetDlgItem(page, id_prefix))) {  // else the new kind has room for digits only
        ui_set_text(page, id_prefix, series.text_before_number());
        ui_set_text(page, id_series_suffix, series.text_behind_number());
    }
    ser_show_fields(page, {.first = series.number(),
                           .step = series.series_step ? series.series_step : 1,
                           .count = series.series_count ? series.series_count : usual_count()});
}

// Nobody sees the blank between words and number in their field: who writes other words there has not meant to lose it.
static void keep_blanks(HWND page, const ElementRecord& series, NumberSeriesRequest& request)
{
    const std::string before = series.text_before_number(), behind = series.text_behind_number();
    std::string &prefix = request.prefix, &suffix = request.suffix;
    const auto are_typed = [=](int field, const std::string& words) {
        return !words.empty() && SendDlgItemMessageA(page, field, EM_GETMODIFY, 0, 0);
    };
    if (before.ends_with(' ') && are_typed(id_prefix, prefix) && IsCharAlphaNumericA(prefix.back()) &&
        prefix + ' ' != before)
        prefix += ' ';
    if (behind.starts_with(' ') && are_typed(id_series_suffix, suffix) && IsCharAlphaNumericA(suffix.front()) &&
        ' ' + suffix != behind)
        suffix.insert(0, 1, ' ');
}

// Behind Nr. 0096 comes Nr. 0097 for those who type 97. Who types 1 in place of 0001 takes the zeros off.
static void keep_zeros(const ElementRecord& series, NumberSeriesRequest& request)
{
    const std::string before = series.number();
    if (!before.starts_with('0') || request.first.size() >= before.size() ||
        request.prefix != series.text_before_number() || request.suffix != series.text_behind_number())
        return;
    const std::string filled = std::string(before.size() - request.first.size(), '0') + request.first;
    if (filled != before)
        request.first = filled;
}

static bool make_series(HWND page, NumberSeriesRequest request)
{
    const auto fields = ser_read_fields(page);
    if (!fields)
        return false;
    request.first = fields->first;
    request.first_typed = SendDlgItemMessageA(page, id_first, EM_GETMODIFY, 0, 0);
    request.step = fields->step;
    request.count = fields->count;
    request.prefix = ui_get_text(page, id_prefix);
    request.suffix = ui_get_text(page, id_series_suffix);
    auto& sheet = dialog_record<SeriesSheet>(page);
    ser_may_become(page, sheet, request.type != series_text);
    if (const ElementRecord* replaced = replaced_element(sheet);
        replaced && replaced->kind == ElementKind::running_number) {
        keep_blanks(page, *replaced, request);
        keep_zeros(ser_find_start(g_open.document, *replaced).element, request);
    }
    return ser_make_number_series(page, request, sheet.replaced);
}

static constexpr size_t longest_text = 200;

static void limit_fields(HWND page, size_t longest_number)
{
    SendDlgItemMessageA(page, id_first, EM_LIMITTEXT, longest_number, 0);
    SendDlgItemMessageA(page, id_last, EM_LIMITTEXT, longest_number, 0);
    SendDlgItemMessageA(page, id_step, EM_LIMITTEXT, 6, 0);
    SendDlgItemMessageA(page, id_count, EM_LIMITTEXT, 6, 0);  // one more than there can be
    SendDlgItemMessageA(page, id_prefix, EM_LIMITTEXT, longest_text, 0);
    SendDlgItemMessageA(page, id_series_suffix, EM_LIMITTEXT, longest_text, 0);
}

static bool go_on_with_letters(HWND page, char letter);

// Where a text can stand beside the number, both are typed as one, such as 2027/001 or W12a, until the field is left.
static LRESULT CALLBACK take_any_character(HWND first, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    const bool is_number = wparam < ' ' || wparam == 0x7f || (wparam >= '0' && wparam <= '9');
    const char typed[] = {static_cast<char>(wparam), 0};
    const HWND page = GetParent(first);
    if (message != WM_CHAR || is_number ||
        (!IsWindowEnabled(GetDlgItem(page, id_prefix)) && !go_on_with_letters(page, *typed)))
        return DefSubclassProc(first, message, wparam, lparam);
    SendMessageA(first, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(typed));
    return 0;
}

static void take_numbers_with_texts(HWND page)
{
    SetWindowSubclass(GetDlgItem(page, id_first), take_any_character, 1, 0);
}

// A new series has only texts here that were typed with its number: what is typed now belongs beside them.
static void go_beside_text(HWND page, int control)
{
    if (dialog_record<SeriesSheet>(page).replaced || SendDlgItemMessageA(page, control, EM_GETMODIFY, 0, 0))
        return;
    const int caret = control == id_prefix ? 0 : static_cast<int>(longest_text);
    SendDlgItemMessageA(page, control, EM_SETSEL, caret, caret);
}

template <bool (*make)(HWND page)>
static bool on_notice(HWND page, NMHDR& notice)
{
    return ser_answer_sheet(page, notice, [=] {
        ser_take_texts_off(page);  // with the Enter key the field has not been left yet
        return make(page);
    });
}

// ---- Running number as text

static void set_up_number_page(HWND page)
{
    take_numbers_with_texts(page);
    limit_fields(page, longest_text);
    show_series(page);
}

static bool is_text_field(int control) { return control == id_prefix || control == id_series_suffix; }

static void on_number_command(HWND page, int control, int notice)
{
    if (notice == EN_SETFOCUS && is_text_field(control))
        go_beside_text(page, control);
    if (notice != EN_KILLFOCUS)
        return;
    ser_take_texts_off(page);
    ser_on_field_left(page, control);
}

static bool make_number(HWND page) { return make_series(page, {.type = series_text}); }

INT_PTR CALLBACK SerialZahlPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    return dialog_procedure<number_look, set_up_number_page, on_number_command, on_notice<make_number>>(page, message,
                                                                                                        wparam, lparam);
}

// ---- Barcodes

static int chosen_type(HWND page)
{
    for (const SymbologyRow& row : bc_symbologies())
        if (row.series && ui_is_checked(page, row.series))
            return row.series;
    return replaced_element(dialog_record<SeriesSheet>(page))->series_type();  // a circular one stays circular
}

static Symbology chosen_symbology(HWND page) { return *ser_symbology(chosen_type(page)); }

static bool has_button(HWND page, int type) { return type && GetDlgItem(page, type); }

static void show_type(HWND page, int type)
{
    const SymbologyRow& shown = bc_row(*ser_symbology(type));
    for (const SymbologyRow& row : bc_symbologies())
        if (has_button(page, row.series)) {
            ui_set_checked(page, row.series, row.series == type);
            ui_enable(page, row.series, !shown.is_circular);
        }
    const bool fixed = ser_has_fixed_digits(type), has_choice = shown.check_is_optional && !shown.is_circular;
    limit_fields(page, ser_digits_wanted(type).value_or(fixed ? 10 : longest_text));
    if (shown.digits)  // with its check digit and blanks
        SendDlgItemMessageA(page, id_first, EM_LIMITTEXT, 2 * shown.digits, 0);
    ui_enable(page, id_prefix, !fixed);
    ui_enable(page, id_series_suffix, !fixed);
    ui_enable(page, id_last, type != series_ean13);
    ui_enable(page, id_series_check, has_choice);
}

// What was typed stays as far as the other bars have room and characters for it.
static void choose_type(HWND page, int type)
{
    show_type(page, type);
    const std::string_view characters = bc_row(*ser_symbology(type)).characters;
    for (const int field : {id_first, id_last, id_prefix, id_series_suffix}) {
        const std::string typed = ui_get_text(page, field);
        if (!IsWindowEnabled(GetDlgItem(page, field)) || typed.find_first_not_of(characters) != std::string::npos ||
            std::ssize(typed) > SendDlgItemMessageA(page, field, EM_GETLIMITTEXT, 0, 0))
            ui_set_text(page, field, "");
    }
    ui_set_checked(page, id_series_show_text, true);
    ui_set_checked(page, id_series_check, bc_row(*ser_symbology(type)).check_is_usual);
}

static bool may_be_code128(HWND page) { return IsWindowEnabled(GetDlgItem(page, series_code128)); }

// For numbers that the chosen bars have no room for. False: the user does not like it.
static bool go_on_in_code128(HWND page)
{
    const bool is_meant = dialog_record<SeriesSheet>(page).is_bar_type_chosen || !ui_get_text(page, id_first).empty();
    const SymbologyRow& row = bc_row(chosen_symbology(page));
    if (is_meant &&
        !ui_ask_yes_no(page, fill_in(txt::statt_dessen_code_128, {row.name, std::to_string(row.digits)}), txt::hinweis))
        return false;
    const bool shows_text = ui_is_checked(page, id_series_show_text);
    choose_type(page, series_code128);
    ui_set_checked(page, id_series_show_text, shows_text);
    return true;
}

// Blanks and the dashes of an ISBN only help people to read.
static bool go_on_with_letters(HWND page, char letter)
{
    const std::string before = ui_get_text(page, id_first);
    const bool is_aid = letter == ' ' || (letter == '-' && before.starts_with("97"));
    if (is_aid || code128_characters.find(letter) == std::string_view::npos || !may_be_code128(page) ||
        !go_on_in_code128(page))
        return false;
    ui_focus(page, id_first);
    SendDlgItemMessageA(page, id_first, EM_SETSEL, before.size(), before.size());
    return true;
}

static void set_up_barcode_page(HWND page)
{
    take_numbers_with_texts(page);
    const auto& sheet = dialog_record<SeriesSheet>(page);
    const ElementRecord* element = replaced_element(sheet);
    const bool is_barcode =
        element && element->kind == ElementKind::running_number && element->series_type() != series_text;
    choose_type(page, is_barcode ? element->series_type() : sheet.first_type);
    if (is_barcode) {
        ui_set_checked(page, id_series_show_text, element->shows_barcode_text());
        ui_set_checked(page, id_series_check, element->has_check_digit());
    } else if (!sheet.first.text.empty()) {
        ui_set_checked(page, id_series_show_text, sheet.first.show_text);
        ui_set_checked(page, id_series_check, sheet.first.check_digit);
    }
    show_series(page);
}

// Prefix and suffix become bars too.
static bool has_strange_characters(HWND page, int field)
{
    const Symbology symbology = chosen_symbology(page);
    const std::string typed = ui_get_text(page, field), text = bc_suit_text(symbology, typed);
    if (text != typed)
        ui_set_text(page, field, text);
    if (text.find_first_not_of(bc_row(symbology).characters) == std::string::npos)
        return false;
    MessageBeep(0);
    ui_focus(page, field);
    // Not marked: what is typed for the next field must not replace it.
    SendDlgItemMessageA(page, field, EM_SETSEL, text.size(), text.size());
    return true;
}

// It counts without its check digit, which each number gets by itself.
static void leave_out_check_digit(HWND page)
{
    const Symbology symbology = chosen_symbology(page);
    const std::string typed = ui_get_text(page, id_first);
    const std::string number = bc_without_check_digit(symbology, bc_suit_text(symbology, typed));
    if (number != typed)
        ui_set_text(page, id_first, number);
}

// A series that is only looked at again asks nothing.
static bool settle_first_number(HWND page)
{
    leave_out_check_digit(page);
    const Symbology symbology = chosen_symbology(page);
    const ElementRecord* replaced = replaced_element(dialog_record<SeriesSheet>(page));
    const std::string typed = ui_get_text(page, id_first);
    if (replaced && typed == ser_find_start(g_open.document, *replaced).element.number())
        return true;
    const auto number = bc_tell_wrong_check_digit(page, symbology, typed)
                            ? std::nullopt
                            : bc_ask_for_whole_number(page, symbology, typed);
    if (number)
        ui_set_text(page, id_first, bc_without_check_digit(symbology, *number));
    const size_t length = ui_get_text(page, id_first).size();
    const bool has_room = length == 0 || length == ser_digits_wanted(chosen_type(page)).value_or(length);
    if (number && (has_room || !may_be_code128(page) || go_on_in_code128(page)))
        return true;
    ui_focus(page, id_first);
    return false;
}

static bool make_barcode(HWND page)
{
    if (has_strange_characters(page, id_prefix) || has_strange_characters(page, id_series_suffix) ||
        !settle_first_number(page))
        return false;
    return make_series(page, {.type = chosen_type(page),
                              .show_text = ui_is_checked(page, id_series_show_text),
                              .check_digit = ui_is_checked(page, id_series_check)});
}

static void on_barcode_command(HWND page, int control, int notice)
{
    if (ser_symbology(control) && notice == BN_CLICKED) {
        dialog_record<SeriesSheet>(page).is_bar_type_chosen = true;
        choose_type(page, control);
    } else if (notice == EN_SETFOCUS && is_text_field(control)) {
        go_beside_text(page, control);
    } else if (notice == EN_KILLFOCUS && !is_text_field(control)) {
        ser_take_texts_off(page);
        if (control == id_first)
            leave_out_check_digit(page);
        ser_on_field_left(page, control);
    } else if (notice == EN_KILLFOCUS && !ser_is_button_clicked()) {
        has_strange_characters(page, control);  // a clicked button may choose bars that have them
    }
}

INT_PTR CALLBACK SerialBarcodePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    return dialog_procedure<barcode_look, set_up_barcode_page, on_barcode_command, on_notice<make_barcode>>(
        page, message, wparam, lparam);
}
