#include "print/printer_panel.h"

#include <commdlg.h>

#include <algorithm>

#include "print/adjust_dialogs.h"
#include "print/adjustment_table.h"
#include "print/check_sheets.h"
#include "print/feed_adjustment.h"
#include "print/feed_wizard.h"
#include "strings_main.h"
#include "support/handles.h"
#include "ui/controls/print.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/list_rows.h"
#include "ui/number_fields.h"
#include "ui/questions.h"

// ---- The system's dialog

static BOOL show(PRINTDLGA& dialog) { return PrintDlgA(&dialog); }
BOOL (*show_print_dialog)(PRINTDLGA& dialog) = show;

static UniqueGlobal device_names(const Printer& printer)
{
    const std::string driver = "winspool";
    const std::string texts = driver + '\0' + printer.name + '\0' + printer.port + '\0';
    DEVNAMES names = {};
    names.wDriverOffset = sizeof names;
    names.wDeviceOffset = static_cast<WORD>(names.wDriverOffset + driver.size() + 1);
    names.wOutputOffset = static_cast<WORD>(names.wDeviceOffset + printer.name.size() + 1);
    Bytes block(sizeof names + texts.size());
    memcpy(block.data(), &names, sizeof names);
    memcpy(block.data() + sizeof names, texts.data(), texts.size());
    return global_copy(block);
}

static void take_over(Printer& printer, HGLOBAL names_memory, HGLOBAL mode_memory)
{
    const LockedGlobal names_block(names_memory), mode_block(mode_memory);
    const std::span<BYTE> names_bytes = names_block.bytes(), mode = mode_block.bytes();
    if (names_bytes.size() > sizeof(DEVNAMES)) {
        const auto& names = *reinterpret_cast<const DEVNAMES*>(names_bytes.data());
        const char* texts = reinterpret_cast<const char*>(names_bytes.data());
        printer.name = texts + names.wDeviceOffset;
        printer.port = texts + names.wOutputOffset;
    }
    if (mode.size() >= sizeof(DEVMODEA))
        printer.settings.assign(mode.begin(), mode.end());
}

// The system shows the copies of the other printer's own settings. It looks for itself whether that one takes several.
static void change_printer(HWND dialog, WPARAM wparam, LPARAM lparam)
{
    const std::string copies = ui_get_text(dialog, id_printer_copies);
    SendMessageA(dialog, WM_COMMAND, wparam, lparam);
    if (IsWindowEnabled(GetDlgItem(dialog, id_printer_copies)))
        ui_set_text(dialog, id_printer_copies, copies);
}

bool run_print_dialog(HWND owner, const char* dialog, LPPRINTHOOKPROC procedure, void* record, Printer& printer)
{
    struct Start {
        LPPRINTHOOKPROC procedure;
        void* record;
        bool changes_printer = false;
    };
    static Start start;  // there is never a second print dialog
    start = {procedure, record};

    PRINTDLGA print = {};
    print.lStructSize = sizeof print;
    print.hwndOwner = owner;
    print.hDevNames = device_names(printer).release();
    print.hDevMode = global_copy(printer.settings).release();
    print.Flags = PD_NOSELECTION | PD_NOPAGENUMS | PD_SHOWHELP | PD_ENABLEPRINTHOOK | PD_ENABLEPRINTTEMPLATE |
                  PD_USEDEVMODECOPIES;
    print.nFromPage = print.nToPage = 1;
    print.nCopies = static_cast<WORD>(std::max<int>(printer.mode().dmCopies, 1));
    print.hInstance = GetModuleHandleA(nullptr);
    print.lpPrintTemplateName = dialog;
    print.lpfnPrintHook = [](HWND window, UINT message, WPARAM wparam, LPARAM lparam) CALLBACK -> UINT_PTR {
        if (message == WM_INITDIALOG)
            SetWindowLongPtrA(window, DWLP_USER, reinterpret_cast<LONG_PTR>(start.record));
        if (message == WM_COMMAND && wparam == MAKEWPARAM(id_printer, CBN_SELCHANGE) && !start.changes_printer) {
            start.changes_printer = true;
            change_printer(window, wparam, lparam);
            return start.changes_printer = false, TRUE;
        }
        const bool has_record = GetWindowLongPtrA(window, DWLP_USER);  // some messages come before the first
        return has_record ? start.procedure(window, message, wparam, lparam) : FALSE;
    };
    const bool chosen = show_print_dialog(print);
    if (chosen) {
        take_over(printer, print.hDevNames, print.hDevMode);
        prt_keep_program_printer(printer);
    }
    GlobalFree(print.hDevNames);
    GlobalFree(print.hDevMode);
    return chosen;
}

// ---- What its dialogs share

std::string printer_panel_choice(HWND dialog) { return ui_chosen_text(GetDlgItem(dialog, id_printer)); }

static constexpr int most_copies = 9999;

std::optional<int> printer_panel_copies(HWND dialog, int labels, int places)
{
    if (ui_get_text(dialog, id_printer_copies).empty())
        return 1;
    const auto copies = ui_read_number(dialog, id_printer_copies, 1, most_copies);
    const int needed = (copies.value_or(1) * labels + places - 1) / places;
    const bool is_wanted =
        !copies || needed >= *copies ||
        ui_may_be_lost(dialog, fill_in(txt::mehr_boegen_als_noetig, {std::to_string(*copies), std::to_string(needed)}),
                       txt::drucken_4100);
    return is_wanted ? copies : std::nullopt;
}

int printer_panel_typed_copies(HWND dialog)
{
    return std::clamp(ui_typed_number(dialog, id_printer_copies).value_or(1), 1, most_copies);
}

static std::string pair_text(const char* name, PointMm point, int places)
{
    return std::string(name) + " X: " + shown_decimal(point.x, places) + " / Y: " + shown_decimal(point.y, places) +
           " mm";
}

static std::string not_adjusted(const char* what) { return fill_in(txt::prozent_s_noch_nicht_justiert, {what}); }

static void show_adjustment(HWND dialog, const SheetFormat& format, bool has_back_side)
{
    const std::string printer = printer_panel_choice(dialog);
    std::string text = prt_lookup_printer_adjustment(printer) ? pair_text("Drucker", prt_printer_offset(printer), 1)
                                                              : not_adjusted("Drucker");
    const bool is_sheet = format.label_count() > 1;
    for (const int control : {id_adjust_format, id_printer_check_sheet})
        ui_show(dialog, control, is_sheet);
    if (is_sheet) {
        const auto feed = prt_find_feed_adjustment(printer, format);
        text += "\n" + (feed ? pair_text("Erster", feed->first, 2) + "\n" + pair_text("Letzter", feed->last, 2)
                             : not_adjusted("Format"));
    }
    ui_set_text(dialog, id_readout, text);

    for (const int control : {id_adjust_back, id_back_offset})
        ui_show(dialog, control, has_back_side);
    ui_set_text(dialog, id_back_offset,
                prt_is_back_adjusted(printer) ? pair_text("Justierung", prt_back_side_offset(printer), 1)
                                              : not_adjusted("Rückseite"));
}

static void adjust_format(HWND dialog, const Document& document, const Printer& printer)
{
    if (prt_lookup_printer_adjustment(printer.name))
        prt_show_feed_wizard(dialog, document, printer);
    else
        ui_message(dialog, txt::zur_genauen_positionierung_muss_ihr);
}

bool printer_panel_message(HWND dialog, const Document& document, UINT message, WPARAM wparam, bool has_back_side)
{
    if (message == WM_INITDIALOG)
        return show_adjustment(dialog, document.format, has_back_side), false;
    if (message != WM_COMMAND)
        return false;
    const int control = LOWORD(wparam);
    if (control == id_printer && HIWORD(wparam) == CBN_SELCHANGE)
        return show_adjustment(dialog, document.format, has_back_side), false;
    if (control != id_adjust_printer && control != id_adjust_format && control != id_adjust_back &&
        control != id_printer_check_sheet)
        return false;

    const auto printer = prt_open_printer(printer_panel_choice(dialog));
    if (!printer)
        ui_error(dialog, txt::drucker_ist_nicht_bereit_bitte);
    else if (control == id_adjust_printer)
        prt_show_adjust_dialog(dialog, document, *printer);
    else if (control == id_adjust_format)
        adjust_format(dialog, document, *printer);
    else if (control == id_adjust_back)
        prt_show_back_adjust_dialog(dialog, *printer);
    else
        prt_print_check_sheet(dialog, document, *printer, {.with_back_side = has_back_side});
    show_adjustment(dialog, document.format, has_back_side);
    return true;
}
