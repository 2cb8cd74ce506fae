#pragma once
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "formats/format_record.h"

// What lists of formats show, and how they are filtered, searched and sorted.

enum FormatColumn {
    column_type,
    column_width,
    column_height,
    column_label_count,
    column_brand,
    column_article_number,
    column_paper,
    column_description,
    column_code,    // hidden
    column_number,  // hidden
    column_template_subfolder,
};
constexpr int format_column_count = 11, searchable_column_count = 8;

// The kinds of sheets in the order of the list
struct FormatListGroup {
    int database_group;  // 0 = own formats
    int type_text;
    int icon;             // the list's picture: icon 400 and the following
    int doc_kind, group;  // of documents and of `SheetFormat`
};
constexpr int own_list_group = 12;
std::span<const FormatListGroup> format_list_groups();

// A row of a list. It keeps a record of its own, since the library of own formats can change behind an open list.
struct FormatListItem {
    FormatRecord record;
    int list_group = 0;
    std::string type_text, paper_text, template_subfolder;
    std::string names, compact_names;  // by which it is found, a line each

    int label_count() const { return record.columns * record.rows + record.extra_labels; }
    std::string text(int column) const;
    SheetFormat sheet_format() const;
};
FormatListItem fmt_make_list_item(const FormatRecord& record, int list_group);
std::vector<FormatListItem> fmt_list_all_formats();

std::string fmt_paper_text(int paper_code, double sheet_width, double sheet_height);
// Where the templates of a format lie below the folder of all templates: "\Avery\L_71"
std::string fmt_make_template_subfolder(std::string_view brand, std::string_view second_text);

// ---- Which rows are shown
using FormatFilter = std::function<bool(const FormatListItem&)>;

struct FormatType {  // as the tree beside the list names them
    int text;
    bool (*holds)(const FormatRecord& record);
};
std::span<const FormatType> format_types();          // below "alle Typen"
std::span<const FormatType> special_format_types();  // beside it

std::span<const char* const> format_brands();
FormatFilter fmt_brand_filter(const std::string& brand);
FormatFilter fmt_recent_filter();  // the formats chosen last

// Ways to look for a term, the strictest first: that counts which finds something. The names of a format are one
// column, for its packet bears them all, in an order and with additions of its own: "Zweckform 4761", "61 x 192 mm",
// "L4761-100".
std::vector<FormatFilter> fmt_searches(int column, const std::string& term);

// ---- Their order
void fmt_sort_rows(std::vector<int>& rows, const std::vector<FormatListItem>& items, int column, bool descending);
