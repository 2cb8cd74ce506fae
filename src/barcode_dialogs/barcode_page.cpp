#include "barcode_dialogs/barcode_page.h"

#include <algorithm>
#include <array>

#include "barcode/check_characters.h"
#include "barcode_dialogs/barcode_maker.h"
#include "canvas/selected_elements.h"
#include "canvas/selecting.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/controls/barcode.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"

// The first is the natural size, which may change later.
static constexpr std::array magnifications = {0.0, 0.8, 0.9, 1.1, 1.2, 1.4, 1.5, 1.7, 1.85, 2.0};

// What the user chose for the last barcode holds for the next.
static bool last_show_text = true, last_show_start_stop = false;

static size_t most_characters(const SymbologyRow& kind)
{
    constexpr size_t longest_text = 25, longest_code128 = 64;
    if (kind.digits)
        return kind.first_digit.size() + kind.digits + 1;  // with the check digit
    return kind.symbology == Symbology::code128 ? longest_code128 : longest_text;
}

// ---- Filling the page

static void show_only_what_applies(HWND page, const SymbologyRow& kind)
{
    for (const int control : {id_start_stop_label, id_start_stop, id_show_start_stop})
        ui_show(page, control, kind.start != nullptr);
    for (const int control : {id_addon_frame, id_with_addon, id_addon, id_magnification_label, id_magnification})
        ui_show(page, control, kind.has_extras);
    for (const int control : {id_interleaved, id_industrial})
        ui_show(page, control, kind.symbology == Symbology::code25);
    ui_show(page, id_check, kind.digits == 0);  // EAN and UPC always have one
    ui_enable(page, id_check, kind.check_is_optional);
}

static void fill_lists(HWND page, const SymbologyRow& kind)
{
    bc_list_characters(GetDlgItem(page, id_barcode_characters), kind.characters);
    for (const char letter : kind.start ? kind.start->choices : "")
        ui_add_row(GetDlgItem(page, id_start_stop), std::string(1, letter));
    const HWND factors = GetDlgItem(page, id_magnification);
    for (const double factor : magnifications)
        ui_add_row(factors, factor == 0 ? "1 + " + ui_string(txt::frei_6400) : shown_decimal(factor, 2));
    ui_choose_row(factors, 0);
}

static void enable_dependent(HWND page)
{
    ui_enable(page, id_addon, ui_is_checked(page, id_with_addon));
    ui_enable(page, id_show_start_stop, ui_is_checked(page, id_show_text));
}

static void show_request(HWND page, const BarcodeRequest& request)
{
    ui_set_text(page, id_text, request.text);
    ui_set_checked(page, id_show_text, request.show_text);
    ui_set_checked(page, id_show_start_stop, request.show_start_stop);
    ui_set_checked(page, id_check, request.check_digit);
    const std::string letter(1, request.start_stop);
    SendDlgItemMessageA(page, id_start_stop, CB_SELECTSTRING, -1, reinterpret_cast<LPARAM>(letter.c_str()));
    ui_set_checked(page, id_with_addon, !request.addon.empty());
    ui_set_text(page, id_addon, request.addon);
    const bool industrial = request.symbology == Symbology::code25_industrial;
    ui_set_checked(page, id_interleaved, !industrial);
    ui_set_checked(page, id_industrial, industrial);
    enable_dependent(page);
}

// The one selected element when it is a barcode: then it is changed in place of adding another.
static std::optional<int> selected_barcode()
{
    return canvas_selected_alone([](const ElementRecord& element) {
        const auto symbology = bc_find_symbology(element.symbology_name());
        return element.kind == ElementKind::barcode && symbology && !bc_row(*symbology).is_circular;
    });
}

static BarcodeRequest first_request(const SymbologyRow& kind)
{
    if (const auto selected = selected_barcode()) {
        BarcodeRequest request = bc_request_of(g_open.document.elements()[*selected]);
        // Who then types the last digits of another number over it means the digit that proves it, too.
        request.text = bc_with_check_digit(request.symbology, request.text);
        if (bc_row(request.symbology).command == kind.command)
            return request;
    }
    return {.symbology = kind.symbology,
            .start_stop = kind.start ? kind.start->usual : '\0',
            .check_digit = kind.check_is_usual,
            .show_text = last_show_text,
            .show_start_stop = last_show_start_stop};
}

static void set_up(HWND page)
{
    auto& record = dialog_record<BarcodePage>(page);
    const SymbologyRow& kind = *record.kind;
    if (kind.start && !kind.start->are_readable)
        ui_set_text(page, id_start_stop_label, txt::startzeichen);
    show_only_what_applies(page, kind);
    fill_lists(page, kind);
    SendDlgItemMessageA(page, id_addon, EM_LIMITTEXT, 5, 0);
    const BarcodeRequest request = first_request(kind);
    record.first_text = request.text;
    show_request(page, request);
}

// ---- What the user does

static void set_text_and_caret(HWND page, const std::string& text, size_t behind_caret = 0)
{
    ui_set_text(page, id_text, text);
    SetFocus(GetDlgItem(page, id_text));
    const size_t caret = text.size() - std::min(behind_caret, text.size());
    SendDlgItemMessageA(page, id_text, EM_SETSEL, caret, caret);
}

static void on_typed(HWND page, BarcodePage& record)
{
    const SymbologyRow& kind = *record.kind;
    const std::string typed = ui_get_text(page, id_text), text = bc_suit_text(kind.symbology, typed);
    DWORD caret = 0;
    SendDlgItemMessageA(page, id_text, EM_GETSEL, 0, reinterpret_cast<LPARAM>(&caret));
    const size_t behind_caret = typed.size() - std::min<size_t>(caret, typed.size());
    const size_t most = std::max(most_characters(kind), record.first_text.size());  // scanned ones may be longer
    if (text.find_first_not_of(kind.characters) == std::string::npos && text.size() <= most) {
        record.accepted_text = text;
        if (text != typed)
            set_text_and_caret(page, text, behind_caret);
        return;
    }
    set_text_and_caret(page, record.accepted_text, behind_caret);
    const bool has_letters = kind.characters.find('A') != std::string_view::npos;
    if (has_letters && std::ranges::any_of(text, [](char c) { return c < 0; }))  // else "Käse" would be read as "Kse"
        ui_error(page, txt::barcode_ohne_umlaute);
    else
        MessageBeep(0);
}

void bc_list_characters(HWND list, std::string_view characters)
{
    for (const char character : characters)
        ui_add_row(list, std::to_string(character) + "   " + character);
}

void bc_append_chosen_character(HWND dialog, int list, int field, size_t most_characters)
{
    const std::string row = ui_chosen_text(GetDlgItem(dialog, list)), text = ui_get_text(dialog, field);
    if (!row.empty() && text.size() < most_characters)
        ui_set_text(dialog, field, text + row.back());
}

static void append_chosen_character(HWND page)
{
    const SymbologyRow& kind = *dialog_record<BarcodePage>(page).kind;
    bc_append_chosen_character(page, id_barcode_characters, id_text, most_characters(kind));
}

INT_PTR bc_on_list_key(UINT message, WPARAM wparam, const std::function<void()>& append_chosen)
{
    constexpr int done = -2, usual = -1;
    if (LOWORD(wparam) != VK_SPACE)
        return usual;
    if (message == WM_VKEYTOITEM)  // the character of the key follows
        append_chosen();
    return done;
}

static BarcodeRequest read_request(HWND page, const SymbologyRow& kind)
{
    BarcodeRequest request = {.symbology = kind.symbology,
                              .text = ui_get_text(page, id_text),
                              .check_digit = !kind.check_is_optional || ui_is_checked(page, id_check),
                              .show_text = ui_is_checked(page, id_show_text),
                              .show_start_stop = ui_is_checked(page, id_show_start_stop)};
    if (kind.start)
        request.start_stop = ui_get_text(page, id_start_stop)[0];
    if (kind.symbology == Symbology::code25 && ui_is_checked(page, id_industrial))
        request.symbology = Symbology::code25_industrial;
    if (kind.has_extras) {
        if (ui_is_checked(page, id_with_addon))
            request.addon = ui_get_text(page, id_addon);
        request.magnification = magnifications[ui_chosen_row(GetDlgItem(page, id_magnification))];
    }
    return request;
}

// The last barcode is still marked when the user makes the next. A page that opened with its text changes it.
// False: the user has cancelled.
static bool ask_what_it_replaces(HWND page, const BarcodePage& record)
{
    return !record.first_text.empty() || !selected_barcode() ||
           canvas_ask_to_replace_selected(page, txt::markierten_barcode_ersetzen);
}

// (01)04012345678901(17)271231: as people read codes of the trade, whose bars have a sign in place of the brackets
static bool looks_like_gs1(const BarcodeRequest& request)
{
    const size_t end = request.text.find(')');
    return request.symbology == Symbology::code128 && end != std::string::npos && request.text[0] == '(' &&
           bc_is_digits(std::string_view(request.text).substr(1, end - 1));
}

static void make_barcode(HWND page, const BarcodePage& record)
{
    const SymbologyRow& kind = *record.kind;
    BarcodeRequest request = read_request(page, kind);
    if (kind.has_extras && ui_is_checked(page, id_with_addon) && request.addon.size() != 5) {
        MessageBeep(0);
        ui_focus(page, id_addon);
        return;
    }
    if (request.text != record.first_text) {
        const auto number = bc_ask_for_whole_number(page, request.symbology, request.text);
        if (!number)
            return ui_focus(page, id_text);
        request.text = *number;
        if (looks_like_gs1(request))
            ui_message(page, txt::klammern_sind_kein_gs1);
    }
    if (!ask_what_it_replaces(page, record) || !bc_make_element(page, request, selected_barcode())) {
        ui_focus(page, id_text);
        return;
    }
    last_show_text = request.show_text;
    last_show_start_stop = request.show_start_stop;
    bc_end_picker(page, PickerResult::made);
}

static DialogLook look_of(HWND page)
{
    return {.banner = txt::barcode_32642,
            .banner_control = id_barcode_banner,
            .help_page = dialog_record<BarcodePage>(page).kind->help_page,
            .movie = "IM0408.SCM"};
}

static void on_command(HWND page, int control, int notice)
{
    auto& record = dialog_record<BarcodePage>(page);
    switch (control) {
    case id_text:
        if (notice == EN_CHANGE)
            on_typed(page, record);
        return;
    case id_barcode_characters:
        if (notice == LBN_DBLCLK) {
            append_chosen_character(page);
            set_text_and_caret(page, ui_get_text(page, id_text));
        }
        return;
    case id_show_text:
    case id_with_addon:
        return enable_dependent(page);
    case id_barcode_series:
        record.of_series = read_request(page, *record.kind);
        if (!ask_what_it_replaces(page, record))
            return;
        if (!selected_barcode())
            canvas_select({});  // the series comes beside it
        return bc_end_picker(page, PickerResult::series_wanted);
    case IDOK:
        return make_barcode(page, record);
    case IDCANCEL:
        bc_end_picker(page, PickerResult::closed);
    }
}

INT_PTR CALLBACK BarcodeDialogProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_VKEYTOITEM || message == WM_CHARTOITEM)
        return bc_on_list_key(message, wparam, [=] { append_chosen_character(page); });
    return dialog_procedure<look_of, set_up, on_command>(page, message, wparam, lparam);
}
