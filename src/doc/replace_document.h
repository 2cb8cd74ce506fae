#pragma once

// Whether another document may take the place of the open one: asks the user about his changes and saves them. False:
// he stays with what is open. The main frame fills it in.
inline bool (*doc_may_be_replaced)() = [] { return true; };
