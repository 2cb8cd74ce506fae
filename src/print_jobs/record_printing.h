#pragma once
#include <windows.h>

#include <span>

#include "database/chosen_records.h"
#include "doc/document.h"
#include "kits/tables/tables.h"
#include "print/label_run.h"

// A label that is printed once for each chosen record of its table
struct RecordRun {
    const Document& label;                   // the design, with its fields not filled in
    std::shared_ptr<const TableRows> table;  // as the user saw it when he chose: others may change the file meanwhile
    std::span<const ChosenRecord> records;
};
// Without a result the user was told why.
std::optional<LabelRun> prt_run_of_records(HWND owner, const RecordRun& run);
bool prt_show_db_print_dialog(HWND owner, const RecordRun& run);  // false: not all was printed
void prt_show_db_preview(HWND owner, const RecordRun& run);
