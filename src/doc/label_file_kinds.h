#pragma once
#include <windows.h>

#include <span>
#include <string>
#include <string_view>

// The kinds of label files. The first ones have a page each in the file management, in this order.
constexpr int kind_label = 0, kind_label_template = 1, kind_sheet = 2, kind_sheet_template = 3, kind_series = 4,
              kind_form = 5, kind_filled_form = 6;
constexpr int managed_kind_count = 4, label_file_kind_count = 7;

struct LabelFileKind {
    const char* extension;
    bool is_sheet;
    int title;                        // "Standard Etikett ( *.ds1)"
    int short_title = 0;              // "Etikett ( *.DS1)"
    const char* opened_as = nullptr;  // of templates: what is made from one is a document like others
};
extern const LabelFileKind label_file_kinds[label_file_kind_count];

// Of the programs before this one; they are opened, but no list offers to write them.
inline constexpr const char* old_label_files[] = {".vit", ".vms", ".lab", ".lms", ".car", ".kuv", ".clb"};

int label_file_kind(std::string_view path, int otherwise = -1);  // by its extension
bool is_label_file(std::string_view path);                       // also an old one
std::string label_file_filter(std::span<const int> kinds);       // for file dialogs

// A list from which the user chooses one of these kinds, the first unless told otherwise.
void offer_label_file_kinds(HWND list, std::span<const int> kinds, int LabelFileKind::*title, int chosen = 0);
const char* chosen_extension(HWND list);
