#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "support/bytes.h"

// dBase tables (.DBF of dBase III, IV and 5, Clipper and FoxPro) as values: read whole, changed in memory, written
// whole. Records count from 1 and fields from 0. Deleted ones are marked and stay in the file, so that the others keep
// their places there, which indexes name, but are not counted. Texts are Windows-1252 and without blanks at the end;
// dates read "24.12.2025", numbers "12,50".
//
// Indexes stay as they are: other programs bring them up to date when they are told to ("REINDEX"), but would not find
// their orders at all if the table no longer named its index.

struct DbFieldEntry {
    std::string name;
    char type = 'C';  // C text, N and F number, D date, L yes or no, M memo ...
    int length = 0, decimals = 0;
};

struct DbaseField : DbFieldEntry {
    size_t offset = 0;                   // in a record
    int null_bit = -1, length_bit = -1;  // of the notes that FoxPro keeps on each record
    std::array<uint8_t, 32> description{};
};

struct DbaseTable {
    std::vector<DbaseField> fields;
    std::vector<uint32_t> records;  // where the counted ones lie among all, from 0
    int lost_records = 0;           // that the file should hold but does not
    size_t record_size = 1;
    Bytes data;  // all records
    Bytes memo;
    std::optional<DbaseField> notes;  // FoxPro's column for them, which users do not see
    bool foxpro_memo = false;
    unsigned code_page = 1252;
    Bytes header, header_end;  // what stands before and after the descriptions of the fields
    Bytes file_end;            // after the records

    int record_count() const { return static_cast<int>(records.size()); }
    bool has_index() const { return header[28] & 1; }  // which other programs open with the table
};

constexpr int longest_dbase_text = 254;
constexpr size_t longest_dbase_name = 10;  // of a field

std::optional<DbaseTable> read_dbase_table(const std::string& path);
bool write_dbase_table(const std::string& path, const DbaseTable& table);  // false: the old file is still there

std::string dbase_text(const DbaseTable& table, int record, int field);
bool dbase_field_takes(const DbaseTable& table, int field, const std::string& text);
int find_dbase_field(const DbaseTable& table, const std::string& name);  // in any case; -1 = none

// All of these refuse what the table cannot hold, such as letters in a field of numbers or a text that is too long.
// Then the table is as it was.
bool put_dbase_text(DbaseTable& table, int record, int field, const std::string& text);
void append_dbase_record(DbaseTable& table);
bool delete_dbase_record(DbaseTable& table, int record);
bool add_dbase_field(DbaseTable& table, const std::string& name, int length);   // or makes that of texts longer
bool widen_dbase_field(DbaseTable& table, int field, const std::string& text);  // so that it has room for the text
bool delete_dbase_field(DbaseTable& table, int field);                          // the last one stays
std::optional<DbaseTable> new_dbase_table(std::span<const DbFieldEntry> text_fields);
