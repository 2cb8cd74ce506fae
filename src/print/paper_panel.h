#pragma once
#include <windows.h>

#include "print/print_run.h"
#include "strings_main.h"
#include "ui/dialog_controls.h"

// What print dialogs ask about the paper: whether its size is left to the printer, cut marks, and how an envelope goes
// in.

// Texts of these controls, and of the printer panel beside them
inline constexpr auto paper_and_printer_controls = std::to_array<DialogControl>({
    {IDCANCEL, txt::schliessen},
    {333, txt::schnittlinien},
    {336, txt::papierformat_vom_drucker},
    {223, txt::bitte_geben_sie_an_wie_ihr_kuvert_in},
    {1104, txt::drucker_justieren},
    {1103, txt::format_justieren},
    {1026, txt::kontrollblatt_drucken},
});

PrintOptions paper_panel_options(const SheetFormat& format);  // as the user left them in the last dialog
void paper_panel_keep(const PrintOptions& options);
void paper_panel_keep_feed(const SheetFormat& format, const EnvelopeFeed& feed);  // for envelopes of all sizes

// Called after dialog_look in the dialog's procedure. True: the message is done.
bool paper_panel_message(HWND dialog, const SheetFormat& format, PrintOptions& options, UINT message, WPARAM wparam,
                         LPARAM lparam);
