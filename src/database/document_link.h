#pragma once
#include <windows.h>

#include <memory>
#include <string>
#include <vector>

#include "doc/document.h"
#include "kits/tables/tables.h"

// A document and the table that its fields name.

// Another program may have changed the table since the label was saved or last filled: its fields are found by their
// names. Gives the names of those that are gone; these stay empty.
std::vector<std::string> dbs_find_fields(Document& document);
std::vector<std::string> dbs_find_fields(Document& document, const std::vector<std::string>& names);  // of its table
void dbs_tell_missing_fields(HWND owner, const std::vector<std::string>& names);                      // if any

// The fields of the label in another table. Where it or the one before was converted for dBase, names are compared as
// that cuts them. Gives the names of those that it does not have.
std::vector<std::string> dbs_move_fields(Document& document, const std::vector<std::string>& names);

void dbs_rename_fields(Document& document, const std::vector<std::string>& names);  // the same in the same order

// After a document was opened: looks for a table that has moved, and takes the link away when no field needs it.
void dbs_reattach_database();

// The open table has other fields than before: those of the label follow theirs; without one they go.
void dbs_follow_changed_fields(const std::vector<std::string>& names_before);

// A label's table as it is now, after its fields were found there again. Nothing when it cannot be read, and for
// `dbs_read_records` when it has none. The user is told that and what else is missing.
std::shared_ptr<const TableRows> dbs_read_present_table(HWND owner, Document& label);
std::shared_ptr<const TableRows> dbs_read_records(HWND owner, Document& label);

bool dbs_has_table();  // the open document has one, and it is there
