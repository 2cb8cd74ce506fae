#include "barcode_dialogs/scan_setup_dialog.h"

#include <span>

#include "ui/controls/barcode.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"

static constexpr DialogLook look = {.help_page = "Barcodescanner_Setup.htm", .movie = "IT1101.SCM"};

struct ScanChoice {
    const char* text;
    int value;
};
static constexpr ScanChoice ports[] = {{"COM1", 1}, {"COM2", 2}, {"COM3", 3}, {"COM4", 4}, {"TELNET", 5}};
static constexpr ScanChoice baud_rates[] = {{"110", 110},     {"300", 300},     {"600", 600},   {"1200", 1200},
                                            {"2400", 2400},   {"4800", 4800},   {"9600", 9600}, {"14.4k", 14400},
                                            {"19.2k", 19200}, {"38.4k", 38400}, {"56k", 56000}, {"128k", 128000},
                                            {"256k", 256000}};
static constexpr ScanChoice data_bits[] = {{"5", 5}, {"6", 6}, {"7", 7}, {"8", 8}};
static constexpr ScanChoice parities[] = {
    {"None", NOPARITY}, {"Even", EVENPARITY}, {"Odd", ODDPARITY}, {"Mark", MARKPARITY}, {"Space", SPACEPARITY}};
static constexpr ScanChoice stop_bits[] = {{"1", ONESTOPBIT}};

static constexpr struct {
    int control;
    std::span<const ScanChoice> choices;
    int ScannerPort::*value;
} lists[] = {{id_port, ports, &ScannerPort::number},
             {id_baud_rate, baud_rates, &ScannerPort::baud_rate},
             {id_data_bits, data_bits, &ScannerPort::data_bits},
             {id_parity, parities, &ScannerPort::parity},
             {id_stop_bits, stop_bits, &ScannerPort::stop_bits}};

struct ScanSetup {
    ScannerPort& port;
    bool is_open;
};

static void set_up(HWND dialog)
{
    const auto& setup = dialog_record<ScanSetup>(dialog);
    for (const auto& [control, choices, value] : lists)
        for (const ScanChoice& choice : choices) {
            ui_add_row(GetDlgItem(dialog, control), choice.text);
            if (choice.value == setup.port.*value)
                ui_choose_text(GetDlgItem(dialog, control), choice.text);
        }
    ui_enable(dialog, id_port, !setup.is_open);
}

static void take(HWND dialog, ScannerPort& port)
{
    for (const auto& [control, choices, value] : lists)
        if (const int row = ui_chosen_row(GetDlgItem(dialog, control)); row >= 0)
            port.*value = choices[row].value;
    port.hardware_handshake = false;
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDOK)
        take(dialog, dialog_record<ScanSetup>(dialog).port);
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

bool scan_show_setup_dialog(HWND owner, ScannerPort& port, bool is_open)
{
    ScanSetup setup = {port, is_open};
    return run_dialog(owner, "#101", dialog_procedure<look, set_up, on_command>, &setup) == IDOK;
}
