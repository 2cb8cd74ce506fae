#pragma once
#include <algorithm>
#include <array>
#include <string_view>

#include "strings_main.h"
#include "support/paths.h"

// The label files that users name, in the order of the pages of the file management.
struct LabelFileKind {
    int title;
    const char* extension;
    const char* opened_as;  // what is made from a template is a document like others
    bool is_sheet;
};
inline constexpr std::array<LabelFileKind, 4> label_file_kinds = {{
    {txt::standard_etikett_ds1, ".ds1", ".ds1", false},
    {txt::vorlage_etikett_dv1, ".dv1", ".ds1", false},
    {txt::standard_bogen_ds, ".ds", ".ds", true},
    {txt::vorlage_bogen_dsv, ".dsv", ".ds", true},
}};
constexpr int kind_label = 0, kind_label_template = 1, kind_sheet = 2, kind_sheet_template = 3;

inline int label_file_kind(std::string_view path, int otherwise)
{
    const auto kind = std::find_if(label_file_kinds.begin(), label_file_kinds.end(),
                                   [&](const LabelFileKind& k) { return has_extension(path, k.extension); });
    return kind == label_file_kinds.end() ? otherwise : static_cast<int>(kind - label_file_kinds.begin());
}
