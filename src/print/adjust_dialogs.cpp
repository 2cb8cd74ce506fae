#include "print/adjust_dialogs.h"

#include "print/adjustment_table.h"
#include "print/check_sheets.h"
#include "print/printer_panel.h"
#include "strings_main.h"
#include "support/settings.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

constexpr int id_x = 101, id_y = 102, id_x_label = 201, id_y_label = 202, id_hint = 222, id_test_sheet = 111,
              id_control_sheet = 112, id_picture = 113;

static void set_up_offset(HWND dialog, PointMm offset)
{
    for (const int control : {id_x, id_y})
        ui_attach_numeric_edit(dialog, control,
                               {.most_characters = 5, .with_minus = true, .with_arrows = true, .highest = 10});
    ui_set_decimal(dialog, id_x, offset.x, 1);
    ui_set_decimal(dialog, id_y, offset.y, 1);
}

static std::optional<PointMm> read_offset(HWND dialog)
{
    for (const int control : {id_x, id_y}) {
        const std::string text = ui_get_text(dialog, control);
        if (text.empty() || text.find_first_not_of("0123456789.,-") != std::string::npos) {
            ui_error(dialog, txt::bitte_nur_zahlen_eingeben);
            ui_focus(dialog, control);
            return std::nullopt;
        }
    }
    return PointMm{ui_get_decimal(dialog, id_x), ui_get_decimal(dialog, id_y)};
}

static bool save(HWND dialog, const std::string& printer, PointMm offset)
{
    if (prt_save_printer_adjustment(printer, offset))
        return true;
    ui_error(dialog, txt::kann_datei_nicht_speichern);
    return false;
}

// ---- Front side

struct AdjustDialog {
    const Document& document;
    const Printer& printer;
};

static INT_PTR CALLBACK adjust_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogControl controls[] = {
        {IDCANCEL, txt::schliessen},
        {id_x_label, txt::seitenabstand_15600},
        {id_y_label, txt::hoehenabstand},
        {id_hint, txt::nur_nach_ausdruck_des},
        {id_test_sheet, txt::justierungsblatt_drucken},
        {id_control_sheet, txt::kontrollblatt_drucken},
    };
    static constexpr DialogLook look = {.position_key = "DruckerjustierungDialog",
                                        .title = txt::druckerjustierung,
                                        .help_page = "Druckerjustierung.htm",
                                        .movie = "IM011207.SCM",
                                        .controls = controls};
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;

    const auto& [document, printer] = dialog_record<AdjustDialog>(dialog);
    if (message == WM_INITDIALOG)
        return set_up_offset(dialog, prt_printer_offset(printer.name)), TRUE;
    if (message == WM_DRAWITEM) {
        const auto& item = *reinterpret_cast<DRAWITEMSTRUCT*>(lparam);
        return prt_draw_adjust_test_picture(item.hDC, item.rcItem), TRUE;
    }
    if (message != WM_COMMAND)
        return FALSE;
    switch (LOWORD(wparam)) {
    case IDOK:
        if (const auto offset = read_offset(dialog); offset && save(dialog, printer.name, *offset))
            EndDialog(dialog, IDOK);
        return TRUE;
    case IDCANCEL:
        return EndDialog(dialog, IDCANCEL);
    case id_test_sheet:
        return prt_print_adjust_test_page(dialog, printer), TRUE;
    case id_control_sheet:
        if (const auto offset = read_offset(dialog))
            prt_print_adjust_control_sheet(dialog, document, printer, *offset);
        return TRUE;
    }
    return FALSE;
}

void prt_show_adjust_dialog(HWND owner, const Document& document, const Printer& printer)
{
    AdjustDialog state = {document, printer};
    run_dialog(owner, "DrkBereich", adjust_proc, &state);
}

// ---- Back side

static INT_PTR CALLBACK back_adjust_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogControl controls[] = {
        {IDCANCEL, txt::schliessen}, {id_x_label, txt::seitenabstand_15600}, {id_y_label, txt::hoehenabstand}};
    static constexpr DialogLook look = {.position_key = "DruckJustierungRuckDialog",
                                        .title = txt::druckerjustierung,
                                        .banner = txt::justierung_30500,
                                        .help_page = "Druckerjustierung_Rückseite.htm",
                                        .movie = "IM011207.SCM",
                                        .controls = controls};
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;

    const std::string& printer = dialog_record<const Printer>(dialog).name;
    if (message == WM_INITDIALOG)
        return set_up_offset(dialog, prt_back_side_offset(printer)), TRUE;
    if (message != WM_COMMAND)
        return FALSE;
    if (LOWORD(wparam) == IDCANCEL)
        return EndDialog(dialog, IDCANCEL);
    if (LOWORD(wparam) == IDOK)
        if (const auto offset = read_offset(dialog)) {
            prt_save_back_side_offset(printer, *offset);
            EndDialog(dialog, IDOK);
        }
    return TRUE;
}

void prt_show_back_adjust_dialog(HWND owner, const Printer& printer)
{
    run_dialog(owner, "DrkBereich_Ruck", back_adjust_proc, const_cast<Printer*>(&printer));
}

// ---- Choice of the printer

struct PrinterSetup {
    const Document& document;
    std::string chosen;
};

static UINT_PTR CALLBACK printer_setup_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogControl controls[] = {{IDCANCEL, txt::schliessen}, {1104, txt::drucker_justieren}};
    static constexpr DialogLook look = {.position_key = "DruckerwahlDialog",
                                        .title = txt::druckerjustierung,
                                        .help_page = "Druckerjustierung.htm",
                                        .movie = "IM011207.SCM",
                                        .controls = controls};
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
    if (const auto chosen = prt_open_printer(setup.chosen))
        prt_remember_program_printer(*chosen);
}

// ---- Warning

static INT_PTR CALLBACK printable_area_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    constexpr int id_text = 101, id_never_again = 111;
    static constexpr DialogControl controls[] = {{id_text, txt::warnung_aufgrund_der},
                                                 {id_never_again, txt::dieses_fenster_nicht_mehr_anzeigen}};
    static constexpr DialogLook look = {.title = txt::auswahl_formate_14000, .controls = controls};
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG)
        return TRUE;
    if (message != WM_COMMAND)
        return FALSE;
    if (LOWORD(wparam) == id_never_again)
        ini_write("MDRGB", "ANZEIGEN", ui_is_checked(dialog, id_never_again) ? 0 : 1);
    else if (LOWORD(wparam) == IDOK || LOWORD(wparam) == IDCANCEL)
        EndDialog(dialog, LOWORD(wparam));
    return TRUE;
}

bool prt_warn_printable_area(HWND owner, const SheetFormat& format)
{
    if (ini_read_int("MDRGB", "ANZEIGEN", 1) != 1)
        return true;
    const PointMm offset = prt_printer_offset(prt_program_printer_name());
    return (format.left_offset >= offset.x && format.top_offset >= offset.y) ||
           run_dialog(owner, "MDRGB", printable_area_proc) == IDOK;
}
