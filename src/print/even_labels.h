#pragma once
#include <windows.h>

#include <functional>
#include <string>

#include "geometry/uneven_labels.h"

// Labels of a series that differ are printed so on each sheet. The user is asked whether all shall be alike, and then
// `make_even` changes them. `file` tells him where they are; empty: before him. `goes_on`: those on which the series go
// on behind the sheet are printed, too. False: he does not want to print yet.
bool prt_are_labels_even(HWND owner, const Document& sheet, const std::string& file, bool goes_on,
                         const std::function<void(const UnevenLabels&)>& make_even);
