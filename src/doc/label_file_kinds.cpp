#include "doc/label_file_kinds.h"

#include <algorithm>

#include "strings_main.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/list_rows.h"

constexpr LabelFileKind label_file_kinds[label_file_kind_count] = {
    {".ds1", false, txt::standard_etikett_ds1, txt::etikett_ds1},
    {".dv1", false, txt::vorlage_etikett_dv1, txt::etikett_dv1, ".ds1"},
    {".ds", true, txt::standard_bogen_ds, txt::bogen_ds},
    {".dsv", true, txt::vorlage_bogen_dsv, txt::bogen_dsv, ".ds"},
    {".dsm", true, txt::datenbankserie_dsm, txt::datenbankserie_dsm},
    {".dsf", true, txt::formular_dsf, txt::formular_dsf},
    {".ts1", false, txt::ausgefuelltes_formular_ts1},
};

int label_file_kind(std::string_view path, int otherwise)
{
    const auto kind = std::ranges::find_if(label_file_kinds,
                                           [&](const LabelFileKind& k) { return has_extension(path, k.extension); });
    return kind == std::end(label_file_kinds) ? otherwise : static_cast<int>(kind - label_file_kinds);
}

bool is_label_file(std::string_view path)
{
    return label_file_kind(path) >= 0 ||
           std::ranges::any_of(old_label_files, [&](const char* extension) { return has_extension(path, extension); });
}

std::string label_file_filter(std::span<const int> kinds)
{
    std::string filter;
    for (const int kind : kinds)
        filter += ui_string(label_file_kinds[kind].title) + "|*" + label_file_kinds[kind].extension + "|";
    return filter;
}

void offer_label_file_kinds(HWND list, std::span<const int> kinds, int LabelFileKind::*title, int chosen)
{
    for (const int kind : kinds)
        ui_add_row(list, ui_string(label_file_kinds[kind].*title), kind);
    ui_choose_row(list, chosen);
}

const char* chosen_extension(HWND list) { return label_file_kinds[ui_chosen_number(list).value_or(0)].extension; }
