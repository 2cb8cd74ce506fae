#include "kits/tables/tables.h"
#include "support/file_stamp.h"
#include "support/shared_file.h"
#include "support/text.h"

struct KeptTable {
    std::string path;
    FileStamp stamp;
    std::optional<DbaseTable> table;
    std::shared_ptr<const TableRows> rows = {};  // once they were asked for
};
static KeptTable kept;

// nullptr when there is no usable table. Valid until the next call.
static const DbaseTable* table_at(const std::string& path)
{
    const auto stamp = read_file_stamp(path);
    if (!stamp)
        return nullptr;
    if (!kept.table || path != kept.path || *stamp != kept.stamp)
        kept = {path, *stamp, read_dbase_table(path)};
    return kept.table ? &*kept.table : nullptr;
}

// Some drives tell times in steps of two seconds: what is written is kept as well, or a second change in that time
// would start from the table before the first.
static bool write_table(const std::string& path, DbaseTable table)
{
    if (!write_dbase_table(path, table))
        return false;
    kept = {path, read_file_stamp(path).value_or(FileStamp()), std::move(table)};
    return true;
}

int dbf_test_auf_dbf(const std::string& path)
{
    const DbaseTable* table = table_at(path);
    return table ? static_cast<int>(table->fields.size()) : 0;
}

std::vector<DbFieldEntry> dbf_get_fields(const std::string& path)
{
    const DbaseTable* table = table_at(path);
    return table ? std::vector<DbFieldEntry>(table->fields.begin(), table->fields.end()) : std::vector<DbFieldEntry>();
}

int dbf_get_anz_records(const std::string& path)
{
    const DbaseTable* table = table_at(path);
    return table ? table->record_count() : 0;
}

std::string dbf_get_field(const std::string& path, int record, int field)
{
    const DbaseTable* table = table_at(path);
    return table ? dbase_text(*table, record, field) : std::string();
}

std::shared_ptr<const TableRows> dbf_get_rows(const std::string& path)
{
    const DbaseTable* table = table_at(path);
    if (!table || kept.rows)
        return table ? kept.rows : nullptr;
    TableRows rows;
    rows.lost = table->lost_records;
    for (const DbaseField& field : table->fields)
        rows.fields.push_back(field.name);
    for (int record = 1; record <= table->record_count(); record++) {
        auto& texts = rows.records.emplace_back();
        for (size_t field = 0; field < table->fields.size(); field++)
            texts.push_back(dbase_text(*table, record, static_cast<int>(field)));
    }
    kept.rows = std::make_shared<const TableRows>(std::move(rows));
    return kept.rows;
}

int dbf_get_field_filter(const std::string& path, const std::string& field_name, const std::string& text, int n)
{
    const DbaseTable* table = table_at(path);
    const int field = table ? find_dbase_field(*table, field_name) : -1;
    if (field >= 0)
        for (int record = 1; record <= table->record_count(); record++)
            if (contains_ignoring_case(dbase_text(*table, record, field), text) && n-- == 0)
                return record;
    return -1;
}

bool dbf_takes_text(const std::string& path, int field, const std::string& text)
{
    const DbaseTable* table = table_at(path);
    return table && dbase_field_takes(*table, field, text);
}

// Changes a copy of the table and writes it when the change succeeded. Colleagues may change the same table.
template <class Change>
static bool change_table(const std::string& path, Change change)
{
    const FileTurn turn(path);
    const DbaseTable* table = table_at(path);
    if (!table)
        return false;
    DbaseTable changed = *table;
    return change(changed) && write_table(path, std::move(changed));
}

bool dbf_put_field(const std::string& path, int record, int field, const std::string& text)
{
    return change_table(path, [&](DbaseTable& table) { return put_dbase_text(table, record, field, text); });
}

bool dbf_put_record(const std::string& path, int record, std::span<const std::string> texts)
{
    return change_table(path, [&](DbaseTable& table) {
        if (record == table.record_count() + 1)
            append_dbase_record(table);
        for (size_t field = 0; field < texts.size(); field++)
            if (!put_dbase_text(table, record, static_cast<int>(field), texts[field]))
                return false;
        return record >= 1 && record <= table.record_count();
    });
}

bool dbf_delete_record(const std::string& path, int record)
{
    return change_table(path, [&](DbaseTable& table) { return delete_dbase_record(table, record); });
}

bool dbf_add_field(const std::string& path, const std::string& name, int length)
{
    return change_table(path, [&](DbaseTable& table) { return add_dbase_field(table, name, length); });
}

bool dbf_delete_field(const std::string& path, int field)
{
    return change_table(path, [&](DbaseTable& table) { return delete_dbase_field(table, field); });
}

bool dbf_createDB(const std::string& path, std::span<const DbFieldEntry> fields)
{
    auto table = new_dbase_table(fields);
    return table && write_table(path, std::move(*table));
}
