#pragma once
#include <windows.h>

#include <string>

#include "print/print_run.h"

// What print dialogs ask about the paper: whether its size is left to the printer, cut marks, and how an envelope goes
// in.

PrintOptions paper_panel_options(const SheetFormat& format);  // as the user left them in the last dialog
void paper_panel_keep(const SheetFormat& format, const PrintOptions& options);
void paper_panel_keep_feed(const SheetFormat& format, const EnvelopeFeed& feed);  // for envelopes of all sizes

std::string paper_panel_need(int labels, int sheets, int copies);  // tells what will be printed

// Called after dialog_look in the dialog's procedure, which keeps both records. True: the message is done.
bool paper_panel_message(HWND dialog, const SheetFormat& format, PrintOptions& options, UINT message, WPARAM wparam);
