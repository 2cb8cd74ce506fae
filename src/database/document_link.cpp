#include "database/document_link.h"

#include <algorithm>
#include <functional>
#include <ranges>

#include "barcode/special_fields.h"
#include "database/convert_table.h"
#include "database/data_source.h"
#include "database/form_record.h"
#include "database/open_database.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/named_files.h"
#include "doc/open_document.h"
#include "doc/undo.h"
#include "geometry/field_place.h"
#include "kits/dbase/column_names.h"
#include "kits/tables/tables.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/file_errors.h"

static void for_each_field(Document& document, const std::function<void(ElementRecord&)>& visit)
{
    for (Elements* elements : doc_element_lists(document))
        for (ElementRecord& element : *elements)
            if (element.kind == ElementKind::db_field)
                visit(element);
}

// Texts that came from a table one by one do not need it any more. While a form is filled in its fields show values as
// well, but then there are boxes.
static bool link_is_used()
{
    bool has_texts = false, needs_table = false;
    for (const Elements* elements : doc_element_lists(g_open.document))
        for (const ElementRecord& element : *elements) {
            const bool is_field = element.kind == ElementKind::db_field;
            has_texts |= is_field;
            needs_table |=
                element.kind == ElementKind::db_edit_box || (is_field && !doc_designed_name(element).empty());
        }
    return needs_table || !has_texts;
}

static int place_of(const std::vector<std::string>& names, const std::string& name)
{
    const auto find = [&](auto titled) {
        const auto place =
            std::ranges::find_if(names, [&](const auto& n) { return equal_ignoring_case(titled(n), name); });
        return place == names.end() ? -1 : static_cast<int>(place - names.begin());
    };
    const int place = find(std::identity());
    return place < 0 ? find(without_column_number) : place;
}

// Labels may be older than the numbers of columns of the same name, and one of two columns may have got another name.
static bool is_same_column(const std::string& column, const std::string& name)
{
    const std::string column_title = without_column_number(column), title = without_column_number(name);
    return equal_ignoring_case(column, name) ||
           (equal_ignoring_case(column_title, title) && (column_title == column || title == name));
}

// Boxes have the name of their field beside them. The number counts alone where only a value is shown.
std::vector<std::string> dbs_find_fields(Document& document, const std::vector<std::string>& names)
{
    std::vector<std::string> missing;
    for (Elements* elements : doc_element_lists(document))
        for (ElementRecord& element : *elements) {
            if (!element.is_table_value())
                continue;
            const std::string designed = element.kind == ElementKind::db_field ? doc_designed_name(element)
                                                                               : element.column_name(),
                              name = designed.empty() ? document.database.field_name(element.db_table)
                                                      : column_on_one_line(designed);
            const bool is_there = element.db_table >= 0 && element.db_table < static_cast<int>(names.size()) &&
                                  is_same_column(names[element.db_table], name);
            if (name.empty() || is_there)
                continue;
            element.db_table = place_of(names, name);
            if (element.db_table < 0 && !std::ranges::count(missing, name))
                missing.push_back(name);
        }
    return missing;
}

// Lines may have come or gone above the row with the names. It is the one that has more of those of the label.
static bool find_heading_again(Document& document, size_t missing)
{
    DatabaseLink& link = document.database;
    if (dbs_is_dbase(link) || dbs_heading_row(link) == 0)
        return false;
    int heading = 0;
    auto rows = Tablora_first_rows(link.path, dbs_present_table(link));
    for (int row = 0; row < std::min<int>(static_cast<int>(rows.size()), last_heading_row); ++row) {
        tidy_column_names(rows[row]);
        Document there = document;
        if (const size_t lacks = dbs_find_fields(there, rows[row]).size(); lacks < missing)
            missing = lacks, heading = row + 1;
    }
    if (heading > 0)
        link.table_pick = dbs_pick_table(link.table_pick, heading);
    return heading > 0;
}

// Once only dBase tables gave pictures and barcodes. What was designed as text then has no box and stays text.
static void read_fields(Document& document)
{
    DatabaseLink& link = document.database;
    dbs_read_fields(link);
    for_each_field(document, [&](ElementRecord& field) {
        const std::string name = link.field_name(field.db_table);
        const bool is_barcode = dbs_barcode_of_field(name).has_value();
        if (is_barcode && field.usual_width() == 0)
            field.set_usual_width(field.box_width);
        if (!dbs_is_dbase(link) && field.box_height == 0 && (dbs_is_picture_field(name) || is_barcode))
            link.fields[field.db_table].name.clear();
    });
}

std::vector<std::string> dbs_find_fields(Document& document)
{
    const std::vector<std::string> names = dbs_field_names(document.database);
    if (names.empty())
        return {};  // the table is away
    auto missing = dbs_find_fields(document, names);
    if (!missing.empty() && find_heading_again(document, missing.size()))
        missing = dbs_find_fields(document, dbs_field_names(document.database));
    read_fields(document);
    return missing;
}

void dbs_tell_missing_fields(HWND owner, const std::vector<std::string>& names)
{
    if (!names.empty())
        ui_error(owner, ui_string(txt::diese_felder_gibt_es_in) + ui_list_names(names));
}

std::vector<std::string> dbs_move_fields(Document& document, const std::vector<std::string>& names)
{
    Document converted = document;
    std::vector<std::string> missing = dbs_find_fields(document, names);
    if (!missing.empty()) {
        const std::vector<std::string> names_before = dbs_field_names(converted.database);
        dbs_find_fields(converted);
        dbs_rename_fields(converted, dbs_dbase_names(names_before));
        if (dbs_find_fields(converted, dbs_dbase_names(names)).empty()) {
            document = std::move(converted);
            missing.clear();
        }
    }
    dbs_rename_fields(document, names);
    return missing;
}

void dbs_rename_fields(Document& document, const std::vector<std::string>& names)
{
    for (Elements* elements : doc_element_lists(document)) {
        Elements renamed = *elements;  // each field with its new name in place of a value, which keeps its alignment
        std::vector<int> changed;
        for (int i = 0; i < static_cast<int>(elements->size()); ++i) {
            ElementRecord& element = renamed[i];
            if (!element.is_table_value() || element.db_table < 0 || element.db_table >= static_cast<int>(names.size()))
                continue;
            const std::string& name = names[element.db_table];
            if (element.kind == ElementKind::db_edit_box) {
                (*elements)[i].set_column_name(name);
            } else if (const std::string before = doc_designed_name(element); !before.empty() && before != name) {
                std::string design = element.designed_text();
                element.show_value(design.replace(design.find(before), before.size(), name));
                changed.push_back(i);
            }
        }
        for (const int i : changed) {
            (*elements)[i].move_to(geo_get_field_place(document, renamed, renamed[i]));
            (*elements)[i].set_designed_text(renamed[i].text);
        }
    }
}

void dbs_reattach_database()
{
    DatabaseLink& link = g_open.document.database;
    if (link.path.empty())
        return;
    if (!link_is_used()) {
        ui_message(GetFocus(), txt::in_dieser_datei_ist_kein);
        for_each_field(g_open.document, [](ElementRecord& element) { element.kind = ElementKind::text; });
        link = {};
        doc_set_modified(true);  // once it is saved so, nobody has to read this again
        return;
    }
    FileFinder search;
    search.find_table(g_open.document, g_open.path);
    search.tell_missing(GetFocus(), ui_string(txt::eine_andere_tabelle_waehlen));
    dbs_choose_other_table(GetFocus(), link);
    dbs_tell_missing_fields(GetFocus(), dbs_find_fields(g_open.document));
    dbs_rename_fields(g_open.document, dbs_field_names(link));
    dbs_tell_shortcomings(GetFocus(), link);
    dbs_show_record_again();
}

void dbs_follow_changed_fields(const std::vector<std::string>& names_before)
{
    dbs_find_fields(g_open.document, names_before);  // another program may have changed the table before
    DatabaseLink& link = g_open.document.database;
    dbs_read_fields(link);
    const std::vector<std::string> names = dbs_field_names(link);
    const bool all_stay = std::ranges::equal(names_before, names | std::views::take(names_before.size()));
    if (names.empty() || all_stay)
        return;
    undo_clear_all();  // what was there before no longer fits the table
    for (Elements* elements : doc_element_lists(g_open.document))
        for (int i = static_cast<int>(elements->size()) - 1; i >= 0; --i) {
            ElementRecord& element = (*elements)[i];
            const bool is_known = element.is_table_value() && element.db_table >= 0 &&
                                  element.db_table < static_cast<int>(names_before.size());
            const int place = is_known ? place_of(names, names_before[element.db_table]) : 0;
            if (place < 0)
                doc_remove_element(*elements, i);
            else if (is_known)
                element.db_table = place;
        }
    doc_set_modified(true);
    g_open.selection.clear();
    g_open.current_element = 0;
}

std::shared_ptr<const TableRows> dbs_read_present_table(HWND owner, Document& label)
{
    DatabaseLink& link = label.database;
    if (!dbs_choose_other_table(owner, link))
        return nullptr;
    dbs_find_fields(label);  // also the row with their names
    auto table = dbs_read_table(link);
    if (!table) {
        dbs_tell_unreadable(owner, link.path);
        return nullptr;
    }
    dbs_tell_shortcomings(owner, link);
    if (table->lost > 0) {
        const std::string lost = table->lost == 1 ? ui_string(txt::ein_datensatz_fehlt)
                                                  : fill_in(txt::datensaetze_fehlen, {std::to_string(table->lost)});
        ui_error(owner, fill_in(txt::die_datenbank_ist_beschaedigt, {lost, link.path}));
    }
    return table;
}

std::shared_ptr<const TableRows> dbs_read_records(HWND owner, Document& label)
{
    auto table = dbs_read_present_table(owner, label);
    if (!table || !table->records.empty())
        return table;
    dbs_tell_empty(owner, label.database.path);
    return nullptr;
}

bool dbs_has_table()
{
    const std::string& path = g_open.document.database.path;
    return !path.empty() && file_exists(path);
}
