#include "kits/tables/odbc_tables.h"

#include <windows.h>

#include <sql.h>
#include <sqlext.h>
#include <sqlucode.h>

#include <algorithm>

#include "kits/tables/table_memory.h"
#include "support/folders.h"
#include "support/foreign_text.h"
#include "support/paths.h"
#include "support/text.h"

// ---- Which driver reads which files

struct DriverKind {
    const char* extension;
    const char* driver;  // how its name begins, as it is told to users who lack it
    const char* other = nullptr;
    bool has_a_file_for_each_table = false;  // then a folder is opened, not a file
};
static constexpr DriverKind kinds[] = {
    {".mdb", "Microsoft Access Driver", "MDBTools"},
    {".accdb", "Microsoft Access Driver (*.mdb, *.accdb)", "MDBTools"},
    {".xls", "Microsoft Excel Driver"},
    {".xlsx", "Microsoft Excel Driver (*.xls, *.xlsx"},
    {".db", "Microsoft Paradox Driver", nullptr, true},
    {".ddf", "Btrieve", "Pervasive", true},
    {".wk1", "Lotus"},
    {".wk3", "Lotus"},
    {".wk4", "Lotus"},
    {".sqlite", "SQLite3"},
};

static const DriverKind* kind_of(const std::string& path)
{
    const auto kind =
        std::ranges::find_if(kinds, [&](const DriverKind& k) { return has_extension(path, k.extension); });
    return kind == std::end(kinds) ? nullptr : kind;
}

// ---- The connection

static SQLWCHAR* sql_text(const std::wstring& text)
{
    return reinterpret_cast<SQLWCHAR*>(const_cast<wchar_t*>(text.c_str()));
}

struct Connection {
    Connection()
    {
        SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &environment);
        SQLSetEnvAttr(environment, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
        SQLAllocHandle(SQL_HANDLE_DBC, environment, &connection);
    }
    ~Connection()
    {
        if (is_open)
            SQLDisconnect(connection);
        SQLFreeHandle(SQL_HANDLE_DBC, connection);
        SQLFreeHandle(SQL_HANDLE_ENV, environment);
    }
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;

    SQLHANDLE environment = nullptr, connection = nullptr;
    bool is_open = false;
};

static std::string find_driver(const Connection& connection, const DriverKind& kind)
{
    wchar_t name[256], about[2048];
    SQLSMALLINT length = 0;
    for (SQLUSMALLINT way = SQL_FETCH_FIRST;; way = SQL_FETCH_NEXT) {
        if (!SQL_SUCCEEDED(SQLDriversW(connection.environment, way, reinterpret_cast<SQLWCHAR*>(name), std::size(name),
                                       &length, reinterpret_cast<SQLWCHAR*>(about), std::size(about), &length)))
            return {};
        const std::string driver = from_wide(name);
        if (driver.starts_with(kind.driver) || (kind.other && driver.starts_with(kind.other)))
            return driver;
    }
}

// Under Wine the drivers belong to the system below and know its paths alone, which are in UTF-8. Empty on Windows
static std::string path_below_wine(const std::string& path)
{
    using UnixName = char*(CDECL*)(const WCHAR*);
    const auto unix_name = reinterpret_cast<UnixName>(
        reinterpret_cast<void*>(GetProcAddress(GetModuleHandleA("kernel32.dll"), "wine_get_unix_file_name")));
    char* name = unix_name ? unix_name(to_wide(path).c_str()) : nullptr;
    const std::string result = name ? name : "";
    HeapFree(GetProcessHeap(), 0, name);
    return result;
}

// What stands behind a ";" is a setting of the driver, which may load a program, and drivers differ in what they take
// for quotes. So tables with that sign in their path are read from a copy, with all that belongs to them.
class PlainPath {
public:
    explicit PlainPath(const std::string& path) : path_(path)
    {
        if (path.find(';') == std::string::npos)
            return;
        copies_ = folders.temp + "0#table";
        path_ = plain_copy(app_get_file_name(path));
        delete_folder(copies_);
        create_folders(copies_);
        for (const FolderEntry& entry : list_folder(app_get_folder(path), file_stem(path) + ".*"))
            if (!entry.is_folder)
                CopyFileA(join_path(app_get_folder(path), entry.name).c_str(), plain_copy(entry.name).c_str(), FALSE);
    }
    ~PlainPath()
    {
        if (!copies_.empty())
            delete_folder(copies_);
    }
    PlainPath(const PlainPath&) = delete;
    PlainPath& operator=(const PlainPath&) = delete;

    const std::string& get() const { return path_; }

private:
    std::string plain_copy(std::string name) const
    {
        std::ranges::replace(name, ';', '_');
        return join_path(copies_, name);
    }
    std::string path_, copies_;
};

static bool open(Connection& connection, const std::string& path)
{
    const DriverKind* kind = NoDrivers::any() ? nullptr : kind_of(path);
    const std::string driver = kind && file_exists(path) ? find_driver(connection, *kind) : "";
    if (driver.empty())
        return false;
    const std::string named = kind->has_a_file_for_each_table ? app_get_folder(path) : path,
                      below = path_below_wine(named), place = below.empty() ? named : below;
    if (place.find(';') != std::string::npos)  // then that of the copies has one, too
        return false;
    std::string words = "DRIVER={" + driver + "};DBQ=" + place + ";Database=" + place + ";ReadOnly=1;";
    SQLHANDLE handle = connection.connection;
    SQLSetConnectAttr(handle, SQL_ATTR_ACCESS_MODE, reinterpret_cast<SQLPOINTER>(SQL_MODE_READ_ONLY), 0);
    const SQLRETURN result =
        below.empty() ? SQLDriverConnectW(handle, nullptr, sql_text(to_wide(words)), SQL_NTS, nullptr, 0, nullptr, 0)
                      : SQLDriverConnect(handle, nullptr, reinterpret_cast<SQLCHAR*>(words.data()), SQL_NTS, nullptr, 0,
                                         nullptr, 0);
    connection.is_open = SQL_SUCCEEDED(result);
    return connection.is_open;
}

// ---- What a question gives

struct Statement {
    explicit Statement(const Connection& connection)
    {
        SQLAllocHandle(SQL_HANDLE_STMT, connection.connection, &handle);
    }
    ~Statement() { SQLFreeHandle(SQL_HANDLE_STMT, handle); }
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    SQLHANDLE handle = nullptr;
};

namespace {
struct Column {
    std::string (*shown)(const std::string& value) = nullptr;  // for those that drivers write in their own way
    std::vector<wchar_t> texts;                                // of a block of records
    std::vector<SQLLEN> sizes;
};
}  // namespace

// "2025-12-24 14:30:00" as Germans write it; at midnight the day alone is meant.
static std::string german_time(const std::string& text)
{
    if (text.size() < 10 || text[4] != '-' || text[7] != '-')
        return text;
    std::string time = text.substr(10, 9);
    if (time == " 00:00:00")
        time.clear();
    return text.substr(8, 2) + "." + text.substr(5, 2) + "." + text.substr(0, 4) + time;
}

// "1234.5" as the cells of dBase and Excel show it. Sums of money come with four places.
static std::string german_number(const std::string& text)
{
    const size_t point = text.find('.');
    if (point == std::string::npos || text.find_first_not_of("-0123456789.") != std::string::npos)
        return text;
    std::string number = text;
    number[point] = ',';
    constexpr size_t cents = 2, places_of_money = 4;
    if (number.size() == point + 1 + places_of_money)
        while (number.back() == '0' && number.size() > point + 1 + cents)
            number.pop_back();
    return number.ends_with(",0") ? number.substr(0, point) : number;
}

static std::string german_truth(const std::string& text)
{
    if (text.empty())
        return "";
    return text == "0" ? "Nein" : "Ja";
}

// That of SQLite takes some numbers for texts, and only the name of their type tells them apart.
static std::string (*shown_as(SQLSMALLINT type, const std::string& name))(const std::string&)
{
    for (const char* number : {"decimal", "number", "money", "currency"})
        if (equal_ignoring_case(name, number))
            return german_number;
    switch (type) {
    case SQL_TYPE_DATE:
    case SQL_TYPE_TIMESTAMP:
    case SQL_DATETIME:
    case SQL_TIMESTAMP:
        return german_time;
    case SQL_NUMERIC:
    case SQL_DECIMAL:
    case SQL_FLOAT:
    case SQL_REAL:
    case SQL_DOUBLE:
        return german_number;
    case SQL_BIT:
        return german_truth;
    }
    return nullptr;
}

// Each text gets the same room. `is_cut`: one of them is longer.
struct ReadRows : TableRows {
    bool is_cut = false;
};
constexpr size_t usual_text = 2048, longest_text = 1u << 16;

static ReadRows read_all(SQLHANDLE statement, size_t text_room = usual_text)
{
    constexpr size_t block_bytes = 4u << 20;
    SQLSMALLINT count = 0;
    SQLNumResultCols(statement, &count);
    const size_t rows = std::clamp<size_t>(block_bytes / (std::max<size_t>(count, 1) * text_room * 2), 1, 500);
    SQLULEN fetched = 0;
    SQLSetStmtAttr(statement, SQL_ATTR_ROW_ARRAY_SIZE, reinterpret_cast<SQLPOINTER>(rows), 0);
    SQLSetStmtAttr(statement, SQL_ATTR_ROWS_FETCHED_PTR, &fetched, 0);

    ReadRows table;
    TableMemory memory;
    std::vector<Column> columns(count);
    for (SQLSMALLINT i = 0; i < count; ++i) {
        Column& column = columns[i];
        wchar_t name[256] = L"";
        SQLSMALLINT length = 0, type = 0, decimals = 0, nullable = 0;
        SQLULEN size = 0;
        SQLDescribeColW(statement, i + 1, reinterpret_cast<SQLWCHAR*>(name), std::size(name), &length, &type, &size,
                        &decimals, &nullable);
        wchar_t type_name[64] = L"";
        SQLColAttributeW(statement, i + 1, SQL_DESC_TYPE_NAME, type_name, sizeof type_name, nullptr, nullptr);
        column.shown = shown_as(type, from_wide(type_name));
        column.texts.resize(rows * text_room);
        column.sizes.assign(rows, SQL_NULL_DATA);
        SQLBindCol(statement, i + 1, SQL_C_WCHAR, column.texts.data(), text_room * sizeof(wchar_t),
                   column.sizes.data());
        table.fields.push_back(from_wide(name));
    }
    while (SQL_SUCCEEDED(SQLFetch(statement))) {
        for (size_t row = 0; row < std::max<size_t>(fetched, 1); ++row) {
            auto& texts = table.records.emplace_back();
            for (const Column& column : columns) {
                const wchar_t* text = column.texts.data() + row * text_room;
                table.is_cut |= column.sizes[row] == SQL_NO_TOTAL ||
                                column.sizes[row] >= static_cast<SQLLEN>(text_room * sizeof(wchar_t));
                const std::string value = column.sizes[row] == SQL_NULL_DATA ? "" : take_text(text);
                texts.push_back(column.shown ? column.shown(value) : value);
                memory.take(texts.back());
            }
        }
    }
    return table;
}

// ---- For the loader

std::string odbc_missing_driver(const std::string& path)
{
    const DriverKind* kind = kind_of(path);
    return kind && find_driver(Connection(), *kind).empty() ? kind->driver : "";
}

std::vector<std::string> odbc_tables(const std::string& named)
{
    const PlainPath plain(named);
    const std::string& path = plain.get();
    Connection connection;
    std::vector<std::string> names;
    if (!open(connection, path))
        return names;
    const Statement statement(connection);
    if (!SQL_SUCCEEDED(SQLTablesW(statement.handle, nullptr, 0, nullptr, 0, nullptr, 0, nullptr, 0)))
        return names;
    for (const auto& table : read_all(statement.handle).records) {
        constexpr size_t at_name = 2, at_type = 3;
        if (table.size() <= at_type || table[at_name].starts_with('~'))  // Access keeps parts of its forms like that
            continue;
        if (table[at_name].ends_with('$') || !table[at_type].starts_with("SYSTEM"))  // Excel calls its sheets so
            names.push_back(table[at_name]);
    }
    if (kind_of(path)->has_a_file_for_each_table && std::ranges::count(names, file_stem(path)))
        return {file_stem(path)};  // the others lie beside it
    return names;
}

// Names may have blanks and all other signs: they stand between the quotes that the driver wants. Not every driver ends
// what it tells.
static std::wstring quoted(const Connection& connection, const std::string& name)
{
    wchar_t quote[8] = L"";
    SQLSMALLINT size = 0;
    SQLGetInfoW(connection.connection, SQL_IDENTIFIER_QUOTE_CHAR, quote, sizeof quote, &size);
    quote[quote[0] != L' '] = 0;
    std::wstring text = quote;
    for (const wchar_t letter : to_wide(name))
        text += letter == quote[0] ? std::wstring(2, letter) : std::wstring(1, letter);
    return text + quote;
}

std::optional<TableRows> odbc_rows(const std::string& path, const std::string& table)
{
    const PlainPath plain(path);
    Connection connection;
    if (!open(connection, plain.get()))
        return std::nullopt;
    const std::wstring question = L"SELECT * FROM " + quoted(connection, table);
    for (const size_t room : {usual_text, longest_text}) {
        const Statement statement(connection);
        if (!SQL_SUCCEEDED(SQLExecDirectW(statement.handle, sql_text(question), SQL_NTS)))
            return std::nullopt;
        if (auto rows = read_all(statement.handle, room); !rows.is_cut || room == longest_text)
            return rows;
    }
    return std::nullopt;
}
