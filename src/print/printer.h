#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "formats/sheet_format.h"
#include "support/bytes.h"

// A printer of the system with the settings of one job. Jobs take it as a value: the system's default printer and the
// settings that other programs print with stay as they are, however a job ends.
struct Printer {
    std::string name, port;
    Bytes settings;  // a DEVMODE and what its driver adds

    DEVMODEA& mode() { return *reinterpret_cast<DEVMODEA*>(settings.data()); }
    const DEVMODEA& mode() const { return *reinterpret_cast<const DEVMODEA*>(settings.data()); }
};

std::optional<Printer> prt_open_printer(const std::string& name);  // nothing when there is none of that name

// The printer with which the program prints: the one that the user has chosen last, else the system's default. When
// there is none at all the user is told.
std::optional<Printer> prt_current_printer(HWND owner);
std::string prt_program_printer_name();  // the same without a message; empty when there is none
// Both hold as long as the program runs. What the user has set for a printer, such as its tray, comes with its name.
void prt_keep_program_printer(const std::string& name);  // empty = the system's default
void prt_keep_program_printer(const Printer& printer);
void prt_forget_settings(const std::string& printer);  // what he has set for it in Windows since holds

// Settings for one job. The user may have an envelope go in with its narrow side first: turned. Other wide sheets go in
// like that by themselves when the printer has such a paper, and so do labels that a label printer lists turned.
void prt_set_copies(Printer& printer, int copies);
bool prt_set_sides(Printer& printer, const SheetFormat& format, bool with_backs);  // false: it prints one side alone
bool prt_set_paper(Printer& printer, const SheetFormat& format, bool turned = false);  // false: it cannot print that
bool prt_set_paper_or_tell(HWND owner, Printer& printer, const SheetFormat& format, bool turned = false);
void prt_set_test_paper(Printer& printer);  // on which offsets are measured: A4, or its own when it has none
bool prt_is_large_enough(const Printer& printer, const SheetFormat& format, bool turned);  // as it is set
