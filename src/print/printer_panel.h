#pragma once
#include <windows.h>

#include <optional>

#include "doc/document.h"
#include "print/printer.h"

// The system's print dialog in a template of the program, with a procedure that calls dialog_look first and whose
// record dialog_record gives. `printer` is shown first and has what the user chose afterwards. False: cancelled.
bool run_print_dialog(HWND owner, const char* dialog, LPPRINTHOOKPROC procedure, void* record, Printer& printer);

// What all these dialogs have in common: how the chosen printer is adjusted for the sheet, and the buttons that adjust
// it. True: the message is done.
bool printer_panel_message(HWND dialog, const Document& document, UINT message, WPARAM wparam,
                           bool has_back_side = false);
std::string printer_panel_choice(HWND dialog);  // name of the printer chosen at this moment

// The number in the field for copies of a sheet that has so many labels on its places. Nothing after telling the user
// what is wrong with it, or when he does not want so many sheets.
std::optional<int> printer_panel_copies(HWND dialog, int labels = 1, int places = 1);
int printer_panel_typed_copies(HWND dialog);  // while he types

// Tests put their own function here.
extern BOOL (*show_print_dialog)(PRINTDLGA& dialog);
