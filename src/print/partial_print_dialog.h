#pragma once
#include <windows.h>

#include <optional>
#include <set>
#include <vector>

#include "print/label_run.h"
#include "print/print_run.h"

// Some sheets of a run, counted from 1
struct SheetRange {
    int first = 1, count = 1;
    bool operator==(const SheetRange&) const = default;
};
std::optional<SheetRange> prt_next_range(SheetRange range, int sheets);  // as many again, or what is left of the run

// Those of the range, from 0. What has been printed in parts is not printed again unless the user wants it. Nothing: he
// has cancelled.
std::optional<std::vector<int>> prt_sheets_to_print(HWND owner, SheetRange range, const std::set<int>& printed);

// "Drucken Teilausgabe": the user prints a run in parts, for instance to put in new sheets between them.
struct PartialPrint {
    const LabelRun& run;
    const Printer& printer;
    const PrintOptions& options;
    std::set<int>& printed;         // sheets, from 0
    bool begins_as_before = false;  // on the label with which the last print began
};
void prt_show_partial_print_dialog(HWND owner, const PartialPrint& print);
