#pragma once
#include <string>
#include <vector>

#include "print/label_run.h"
#include "print/sheet_picker.h"

// What is printed when the user leaves out places on the first sheet, for they are used already

// Without the series of which no label is picked: they were printed before, or are not wanted. All stay if only labels
// are picked that a shorter series has left, for they are free for its numbers.
Document prt_with_picked_series(Document document, const SheetPicker& picker);

// A single label, on each place that is picked
SheetPages prt_pages_with_label(const Document& document, const std::string& file_name, const SheetPicker& picker);

// All labels of a series, one behind the other on the places that are picked, on those behind the series and on all of
// the next sheets
LabelRun prt_run_on_free_places(const Document& document, const std::string& file_name, const SheetPicker& picker);
std::vector<std::string> prt_numbers_left_out(const Document& document, const SheetPicker& picker);  // else
std::string prt_picked_number(const Document& document, const SheetPicker& picker);  // where one label alone is picked
// How many sheets they need then, or 0 where it is no fewer: a series that begins far down leaves the places before it
// free on each sheet.
int prt_sheets_when_moved_up(const Document& document, const SheetPicker& picker);
