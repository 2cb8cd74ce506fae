#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

#include "files/file_list.h"

// A list view of label files: name and folder, with the picture of their kind of sheet.
struct ResultList {
    HWND window = nullptr;
    std::vector<FileListEntry> entries;  // in the order of the rows
    bool with_bytes = false;             // has a column for them
};
void file_init_result_list(ResultList& list, HWND window);
void file_show_results(ResultList& list, std::vector<FileListEntry> entries);
void file_sort_results(ResultList& list, int column);
void file_select_result(ResultList& list, const std::string& name);  // nothing when it is not there

std::vector<FileListEntry> file_selected_results(const ResultList& list);
// Where not one is selected, or not just one, the user is told.
std::vector<FileListEntry> file_some_selected(const ResultList& list);
std::optional<FileListEntry> file_only_selected(const ResultList& list);
