#pragma once
#include <windows.h>

#include <string>

#include "doc/document.h"

// The print dialog of a document without database fields, then the printing. The user picks printer, copies, labels and
// what else goes on paper. Whether help lines, spine lines and register division do holds for this print; the other
// boxes are remembered, even when the dialog is cancelled. A label that is alone is printed on each place that he
// picks.
void prt_show_print_dialog(HWND owner, Document document, const std::string& file_name);
