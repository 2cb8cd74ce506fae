#pragma once
#include <string>
#include <vector>

// The open document and the table that its fields name.

// After a document was opened: looks for a table that has moved, and takes the link away when no field needs it.
void dbs_reattach_database();

// The open table has other fields than before: those of the label follow theirs; without one they go.
void dbs_follow_changed_fields(const std::vector<std::string>& names_before);

bool dbs_has_table();  // the open document has one, and it is there
