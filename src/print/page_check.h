#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

#include "print/sheet_drawer.h"

// What would be missing on paper is told before a sheet is spoilt.

// "Trotzdem drucken?" Enter alone prints nothing: it may have been pressed twice.
bool prt_prints_anyway(HWND owner, const std::string& warning);

// In a line; empty = all is there
std::string prt_misfit_text(const PaperSide& page);

// Looks through all pages that are to be printed. One question names all that would be missing; before the user decides
// he can say where lost files are. Gives those that he does without; nothing when he does not want to print.
std::optional<std::vector<std::string>> prt_may_print(HWND owner, const SheetPages& pages, const SheetChoice& choice);

// Long jobs read their files as they go on, and colleagues may have moved some since: those of a page that the user has
// not agreed to miss.
std::vector<std::string> prt_files_gone_since(const std::vector<std::string>& missed, const PaperSide& page,
                                              const SheetChoice& choice);
void prt_tell_gone_files(HWND owner, const std::vector<std::string>& files);
