#include "print/adjust_dialogs.h"

#include "print/adjustment_table.h"
#include "print/check_sheets.h"
#include "print/printer_panel.h"
#include "strings_main.h"
#include "support/settings.h"
#include "ui/controls/print.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/painted_control.h"

constexpr int id_adjust = 1104;

static void show_offset(HWND dialog, PointMm offset)
{
    constexpr int farthest = static_cast<int>(farthest_shift_mm);
    for (const int control : {id_x, id_y})
        ui_attach_numeric_edit(dialog, control, {5, true, true, -farthest, farthest});
    ui_set_decimal(dialog, id_x, offset.x, 1);
    ui_set_decimal(dialog, id_y, offset.y, 1);
}

static std::optional<PointMm> read_offset(HWND dialog)
{
    const auto x = ui_read_decimal(dialog, id_x, -farthest_shift_mm, farthest_shift_mm);
    const auto y = x ? ui_read_decimal(dialog, id_y, -farthest_shift_mm, farthest_shift_mm) : std::nullopt;
    return y ? std::optional(PointMm{*x, *y}) : std::nullopt;
}

// ---- Offsets of one side

struct OffsetDialog {
    const Printer& printer;
    const Document* sheet;  // to try the offset on; none = back sides
};

static constexpr DialogLook look_of_front = {.position_key = "DruckerjustierungDialog",
                                             .title = txt::druckerjustierung,
                                             .help_page = "Druckerjustierung.htm",
                                             .movie = "IM011207.SCM"};
static constexpr DialogLook look_of_back = [] {
    DialogLook look = look_of_front;
    look.position_key = "DruckJustierungRuckDialog";
    look.banner = txt::justierung_30500;
    look.help_page = "Druckerjustierung_Rückseite.htm";
    return look;
}();

static bool save(HWND dialog, const OffsetDialog& side, PointMm offset)
{
    if (!side.sheet)
        return prt_save_back_side_offset(side.printer.name, offset), true;
    if (prt_save_printer_adjustment(side.printer.name, offset))
        return true;
    ui_error(dialog, txt::kann_datei_nicht_speichern);
    return false;
}

static DialogLook look_of_side(HWND dialog)
{
    return dialog_record<OffsetDialog>(dialog).sheet ? look_of_front : look_of_back;
}

static void set_up(HWND dialog)
{
    const auto& side = dialog_record<OffsetDialog>(dialog);
    const std::string& printer = side.printer.name;
    show_offset(dialog, side.sheet ? prt_printer_offset(printer) : prt_back_side_offset(printer));
    if (side.sheet)
        ui_set_painter(GetDlgItem(dialog, id_test_picture), prt_draw_adjust_test_picture);
}

static void on_command(HWND dialog, int control, int)
{
    const auto& side = dialog_record<OffsetDialog>(dialog);
    switch (control) {
    case IDOK:
        if (const auto offset = read_offset(dialog); offset && save(dialog, side, *offset))
            EndDialog(dialog, IDOK);
        break;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
        break;
    case id_test_sheet:
        prt_print_adjust_test_page(dialog, side.printer);
        break;
    case id_control_sheet:
        if (const auto offset = read_offset(dialog))
            prt_print_adjust_control_sheet(dialog, *side.sheet, side.printer, *offset);
        break;
    }
}

static constexpr DLGPROC offset_proc = dialog_procedure<look_of_side, set_up, on_command>;

void prt_show_adjust_dialog(HWND owner, const Document& document, const Printer& printer)
{
    OffsetDialog front = {printer, &document};
    run_dialog(owner, "DrkBereich", offset_proc, &front);
}

void prt_show_back_adjust_dialog(HWND owner, const Printer& printer)
{
    OffsetDialog back = {printer, nullptr};
    run_dialog(owner, "DrkBereich_Ruck", offset_proc, &back);
}

// ---- Choice of the printer

struct PrinterSetup {
    const Document& document;
    std::string chosen;
};

static UINT_PTR CALLBACK printer_setup_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogLook look = [] {
        DialogLook look = look_of_front;
        look.position_key = "DruckerwahlDialog";
        return look;
    }();
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    PrinterSetup& setup = dialog_record<PrinterSetup>(dialog);
    if (printer_panel_message(dialog, setup.document, message, wparam))
        return TRUE;
    if (message == WM_COMMAND && HIWORD(wparam) == CBN_SELCHANGE)
        setup.chosen = printer_panel_choice(dialog);
    return FALSE;
}

void prt_show_adjust_print_dialog(HWND owner, const Document& document)
{
    auto printer = prt_current_printer(owner);
    if (!printer)
        return;
    PrinterSetup setup = {document, ""};
    run_print_dialog(owner, "#2111", printer_setup_proc, &setup, *printer);
    if (prt_open_printer(setup.chosen))
        prt_keep_program_printer(setup.chosen);
}

// ---- Warning

constexpr DialogLook warning_look = {.title = txt::auswahl_formate_14000};

static void on_warning_command(HWND dialog, int control, int)
{
    if (control == id_never_again)
        ini_write("MDRGB", "ANZEIGEN", ui_is_checked(dialog, id_never_again) ? 0 : 1);
    else if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

bool prt_warn_printable_area(HWND owner, const SheetFormat& format)
{
    if (ini_read_int("MDRGB", "ANZEIGEN", 1) != 1)
        return true;
    const PointMm offset = prt_printer_offset(prt_program_printer_name());
    return (format.left_offset >= offset.x && format.top_offset >= offset.y) ||
           run_dialog(owner, "MDRGB", dialog_procedure<warning_look, nothing_to_set_up, on_warning_command>) == IDOK;
}
