#include "database/convert_table.h"

#include <algorithm>

#include "barcode/special_fields.h"
#include "canvas/drop.h"
#include "canvas/label_change.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "database/fill_label.h"
#include "database/new_field.h"
#include "doc/document_operations.h"
#include "doc/named_files.h"
#include "doc/open_document.h"
#include "kits/dbase/column_names.h"
#include "kits/dbase/dbase_table.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/file_errors.h"
#include "ui/wait_cursor.h"

std::vector<std::string> dbs_dbase_names(const std::vector<std::string>& columns)
{
    std::vector<std::string> names;
    for (const std::string& column : columns) {
        const std::string whole = dbs_capitals(without_column_number(column));
        const std::string plain = whole.empty() ? "FELD" : whole.substr(0, longest_dbase_name);
        std::string unique = plain;
        for (int number = 2; std::ranges::count(names, unique); ++number) {
            const std::string end = std::to_string(number);
            unique = plain.substr(0, longest_dbase_name - end.size()) + end;
        }
        names.push_back(unique);
    }
    return names;
}

static std::vector<DbFieldEntry> fields_for(const TableRows& table)
{
    std::vector<DbFieldEntry> fields;
    const std::vector<std::string> names = dbs_dbase_names(table.fields);
    for (size_t i = 0; i < table.fields.size(); ++i) {
        const SpecialField* special = dbs_special_field(names[i]);
        const size_t room = special ? 0 : 30;              // for longer texts that are entered here later
        size_t length = special ? special->length : room;  // as in a new table: other pictures come with their folder
        for (const auto& record : table.records)
            length = std::max(length, record[i].size() + room);
        const int fitting = static_cast<int>(std::min<size_t>(length, longest_dbase_text));
        fields.push_back({names[i], 'C', fitting, 0});
    }
    return fields;
}

std::optional<std::vector<std::string>> dbs_write_as_dbase(const TableRows& table, const std::string& path)
{
    auto copy = new_dbase_table(fields_for(table));
    if (!copy)
        return {};
    std::vector<std::string> cut;
    for (const auto& record : table.records) {
        append_dbase_record(*copy);
        for (int field = 0; field < static_cast<int>(record.size()); ++field) {
            if (record[field].size() > longest_dbase_text)
                cut.push_back(fill_in(txt::datensatz_prozent_d, {std::to_string(copy->record_count())}) + ": " +
                              table.fields[field]);
            put_dbase_text(*copy, copy->record_count(), field, record[field].substr(0, longest_dbase_text));
        }
    }
    if (!write_dbase_table(path, *copy))
        return {};
    return cut;
}

// The new table has the same fields in the same order.
static void use_table(const std::string& path)
{
    LabelChange change;
    DatabaseLink& link = g_open.document.database;
    link = {};
    link.path = path;
    link.source_kind = dbase3_kind;
    dbs_read_fields(link);
    dbs_rename_fields(g_open.document, dbs_field_names(link));
    for (Elements* elements : doc_element_lists(g_open.document))
        for (ElementRecord& element : *elements)
            if (element.kind == ElementKind::db_field) {  // what was a text may now be none
                canvas_give_picture_box(element);
                dbs_give_barcode_box(g_open.document, element);
            }
    change.keep();
}

// Users give such a column the name that they know.
static void tell_columns_without_barcode(HWND owner, const std::vector<std::string>& columns)
{
    constexpr std::string_view usual_names[] = {"EAN", "GTIN", "UPC", "BARCODE", "STRICHCODE"};
    std::vector<std::string> texts, barcodes;
    for (const std::string& column : columns)
        if (!dbs_special_field(column) &&
            std::ranges::any_of(usual_names, [&](std::string_view name) { return column.starts_with(name); }))
            texts.push_back(column);
    for (const SpecialField& special : dbs_special_fields())
        if (special.barcode)
            barcodes.emplace_back(special.name);
    if (!texts.empty())
        ui_message(owner,
                   fill_in(txt::diese_spalten_werden_kein_barcode, {ui_list_names(texts), ui_list_names(barcodes)}));
}

bool dbs_convert_database(HWND owner)
{
    const DatabaseLink& link = g_open.document.database;
    if (link.path.empty()) {
        ui_message(owner, txt::sie_muessen_erst_eine_datenbank);
        return false;
    }
    const auto table = dbs_read_present_table(owner, g_open.document);
    if (!table)
        return false;
    FileChoice choice;
    choice.title = ui_string(txt::datenbank_konvertieren);
    choice.filter = "dBase (*.dbf)|*.dbf|";
    choice.folder = app_get_folder(link.path);
    choice.name = file_stem(link.path) + ".dbf";
    const auto path = ui_choose_save_file(owner, choice);
    if (!path || equal_ignoring_case(*path, link.path))
        return false;

    const WaitCursor wait;
    const auto cut = dbs_write_as_dbase(*table, *path);
    if (!cut) {
        ui_tell_save_error(owner, *path);
        return false;
    }
    use_table(*path);
    if (!cut->empty())
        ui_message(owner, fill_in(txt::diese_texte_waren_zu_lang, {ui_list_names(*cut)}));
    tell_columns_without_barcode(owner, dbs_field_names(g_open.document.database));
    return true;
}
