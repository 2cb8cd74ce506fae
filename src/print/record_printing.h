#pragma once
#include <windows.h>

#include <span>

#include "database/chosen_records.h"
#include "doc/document.h"
#include "print/back_side_dialog.h"

// Printing a label once for each chosen record of its table. `label` is the design, with its fields not filled in.
void prt_show_db_print_dialog(HWND owner, const Document& label, std::span<const ChosenRecord> records);
void prt_show_db_preview(HWND owner, const Document& label, std::span<const ChosenRecord> records);
