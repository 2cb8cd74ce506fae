#pragma once
#include <windows.h>

#include <functional>

#include "formats/printer_margins.h"
#include "formats/sheet_format.h"

// The measures of one sheet at a glance, beside its picture.

// Files what the user has made of the format. When it fails he is told and keeps the dialog with all he typed.
using SaveOwnFormat = std::function<bool(const SheetFormat&)>;

// The picture shows the margins that the printer cannot reach, if any are given. False: cancelled.
bool fmt_show_own_format_change(HWND owner, const SheetFormat& format, PrinterMargins shown, const SaveOwnFormat& save);
bool fmt_show_own_format_take_over(HWND owner, const SheetFormat& format, PrinterMargins shown,
                                   const SaveOwnFormat& save);

// The own format of the open document, afterwards: it can grow and gets a name of its own. False: nothing has changed.
bool fmt_show_own_format_edit_dialog(HWND owner);
