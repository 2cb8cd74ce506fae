#pragma once
#include <string>
#include <vector>

#include "doc/document.h"

// A document and the table that its fields name.

void dbs_move_link(Document& document, const std::string& path);  // the same table at another place

// Another program may have changed the table since the label was saved or last filled.
void dbs_find_fields(Document& document);

// After a document was opened: looks for a table that has moved, and takes the link away when no field needs it.
void dbs_reattach_database();

// The open table has other fields than before: those of the label follow theirs; without one they go.
void dbs_follow_changed_fields(const std::vector<std::string>& names_before);

bool dbs_has_table();  // the open document has one, and it is there
