#pragma once
#include <string>

// What the main frame does before another document takes the place of the open one. It fills them in at start.

// Asks the user about his changes and saves them; `consequence` tells him what comes if he does not expect it. False:
// he stays with what is open.
inline bool (*doc_may_be_replaced)(const std::string& consequence) = [](const std::string&) { return true; };
// The same, asking even when all is saved; then the open document is empty, on the same sheet.
inline bool (*doc_start_afresh)() = [] { return true; };
