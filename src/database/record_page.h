#pragma once
#include <map>
#include <optional>

#include "database/record_lists.h"
#include "doc/document.h"

// What all pages of a wizard with a list of records have: the path of the table, the choice of the field that stands
// first, and the list, which grows with the wizard. The open label shows the record selected last.

struct ShownTable {        // by all pages of a wizard
    Document design = {};  // the open label without a record
    std::shared_ptr<const TableRows> rows = {};
    int first_field = 0;
    RecordOrder order = {};
    std::vector<int> marked = {};            // those that the user wants to print
    std::map<int, ChosenRecord> given = {};  // their copies and back sides, also while they are not marked
};

struct RecordPage {
    ShownTable& table;
    RecordList list = {};
    const char* section = nullptr;  // see wizard_let_grow
};

// Called in the procedure of such a page after dialog_look; without a result the message is the page's own.
std::optional<INT_PTR> dbs_record_page(HWND page, RecordPage& record, UINT message, WPARAM wparam, LPARAM lparam);

// Shows the first field and the order that the user may have chosen in a wizard over this one.
void dbs_show_as_chosen(HWND page, RecordPage& record);

// Before the open label shows or prints records. Asks once for each line of fields.
void dbs_offer_to_join_lines(HWND owner);

// The open label shows a record, or none. `design` is that label without one.
void dbs_show_on_label(const Document& design, const TableRows& table, int record);
void dbs_show_design(const Document& design);
