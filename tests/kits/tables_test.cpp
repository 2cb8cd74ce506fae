#include "kits/tables/tables.h"

#include <gtest/gtest.h>

#include <thread>

#include "kits/tables/cell_format.h"
#include "kits/tables/excel_workbook.h"
#include "kits/tables/odbc_tables.h"
#include "program.h"
#include "samples.h"
#include "support/files.h"
#include "support/shared_file.h"

using Texts = std::vector<std::string>;

TEST(TableLoader, CreatesFillsSearchesAndShortensATable)
{
    const TestFolder folder;
    const std::string path = folder / "Adressen.DBF";
    EXPECT_EQ(dbf_test_auf_dbf(path), 0);
    const DbFieldEntry fields[] = {{"NAME", 'C', 20}, {"ORT", 'C', 20}};
    ASSERT_TRUE(dbf_createDB(path, fields));
    EXPECT_EQ(dbf_test_auf_dbf(path), 2);
    for (const auto& texts : {Texts{"Bäcker", "Köln"}, Texts{"Metzger", "Ulm"}, Texts{"Zuckerbäcker", "Köln"}})
        ASSERT_TRUE(dbf_put_record(path, dbf_get_anz_records(path) + 1, texts));
    EXPECT_FALSE(dbf_put_record(path, 9, Texts{"fern"}));
    EXPECT_FALSE(dbf_put_record(path, 4, Texts{"ein Name, der länger ist als sein Feld"}));
    EXPECT_EQ(dbf_get_anz_records(path), 3);

    EXPECT_EQ(dbf_get_field_filter(*dbf_get_rows(path), 0, "BÄCK", 0), 1);
    EXPECT_EQ(dbf_get_field_filter(*dbf_get_rows(path), 0, "BÄCK", 1), 3);
    EXPECT_EQ(dbf_get_field_filter(*dbf_get_rows(path), 0, "BÄCK", 2), -1);

    ASSERT_TRUE(dbf_put_field(path, 2, 1, "Neu-Ulm"));
    ASSERT_TRUE(dbf_delete_record(path, 1));
    ASSERT_TRUE(dbf_add_field(path, "LAND", 3));
    EXPECT_EQ(dbf_get_rows(path)->records,
              (std::vector<Texts>{{"Metzger", "Neu-Ulm", ""}, {"Zuckerbäcker", "Köln", ""}}));
}

TEST(TableLoader, SeesWhatOthersWroteAndReportsWhatCannotBeWritten)
{
    const TestFolder folder;
    const std::string path = folder / "Kunden.dbf";
    ASSERT_TRUE(write_file(path, *read_file(sample("kunden.dbf"))));
    {
        const UniqueHandle locked(CreateFileA(path.c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr));
        EXPECT_EQ(dbf_test_auf_dbf(path), 0);
    }
    EXPECT_EQ(dbf_get_field(path, 1, 0), "Müller");
    ASSERT_TRUE(write_file(path, *read_file(sample("fox.dbf"))));
    EXPECT_EQ(dbf_get_field(path, 1, 0), "Größe");

    const auto before = file_write;
    file_write = [](HANDLE, const void*, size_t) { return false; };
    EXPECT_FALSE(dbf_put_field(path, 1, 0, "Name"));
    EXPECT_FALSE(dbf_delete_record(path, 1));
    file_write = before;
    EXPECT_EQ(dbf_get_field(path, 1, 0), "Größe");
}

// Somebody else's programs keep things of their own in the file.
TEST(TableLoader, AChangedRecordLeavesEveryOtherByteAlone)
{
    const TestFolder folder;
    const std::string path = folder / "Kunden.dbf";
    for (const char* name : {"kunden.dbf", "fox.dbf"}) {
        Bytes before = *read_file(sample(name));
        before.insert(before.end(), {0x1A, 'x'});
        before[28] |= 1;  // an index
        ASSERT_TRUE(write_file(path, before));
        const DbaseTable table = *read_dbase_table(path);
        const size_t header = before[8] + before[9] * 256, start = header + table.records[0] * table.record_size;
        ASSERT_TRUE(dbf_put_field(path, 1, 0, "Xaver"));
        Bytes after = *read_file(path);
        ASSERT_EQ(after.size(), before.size());
        std::copy_n(before.begin() + start, table.record_size, after.begin() + start);
        EXPECT_EQ(after, before) << name;
    }
}

TEST(TableLoader, RefusesToChangeARecordThatIsNotAsItWasSeen)
{
    const TestFolder folder;
    const std::string path = folder / "Adressen.dbf";
    const DbFieldEntry fields[] = {{"NAME", 'C', 20}, {"ORT", 'C', 20}};
    ASSERT_TRUE(dbf_createDB(path, fields));
    for (const auto& texts : {Texts{"Anna", "Ulm"}, Texts{"Bert", "Ulm"}})
        ASSERT_TRUE(dbf_append_record(path, texts));
    const Texts seen = dbf_get_record(path, 1);
    {
        DbaseTable table = *read_dbase_table(path);  // a colleague's program
        delete_dbase_record(table, 1);
        ASSERT_TRUE(write_dbase_table(path, table));
    }
    EXPECT_FALSE(dbf_put_record(path, 1, Texts{"Anna", "Bonn"}, seen));
    EXPECT_FALSE(dbf_delete_record(path, 1, seen));
    EXPECT_EQ(dbf_append_record(path, Texts{"Carl", ""}), 2);
    EXPECT_EQ(dbf_get_rows(path)->records, (std::vector<Texts>{{"Bert", "Ulm"}, {"Carl", ""}}));
}

TEST(TableLoader, WaitsForTheChangeOfAColleague)
{
    const TestFolder folder;
    const std::string path = folder / "Adressen.dbf";
    const DbFieldEntry fields[] = {{"ORT", 'C', 20}};
    ASSERT_TRUE(dbf_createDB(path, fields));
    ASSERT_TRUE(dbf_put_record(path, 1, Texts{"Ulm"}));

    std::optional<FileTurn> turn(path);
    DbaseTable table = *read_dbase_table(path);
    std::jthread colleague([&] {
        Sleep(100);
        append_dbase_record(table);
        put_dbase_text(table, 2, 0, "Bonn");
        write_dbase_table(path, table);
        turn.reset();
    });
    EXPECT_TRUE(dbf_put_field(path, 1, 0, "Neu-Ulm"));
    colleague.join();
    EXPECT_EQ(read_dbase_table(path)->record_count(), 2);
    EXPECT_EQ(dbf_get_field(path, 1, 0), "Neu-Ulm");
}

// The sample was written by SQLite, whose driver is asked for it.
TEST(ForeignTables, AreReadByTheDriversOfWindows)
{
    if (sizeof(void*) < 8)
        GTEST_SKIP() << "there is no such driver for 32 bits";
    const std::string path = sample("preise.sqlite");
    const Texts tables = Tablora_gettabelle(path);
    ASSERT_EQ(tables, (Texts{"Preise \"Süd\" 2005", "Nummern"}));
    const auto prices = Tablora_GetDB(path, tables[0], true);
    ASSERT_TRUE(prices);
    EXPECT_EQ(prices->fields, (Texts{"Artikel", "Preis", "Datum", "PLZ"}));
    EXPECT_EQ(prices->records,
              (std::vector<Texts>{{"Käse 10 €", "9,5", "24.12.2025", "01067"}, {"", "", "", std::string(600, 'x')}}));
    const auto numbers = Tablora_GetDB(path, tables[1], true);
    ASSERT_TRUE(numbers);
    ASSERT_EQ(numbers->records.size(), 1201u);
    EXPECT_EQ(numbers->records[1200][0], "1201");
    EXPECT_FALSE(Tablora_GetDB(path, "Namen", true));
    const TestFolder folder;
    create_folders(folder / "Läden");
    ASSERT_TRUE(CopyFileA(path.c_str(), (folder / "Läden\\Nummern.sqlite").c_str(), FALSE));
    EXPECT_EQ(Tablora_gettabelle(folder / "Läden\\Nummern.sqlite"), tables)
        << "all of them, also one with the file's name";
    EXPECT_EQ(odbc_missing_driver("Preise.db"), "Microsoft Paradox Driver");
    const auto articles = Tablora_GetDB(sample("artikel.sqlite"), "Artikel", true);
    ASSERT_TRUE(articles);
    EXPECT_EQ(articles->fields, (Texts{"Name", "Preis", "Menge", "Aktiv", "Neu", "Nr"}));
    EXPECT_EQ(articles->records,
              (std::vector<Texts>{{"Käse", "1234,5", "10", "Ja", "Nein", "7"}, {"leer", "", "", "", "", ""}}));
    const auto notes = Tablora_GetDB(sample("notizen.sqlite"), "Notizen", true);
    ASSERT_TRUE(notes);
    EXPECT_EQ(notes->records, (std::vector<Texts>{{"1", std::string(5000, 'x') + "."}, {"2", "kurz"}}));
}

TEST(ForeignTables, NamesOfColumnsMayStandBelowTitles)
{
    const struct {
        std::vector<Texts> rows;
        int heading;
    } cases[] = {
        {{{"Name", "Ort"}, {"Huber", "Ulm"}}, 1},
        {{{"Preisliste"}, {}, {"Artikel", "Preis"}, {"Tee", "2"}}, 3},
        {{{}, {"", "Preisliste"}, {"Artikel", "Preis", "Menge"}}, 3},
        {{{"Name", "Ort", ""}, {"Huber", "Ulm", "ruft an"}}, 1},  // a column without a name
        {{{"Preisliste", "", "Stand: Mai"}, {}, {"Artikel", "EAN", "Preis"}, {"Tee", "", "2"}}, 3},
        {{{"Name", "Ort"}, {}, {"Huber", "Ulm"}}, 1},
        {{{"", "Name", "Ort"}, {}, {"1", "Huber", "Ulm"}}, 1},
        {{{"Artikel", "2024", "2025"}, {"Tee", "neu", "-"}}, 1},
        {{{"Gäste"}, {"", "", "", "", "", "", "bis Freitag!"}, {"Tisch", "Gast", "Menü"}}, 3},  // a remark beside it
        {{{"Preisliste"}}, 1},
        {{}, 1},
        {{{"Huber", "01.02.2027"}, {"Alt", "15.03.2027"}}, 0},  // no names at all
        {{{"Huber", "89073"}, {"Alt", "01067"}}, 0},
    };
    for (const auto& [rows, heading] : cases)
        EXPECT_EQ(likely_heading_row(rows), heading) << testing::PrintToString(rows);
    const auto below = Tablora_GetDB(sample("preise97.xls"), "Preise", 2);
    ASSERT_TRUE(below);
    EXPECT_EQ(below->fields[2], "01067");
    EXPECT_EQ(below->records.size(), 1u);
}

TEST(ForeignTables, CountHiddenRecordsButNoHiddenHeadingsAndTitles)
{
    const std::string path = sample("gefiltert-calc.xls");  // rows 2 and 4 of 4 are hidden
    const std::string sheet = Tablora_gettabelle(path).at(0);
    const struct {
        int heading, hidden;
    } cases[] = {{0, 2}, {1, 2}, {2, 1}, {3, 1}, {4, 0}};
    for (const auto& [heading, hidden] : cases) {
        const auto table = Tablora_GetDB(path, sheet, heading);
        ASSERT_TRUE(table);
        EXPECT_EQ(table->hidden, hidden) << heading;
    }
}

// The dialog that asks for the row with the names shows them first.
TEST(ForeignTables, GiveTheSameRecordsAfterTheirFirstRowsWereSeen)
{
    const TestFolder folder;
    const std::string path = folder / "Preise.xls";
    ASSERT_TRUE(CopyFileA(sample("preise97.xls").c_str(), path.c_str(), FALSE));
    const auto before = Tablora_GetDB(path, "Preise", 1);
    ASSERT_TRUE(before);
    EXPECT_FALSE(before->missing_characters.empty());
    EXPECT_FALSE(Tablora_first_rows(path, "Preise").empty());
    const auto after = Tablora_GetDB(path, "Preise", 1);
    ASSERT_TRUE(after);
    EXPECT_EQ(after->records, before->records);
    EXPECT_EQ(after->missing_characters, before->missing_characters);
    Tablora_first_rows(path, "Preise");
    ASSERT_TRUE(write_file(path, "another one"));
    EXPECT_FALSE(Tablora_GetDB(path, "Preise", 1));
}

// Labels from strangers name them. Drivers take what stands behind a ";" for a setting.
TEST(ForeignTables, PathsAreNothingButPaths)
{
    if (sizeof(void*) < 8)
        GTEST_SKIP() << "there is no such driver for 32 bits";
    const TestFolder folder;
    const Bytes table = *read_file(sample("preise.sqlite"));
    ASSERT_TRUE(write_file(folder / "a", table));
    ASSERT_TRUE(write_file(folder / "a;x=.sqlite", "nothing"));
    EXPECT_TRUE(Tablora_gettabelle(folder / "a;x=.sqlite").empty());

    create_folders(folder / "Laden; alt");
    for (const char* name : {"Kunden; 2024.sqlite", "Laden; alt\\{Preise} = neu.sqlite"}) {
        ASSERT_TRUE(write_file(folder / name, table));
        EXPECT_EQ(Tablora_gettabelle(folder / name).size(), 2u) << name;
        const auto numbers = Tablora_GetDB(folder / name, "Nummern", true);
        ASSERT_TRUE(numbers) << name;
        EXPECT_EQ(numbers->records.size(), 1201u);
    }
    EXPECT_FALSE(folder_exists(folders.temp + "0#table"));
}

class ExcelSample : public testing::TestWithParam<const char*> {};

// The samples were written by another program for Excel 95 and for Excel 97.
TEST_P(ExcelSample, ShowsTheTextsOfItsCells)
{
    const std::string path = sample(GetParam());
    EXPECT_EQ(Tablora_gettabelle(path), (Texts{"Preise", "Adressen Süd"}));
    const auto prices = Tablora_GetDB(path, "Preise", true);
    ASSERT_TRUE(prices);
    EXPECT_EQ(prices->fields, (Texts{"Artikel", "Preis", "PLZ", "Datum", "Anteil", "Anzahl", "Summe", "Aktiv"}));
    ASSERT_EQ(prices->records.size(), 2u);  // the empty row between them is none
    EXPECT_EQ(prices->records[0],
              (Texts{"Käse \"würzig\" €", "1.234,50 €", "01067", "24.12.2025", "12,5%", "12,5", "25", "WAHR"}));
    EXPECT_EQ(prices->records[1][5], "0,333333333");  // as many digits as the column shows

    const auto towns = Tablora_GetDB(path, "Adressen Süd", false);
    ASSERT_TRUE(towns);
    EXPECT_EQ(towns->fields, Texts{"F1"});
    ASSERT_EQ(towns->records.size(), 60u);
    for (int row = 0; row < 60; row++) {
        const std::string part = (row % 2 ? "Größe " : "„Größe“ ") + std::to_string(row) + " ";
        std::string text;
        for (int i = 0; i < (row % 2 ? 17 : 14); i++)
            text += part;
        EXPECT_EQ(towns->records[row][0], text);
    }
}

INSTANTIATE_TEST_SUITE_P(Tables, ExcelSample, testing::Values("preise95.xls", "preise97.xls"),
                         [](const auto& info) { return std::string(info.param, 8); });

TEST(ExcelWorkbook, RefusesOtherFilesAndSurvivesDamage)
{
    const TestFolder folder;
    EXPECT_TRUE(Tablora_gettabelle(sample("kunden.dbf")).empty());
    EXPECT_FALSE(Tablora_GetDB(sample("preise97.xls"), "Mitarbeiter", true));
    const Bytes whole = *read_file(sample("preise97.xls"));
    for (size_t place = 512; place < whole.size(); place += 777) {
        Bytes damaged = whole;
        std::fill_n(damaged.begin() + place, std::min<size_t>(8, whole.size() - place), 0xFF);
        write_file(folder / "x.xls", damaged);
        for (const std::string& table : Tablora_gettabelle(folder / "x.xls"))
            Tablora_GetDB(folder / "x.xls", table, true);
    }
}

// Excel puts its summary at the top of the tree of streams and the cells below it.
TEST(ExcelWorkbook, IsFoundWhereverItStandsAmongTheStreams)
{
    const TestFolder folder;
    Bytes file = *read_file(sample("preise97.xls"));
    constexpr uint8_t none = 0xFF, workbook = 1, description = 2, summary = 3;
    const size_t entries = 512 * (1 + file[48] + file[49] * 256);
    const auto link = [&](int entry, uint8_t left, uint8_t right, uint8_t child) {
        size_t at = entries + entry * 128 + 68;
        for (const uint8_t other : {left, right, child}) {
            std::fill_n(file.begin() + at, 4, other == none ? none : 0);
            file[at] = other;
            at += 4;
        }
    };
    link(0, none, none, summary);
    link(summary, workbook, description, none);
    link(workbook, none, none, none);
    write_file(folder / "x.xls", file);
    EXPECT_EQ(Tablora_gettabelle(folder / "x.xls"), (Texts{"Preise", "Adressen Süd"}));
}

// A damaged file may name a sector as its own successor.
TEST(ExcelWorkbook, ChainsInACircleEnd)
{
    const TestFolder folder;
    const Bytes whole = *read_file(sample("preise97.xls"));
    const size_t table = 512 * (1 + whole[76] + whole[77] * 256);
    for (uint8_t sector = 0; sector < 128; ++sector) {
        Bytes damaged = whole;
        const uint8_t itself[] = {sector, 0, 0, 0};
        std::ranges::copy(itself, damaged.begin() + table + sector * 4);
        write_file(folder / "x.xls", damaged);
        Tablora_gettabelle(folder / "x.xls");
    }
}

static void put_record(ByteWriter& out, uint16_t kind, const Bytes& contents)
{
    out.u16(kind), out.u16(static_cast<uint16_t>(contents.size())), out.bytes(contents);
}

// Many sheets that all begin at the same place, each cell of which shows the same long text
static Bytes endless_workbook(int sheets, int cells, size_t text_length)
{
    constexpr uint16_t begin_part = 0x809, end_part = 0x0A, bound_sheet = 0x85, texts = 0xFC, text_cell = 0xFD;
    const Bytes version = {0, 6, 5, 0};
    const auto globals = [&](size_t cells_at) {
        ByteWriter out, text;
        put_record(out, begin_part, version);
        for (int sheet = 0; sheet < sheets; ++sheet) {
            ByteWriter description;
            description.u32(static_cast<uint32_t>(cells_at)), description.u16(0), description.u8(1), description.u8(0);
            description.text("A");
            put_record(out, bound_sheet, description.result());
        }
        text.u32(1), text.u32(1), text.u16(static_cast<uint16_t>(text_length)), text.u8(0);
        text.text(std::string(text_length, 'x'));
        put_record(out, texts, text.result());
        put_record(out, end_part, {});
        return out.take();
    };
    ByteWriter out;
    out.bytes(globals(globals(0).size()));
    put_record(out, begin_part, version);
    for (uint32_t cell = 0; cell < static_cast<uint32_t>(cells); ++cell) {
        ByteWriter contents;
        contents.u32(cell), contents.u16(0), contents.u32(0);  // row and column are the halves of its number
        put_record(out, text_cell, contents.result());
    }
    put_record(out, end_part, {});
    return out.take();
}

// The stream of a workbook as the only one of its file: after the header come the table of sectors, the folder, and the
// stream.
static Bytes file_with_workbook(Bytes stream, const std::string& stream_name = "Workbook")
{
    constexpr uint32_t sector = 512, none = 0xFFFFFFFF, end_of_chain = 0xFFFFFFFE, smallest = 4096;
    stream.resize(std::max<size_t>(smallest, (stream.size() + sector - 1) / sector * sector));
    const auto size = static_cast<uint32_t>(stream.size()), tables = size / sector / (sector / 4) + 1;
    ByteWriter out;
    out.u32(0xE011CFD0), out.u32(0xE11AB1A1), out.zeros(22), out.u16(9), out.u16(6), out.zeros(14), out.u32(tables);
    out.zeros(4), out.u32(smallest), out.u32(end_of_chain), out.zeros(4), out.u32(end_of_chain), out.zeros(4);
    for (uint32_t table = 0; table < 109; ++table)
        out.u32(table < tables ? table : none);
    for (uint32_t next = 1; next <= tables * (sector / 4); ++next)
        out.u32(next <= tables + 1 || next > tables + size / sector ? end_of_chain : next);
    for (const std::string& name : {std::string("Root Entry"), stream_name}) {
        const bool is_root = name == "Root Entry";
        for (const char letter : name)
            out.u16(letter);
        out.zeros(66 - 2 * name.size()), out.u16(is_root ? 5 : 2), out.u32(none), out.u32(none);
        out.u32(is_root ? 1 : none), out.zeros(36), out.u32(is_root ? end_of_chain : tables + 1);
        out.u32(is_root ? 0 : size), out.zeros(4);
    }
    out.zeros(sector - 2 * 128);
    out.bytes(stream);
    return out.take();
}

TEST(ExcelWorkbook, OfFewBytesTakesNeitherAllTimeNorAllMemory)
{
    const TestFolder folder;
    const std::string path = folder / "x.xls";
    write_file(path, file_with_workbook(endless_workbook(1, 3, 5)));
    EXPECT_EQ(Tablora_GetDB(path, "A", false)->records, std::vector<Texts>(3, Texts{"xxxxx"}));
    write_file(path, file_with_workbook(endless_workbook(5000, 12000, 60000)));
    EXPECT_EQ(Tablora_gettabelle(path).size(), 5000u);
    EXPECT_FALSE(Tablora_GetDB(path, "A", false));
}

TEST(ExcelWorkbook, IsKnownToBeProtected)
{
    const TestFolder folder;
    write_file(folder / "neu.xlsx", file_with_workbook({}, "EncryptedPackage"));
    EXPECT_TRUE(excel_is_protected(folder / "neu.xlsx"));
    EXPECT_FALSE(excel_is_protected(sample("preise97.xls")));
}

TEST(CellFormat, WritesNumbersAsGermanExcelShowsThem)
{
    const struct {
        double value;
        const char *pattern, *text;
    } cases[] = {
        {1234567.891, "#,##0.00", "1.234.567,89"},
        {-0.5, "0.0", "-0,5"},
        {-0.01, "0.0", "0,0"},
        {999, "#,##0", "999"},
        {1012, "#,##0.-", "1.012,-"},
        {2.5, "0", "3"},  // halves up, also where the binary number lies below them
        {1.005, "0.00", "1,01"},
        {999999999999999, "0", "999999999999999"},
        {4111111111116556, "0", "4111111111116556"},  // all digits of cards
        {-4111111111116556, "#,##0", "-4.111.111.111.116.556"},
        {4111111111116556, "0000\\ 0000\\ 0000\\ 0000", "4111 1111 1111 6556"},
        {4111111111116556, "General", "4111111111116556"},
        {12345678901234567.0, "0", "12345678901234600"},  // no others than were typed
        {1234567890123456789.0, "#,##0.00", "1.234.567.890.123.460.000,00"},
        {99999999999999.9, "0.000", "99999999999999,900"},
        {0.1 + 0.2, "General", "0,3"},
        {1.5, "0.0##", "1,5"},
        {7, "000\" Stück\"", "007 Stück"},
        {12345, "00\\-000", "12-345"},  // letters among the digits
        {7, "00\\-000", "00-007"},
        {1712345678, "0###\\ \\/\\ #######", "0171 / 2345678"},
        {7, "0.00\" Euro\"", "7,00 Euro"},
        {12.5, "#,##0.00\\ \"€\";[Red]\\-#,##0.00\\ \"€\"", "12,50 €"},
        {12.5, "_-* #,##0.00\\ [$€-407]_-", "12,50 €"},
        {1e20, "General", "1E+20"},
        {0, "GENERAL", "0"},
        {3, "General\" Stück\"", "3 Stück"},
        {46015, "dddd, d. mmmm yyyy", "Mittwoch, 24. Dezember 2025"},
        {46015.6041666666, "dd/mm/yy hh:mm", "24.12.25 14:30"},  // German Excel keeps its points as slashes
        {46015, "[$-407]d/\\ mmmm\\ yyyy;@", "24. Dezember 2025"},
        {46015, "dd\\/mm", "24/12"},
        {0.5, "h:mm:ss", "12:00:00"},
        {1178.6 / 86400, "MM:SS.00", "19:38,60"},  // what a runner needed
        {3599.96 / 86400, "[m]:ss.0", "60:00,0"},
        {1178.6 / 86400, "mm:ss", "19:39"},
        {1.5625, "[h]:mm", "37:30"},
        {0.5625, "[$-409]h:mm AM/PM;@", "13:30"},
        {0.5625, "[$-409]h:mm\\ AM/PM;@", "13:30"},
        {46015, "mm\\.yyyy", "12.2025"},
        {46015, "[$-F800]dddd\\,\\ mmmm\\ dd\\,\\ yyyy", "Mittwoch, 24. Dezember 2025"},  // the system's long date
        {0.375, "[$-F400]h:mm:ss\\ AM/PM", "09:00:00"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(formatted_number(c.value, c.pattern, false), c.text) << c.pattern;
    EXPECT_EQ(formatted_number(46015 - 1462, "dd.mm.yyyy", true), "24.12.2025");
    EXPECT_EQ(shown_day(46015, "dd.mm.", false), 1224);
}
