#include <algorithm>
#include <ranges>

#include "kits/tables/table_memory.h"
#include "kits/tables/tables.h"
#include "support/file_stamp.h"
#include "support/foreign_text.h"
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

// What is written is kept as well: some drives tell times in steps of two seconds, and the file would seem the same.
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

static std::vector<std::string> record_texts(const DbaseTable& table, int record)
{
    std::vector<std::string> texts;
    if (record >= 1 && record <= table.record_count())
        for (size_t field = 0; field < table.fields.size(); field++)
            texts.push_back(dbase_text(table, record, static_cast<int>(field)));
    return texts;
}

std::vector<std::string> dbf_get_record(const std::string& path, int record)
{
    const DbaseTable* table = table_at(path);
    return table ? record_texts(*table, record) : std::vector<std::string>();
}

static std::shared_ptr<const TableRows> rows_of(const DbaseTable& table)
{
    TableRows rows;
    TableMemory memory;
    TextIntake intake(nullptr);
    rows.lost = table.lost_records;
    for (const DbaseField& field : table.fields)
        rows.fields.push_back(field.name);
    for (int record = 1; record <= table.record_count(); record++) {
        rows.records.push_back(record_texts(table, record));
        for (const std::string& text : rows.records.back())
            memory.take(text);
    }
    rows.missing_characters = intake.take_missing();
    return std::make_shared<const TableRows>(std::move(rows));
}

std::shared_ptr<const TableRows> dbf_get_rows(const std::string& path)
{
    const DbaseTable* table = table_at(path);
    if (table && !kept.rows)
        kept.rows = within_memory([&] { return rows_of(*table); });
    return table ? kept.rows : nullptr;
}

int dbf_get_field_filter(const TableRows& table, int field, const std::string& text, int n)
{
    for (size_t i = 0; i < table.records.size(); ++i)
        if (contains_ignoring_case(table.records[i].at(field), text) && n-- == 0)
            return static_cast<int>(i) + 1;
    return -1;
}

bool dbf_takes_text(const std::string& path, int field, const std::string& text)
{
    const DbaseTable* table = table_at(path);
    return table && dbase_field_takes(*table, field, text);
}

// Colleagues may change the same table: it is read, changed and written in one turn. Where it is refused, they may have
// changed it within the same moment as this program, and it is read anew for the next question as well.
template <class Change>
static bool change_table(const std::string& path, Change change)
{
    const FileTurn turn(path);
    kept = {};
    return within_memory([&] {
        auto table = turn ? read_dbase_table(path) : std::nullopt;
        return table && change(*table) && write_table(path, *std::move(table));
    });
}

static bool is_as_seen(const DbaseTable& table, int record, std::span<const std::string> seen)
{
    return seen.empty() || std::ranges::equal(record_texts(table, record), seen);
}

// Fields that are only read, such as memos, stay empty: the texts may be those of a record that was seen.
static bool append_record(DbaseTable& table, std::span<const std::string> texts)
{
    if (texts.size() > table.fields.size())
        return false;
    append_dbase_record(table);
    for (int field = 0; field < static_cast<int>(texts.size()); field++)
        if (dbase_field_takes(table, field, "") && !put_dbase_text(table, table.record_count(), field, texts[field]))
            return false;
    return true;
}

bool dbf_put_field(const std::string& path, int record, int field, const std::string& text)
{
    return change_table(path, [&](DbaseTable& table) { return put_dbase_text(table, record, field, text); });
}

bool dbf_put_record(const std::string& path, int record, std::span<const std::string> texts,
                    std::span<const std::string> seen)
{
    return change_table(path, [&](DbaseTable& table) {
        if (!is_as_seen(table, record, seen))
            return false;
        if (record == table.record_count() + 1)
            return append_record(table, texts);
        for (size_t field = 0; field < texts.size(); field++)
            if (!put_dbase_text(table, record, static_cast<int>(field), texts[field]))
                return false;
        return record >= 1 && record <= table.record_count();
    });
}

bool dbf_replace_texts(const std::string& path, int field,
                       const std::function<std::string(const std::string&)>& new_text)
{
    const DbaseTable* present = table_at(path);
    const auto is_changed = [&](int record) {
        const std::string old = dbase_text(*present, record, field);
        return new_text(old) != old;
    };
    if (present && std::ranges::none_of(std::views::iota(1, present->record_count() + 1), is_changed))
        return true;  // other programs' tables stay as they are, also damaged ones
    return change_table(path, [&](DbaseTable& table) {
        for (int record = 1; record <= table.record_count(); record++) {
            const std::string old = dbase_text(table, record, field), text = new_text(old);
            if (text != old && !(widen_dbase_field(table, field, text) && put_dbase_text(table, record, field, text)))
                return false;
        }
        return true;
    });
}

int dbf_append_record(const std::string& path, std::span<const std::string> texts)
{
    int record = 0;
    const bool written = change_table(path, [&](DbaseTable& table) {
        record = table.record_count() + 1;
        return append_record(table, texts);
    });
    return written ? record : 0;
}

bool dbf_delete_record(const std::string& path, int record, std::span<const std::string> seen)
{
    return change_table(
        path, [&](DbaseTable& table) { return is_as_seen(table, record, seen) && delete_dbase_record(table, record); });
}

bool dbf_add_field(const std::string& path, const std::string& name, int length)
{
    return change_table(path, [&](DbaseTable& table) { return add_dbase_field(table, name, length); });
}

bool dbf_widen_field(const std::string& path, const std::string& name, const std::string& text)
{
    return change_table(path, [&](DbaseTable& table) {
        const int field = find_dbase_field(table, name);
        return field >= 0 && widen_dbase_field(table, field, text);
    });
}

bool dbf_delete_field(const std::string& path, const std::string& name)
{
    return change_table(path, [&](DbaseTable& table) {
        const int field = find_dbase_field(table, name);
        return field < 0 || delete_dbase_field(table, field);  // a colleague may have been quicker
    });
}

bool dbf_createDB(const std::string& path, std::span<const DbFieldEntry> fields)
{
    auto table = new_dbase_table(fields);
    return table && write_table(path, std::move(*table));
}
