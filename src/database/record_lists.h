#pragma once
#include <windows.h>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "database/chosen_records.h"
#include "kits/tables/tables.h"

// Lists of a table's records in dialogs: all of them, from which the user chooses, and the chosen ones that are
// printed. They are reports with LVS_OWNERDATA: these ask for the rows that they show, so a long table opens at once.

// What the user has clicked on. Rows that are alike in the last one stand as the one before has sorted them.
struct SortedBy {
    int field = 0;  // negative: a column that only lists for printing have
    bool descending = false;

    bool operator==(const SortedBy&) const = default;
};
using RecordOrder = std::vector<SortedBy>;

struct RecordList {
    HWND window = nullptr;
    bool for_print = false;  // has columns for copies and back side
    std::shared_ptr<const TableRows> table = {};
    int first_field = 0;                     // stands before the others
    std::vector<ChosenRecord> records = {};  // in the order of the rows
    RecordOrder order = {};                  // in which all records are shown; empty = as they are given
    bool selecting = false;                  // the list selects single rows by itself
};
void dbs_set_up_record_list(RecordList& list, HWND window);
void dbs_show_table(RecordList& list, std::shared_ptr<const TableRows> table, int first_field);  // keeps no rows
void dbs_show_field_first(RecordList& list, int first_field);        // rows and what is selected stay
void dbs_show_in_order(RecordList& list, const RecordOrder& order);  // likewise
void dbs_show_records(RecordList& list, std::vector<ChosenRecord> records, const std::vector<int>& selected = {});
void dbs_show_records(RecordList& list, const std::vector<int>& records, const std::vector<int>& selected = {});

std::vector<int> dbs_selected_records(const RecordList& list);
bool dbs_something_selected(const RecordList& list);  // false: the user is asked to select a record
// What is told of records that are printed is for the selected rows, and for all when none is selected.
std::vector<int> dbs_meant_rows(const RecordList& list);
void dbs_change_meant(RecordList& list, const std::function<void(ChosenRecord&)>& change);

// Called with each notification of the page that has the list. True: the list has answered it, return TRUE.
bool dbs_answer_list(RecordList& list, NMHDR& notice);
// The record whose row the user has just selected, of several the one where he ended
std::optional<int> dbs_newly_selected(const RecordList& list, const NMHDR& notice);
