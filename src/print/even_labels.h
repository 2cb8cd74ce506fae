#pragma once
#include <windows.h>

#include <functional>
#include <string>

#include "doc/document.h"

using SheetChange = std::function<void(Document&)>;

// Labels of a series that differ are printed so on each sheet. The user is asked whether all shall be alike, or count
// along where they show its number, and `change` then does that to the sheet. `file` tells him where they are; empty:
// before him. `goes_on`: those on which the series go on behind the sheet are printed, too. False: he does not want to
// print yet.
bool prt_are_labels_even(HWND owner, const Document& sheet, const std::string& file, bool goes_on,
                         const std::function<void(const SheetChange&)>& change);
