#include "print_jobs/job_files.h"

#include <algorithm>
#include <set>

#include "database/broken_text.h"
#include "doc/label_file.h"
#include "formats/own_formats.h"
#include "strings_main.h"
#include "support/file_stamp.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/file_errors.h"
#include "ui/wait_cursor.h"

constexpr size_t path_size = 512, date_size = 10;
constexpr size_t label_row_size = 2 + 2 * path_size + 2, record_size = 6, back_side_size = 4;  // without its texts

// ---- Files and folders

static std::string folder_of(JobKind kind)
{
    return join_path(folders.user_files, kind == JobKind::labels ? ui_string(txt::druckauftrag) : "DB_Druckauftrag");
}

static const char* extension_of(JobKind kind) { return kind == JobKind::labels ? ".drk" : ".dba"; }

std::string prt_job_file(JobKind kind, const std::string& name)
{
    return join_path(folder_of(kind), with_extension(name, extension_of(kind)));
}

std::vector<std::string> prt_list_job_files(JobKind kind)
{
    std::vector<std::string> names;
    for (const FolderEntry& entry : list_folder(folder_of(kind)))
        if (!entry.is_folder && has_extension(entry.name, extension_of(kind)))
            names.push_back(file_stem(entry.name));
    return names;
}

void prt_find_job_label(FileFinder& search, const std::string& job_file, std::string& path)
{
    if (!path.empty())
        path = search.find(path, job_file, "Etikett");
}

std::string prt_what_has_changed(JobKind kind, const std::string& name, std::span<const std::string> paths,
                                 const std::vector<std::string>& records)
{
    const auto saved = read_file_stamp(prt_job_file(kind, name));
    std::string list;
    for (const std::string& path : std::set(paths.begin(), paths.end()))
        if (const auto changed = read_file_stamp(path); changed && saved && changed->written > saved->written)
            list += "\n" + path;
    list += ui_list_names(records);
    return list.empty() ? "" : fill_in(txt::seit_der_druckauftrag_gespeichert_wurde, {list});
}

std::string prt_old_measures(const FormatCode& format, std::span<const std::string> paths)
{
    std::vector<std::string> names;
    if (format == own_format_code) {
        const WaitCursor wait;
        for (const std::string& path : std::set(paths.begin(), paths.end()))
            if (const LabelFile label = doc_read_label_file(path); label && fmt_has_old_measures(label.document.format))
                names.push_back(app_get_file_name(path));
    }
    return names.empty() ? "" : fill_in(txt::diese_aufkleber_haben_noch_die, {"\n" + ui_list_names(names)});
}

void prt_tell_together(HWND owner, std::initializer_list<std::string> texts)
{
    std::string all;
    for (const std::string& text : texts)
        all += (all.empty() || text.empty() ? "" : "\n\n") + text;
    if (!all.empty())
        ui_message(owner, all);
}

std::string prt_record_name(const Document& label, const TableRows& table, int record)
{
    std::set<int> shown;  // in the order of the table
    const auto add_fields = [&](const Elements& elements) {
        for (const ElementRecord& element : elements)
            if (element.kind == ElementKind::db_field)
                shown.insert(element.db_table);
    };
    add_fields(label.labels[label.current_label].elements);
    std::ranges::for_each(label.parts, add_fields);
    std::string name = std::to_string(record);
    for (const int column : shown)
        if (column >= 0 && column < std::ssize(table.fields) && !table.records[record - 1][column].empty())
            name += " " + dbs_on_one_line(table.records[record - 1][column]);
    return name;
}

// ---- Writing

static uint16_t as_count(int value) { return static_cast<uint16_t>(std::clamp(value, 0, 0x7FFF)); }

static void write_head(ByteWriter& file, JobKind kind, const FormatCode& format, const JobNote& note, int label = -1,
                       bool knows_table = false)
{
    const std::string code = format.substr(0, 2), date = note.date.substr(0, date_size);
    file.text(code);
    file.zeros(2 - code.size());
    file.i16(kind == JobKind::labels ? 1 : 2);
    file.text(date);  // fills its field without a zero at the end
    file.zeros(date_size - date.size());
    file.fixed_text(note.user, path_size);
    file.fixed_text(note.remark, path_size);
    file.i16(1);                                // back sides follow
    file.i16(static_cast<int16_t>(label + 1));  // 0 = not told
    file.i32(knows_table ? -1 : 0);             // other numbers: by programs that told it in other ways
}

static void write_counted(ByteWriter& file, const std::string& text)
{
    file.counted_text(std::string_view(text).substr(0, longest_job_text));
}

// As files hold it, with its last backslash
static std::string folder_in(const std::string& path)
{
    return path.substr(0, path.size() - app_get_file_name(path).size());
}

Bytes prt_build_job_file(const LabelJob& job)
{
    ByteWriter file;
    write_head(file, JobKind::labels, job.format, job.note);
    file.i32(static_cast<int32_t>(job.rows.size()));
    for (const LabelJob::Row& row : job.rows) {
        file.u16(as_count(row.design));
        file.fixed_text(folder_in(row.path), path_size);
        file.fixed_text(app_get_file_name(row.path), path_size);
        file.u16(as_count(row.copies));
        write_counted(file, folder_in(row.back));
        write_counted(file, app_get_file_name(row.back));
    }
    for (const LabelJob::Row& row : job.rows)  // behind what older programs read
        write_counted(file, row.label);
    return file.take();
}

static void write_table(ByteWriter& file, const TableFingerprint& table)
{
    file.i32(static_cast<int32_t>(table.fields.size()));
    file.i32(static_cast<int32_t>(table.records.size()));
    for (const std::string& name : table.fields)
        file.counted_text(name);
    for (const std::vector<uint32_t>& record : table.records)
        for (const uint32_t text : record)
            file.u32(text);
}

Bytes prt_build_job_file(const RecordJob& job)
{
    ByteWriter file;
    const bool knows_table = !job.table.fields.empty();
    write_head(file, JobKind::records, job.format, job.note, job.label, knows_table);
    file.fixed_text(job.label_file, path_size);
    file.fixed_text(job.table_file, path_size);
    file.i32(static_cast<int32_t>(job.records.size()));
    for (const ChosenRecord& record : job.records) {
        file.u16(as_count(record.copies));
        file.i32(record.record);
        write_counted(file, app_get_file_name(record.back));
        write_counted(file, folder_in(record.back));
    }
    if (knows_table) {  // behind what older programs read
        for (const std::string& name : job.names)
            write_counted(file, name);
        write_table(file, job.table);
    }
    return file.take();
}

// ---- Reading

static std::string read_counted(ByteReader& file)
{
    std::string text = file.counted_text();
    if (text.size() > longest_job_text)
        file.fail();
    return text;
}

static std::string path_of(const std::string& folder, const std::string& name)
{
    return name.empty() ? "" : join_path(folder, name);
}

struct JobHead {
    bool with_back_sides;
    int label;
    bool knows_table;
};

static JobHead read_head(ByteReader& file, FormatCode& format, JobNote& note)
{
    format = file.text(2);
    file.skip(2);
    note.date = file.fixed_text(date_size);
    note.user = file.fixed_text(path_size);
    note.remark = file.fixed_text(path_size);
    const bool with_back_sides = file.i16() != 0;
    const int label = file.i16() - 1;
    return {with_back_sides, label, file.i32() == -1};
}

std::optional<LabelJob> prt_read_job_file(const std::string& name)
{
    const auto bytes = read_file(prt_job_file(JobKind::labels, name));
    if (!bytes)
        return std::nullopt;
    ByteReader file(*bytes);
    LabelJob job;
    const bool with_back_sides = read_head(file, job.format, job.note).with_back_sides;
    job.rows.resize(file.checked_count(file.u32(), label_row_size + (with_back_sides ? back_side_size : 0)));
    for (LabelJob::Row& row : job.rows) {
        row.design = file.u16();
        const std::string folder = file.fixed_text(path_size);
        row.path = path_of(folder, file.fixed_text(path_size));
        row.copies = file.u16();
        if (with_back_sides) {
            const std::string back_folder = read_counted(file);
            row.back = path_of(back_folder, read_counted(file));
        }
    }
    if (file.left() > 0)
        for (LabelJob::Row& row : job.rows)
            row.label = read_counted(file);
    if (file.failed())
        return std::nullopt;
    return job;
}

static void read_table(ByteReader& file, TableFingerprint& table)
{
    const uint32_t fields = file.u32(), records = file.u32();
    table.fields.resize(file.checked_count(fields, sizeof(uint16_t)));
    table.records.resize(file.checked_count(records, table.fields.size() * sizeof(uint32_t)));
    for (std::string& name : table.fields)
        name = file.counted_text();
    for (std::vector<uint32_t>& record : table.records)
        for (size_t i = 0; i < table.fields.size(); ++i)
            record.push_back(file.u32());
}

std::optional<RecordJob> prt_read_db_job_file(const std::string& name)
{
    const auto bytes = read_file(prt_job_file(JobKind::records, name));
    if (!bytes)
        return std::nullopt;
    ByteReader file(*bytes);
    RecordJob job;
    const auto [with_back_sides, label, knows_table] = read_head(file, job.format, job.note);
    job.label = label;
    job.label_file = file.fixed_text(path_size);
    job.table_file = file.fixed_text(path_size);
    job.records.resize(file.checked_count(file.u32(), record_size + (with_back_sides ? back_side_size : 0)));
    for (ChosenRecord& record : job.records) {
        record.copies = file.u16();
        record.record = file.i32();
        if (with_back_sides) {
            const std::string name = read_counted(file);
            record.back = path_of(read_counted(file), name);
        }
    }
    for (const ChosenRecord& record : job.records)
        job.names.push_back(knows_table ? read_counted(file) : std::to_string(record.record));
    if (knows_table)
        read_table(file, job.table);
    if (file.failed() || job.label_file.empty())
        return std::nullopt;
    return job;
}
