#pragma once
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "print/sheet_pages.h"

// A label of a run as the only one of a document of its own
struct RunDesign {
    Document document;
    std::string file_name = {};  // for the description line
    int label = 0;               // which one it was on its sheet: the parts beside that are printed with it
    std::string name = {};       // of its record or file, by which users know it
    Document designed = {};      // the same before it was filled in or changed for this run
};

// Labels that are laid one after the other onto sheets, each in a number of copies. A sheet is composed when it is
// asked for and leaves nothing behind: previews show what is printed, and some of the sheets can be printed alone.
struct LabelRun {
    SheetFormat format;       // of all its sheets
    std::vector<int> copies;  // of each label
    std::vector<bool> taken;  // places of the first sheet that stay empty; those beyond the end are free
    bool counts_on = false;   // series go on from copy to copy; else the copies of a label are alike
    // What each label has on parts that stay (see below), as a number; 0: nothing. Such a part is there only once, so
    // labels with different numbers get different sheets. Empty: all have the same.
    std::vector<int> single_parts = {};
    std::vector<Misfit> left_out = {};  // of the sheet on which the labels were designed; told with each front

    // Both give nothing for a label that stays empty. With a back, each sheet is followed by its back side.
    std::function<std::optional<RunDesign>(int label)> front;
    std::function<std::optional<RunDesign>(int label)> back = {};
    int labels_with_back = 0;

    std::function<bool(HWND owner)> is_meant = [](HWND) { return true; };  // asked before each print
};

// A label takes the parts beside it along to any place of a sheet, such as the strips of a disc. What its design has on
// parts that go with no label, or only beside other labels, stays where it is: those parts. A design with parts beside
// both its own and other labels shows the latter only beside places that stay empty.
std::map<int, Elements> prt_staying_parts(const Document& design, int label);

int prt_count_labels(const LabelRun& run, const std::set<int>& but_on_sheets = {});  // with their copies
int prt_count_sheets(const LabelRun& run);
SheetPages prt_run_pages(LabelRun run);                           // back sides are pages too
SheetPages prt_run_pages(LabelRun run, std::vector<int> sheets);  // of some sheets alone, from 0

// Whoever prints some sheets again, after a paper jam, means those of the last print: its places that stayed empty are
// known until the next one. A run of as many labels is taken for the same, for they may have been corrected, sorted or
// saved since; the user is told where it begins.
void prt_note_printed(const LabelRun& run);
std::vector<bool> prt_taken_when_printed(const LabelRun& run);  // empty: none, or it was not printed last
