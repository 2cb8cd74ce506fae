#include <gtest/gtest.h>

#include "kits/dbase/dbase_table.h"
#include "kits/dbase/production_index.h"
#include "program.h"
#include "samples.h"
#include "support/files.h"

using Texts = std::vector<std::string>;

static Texts record(const DbaseTable& table, int number)
{
    Texts texts;
    for (size_t field = 0; field < table.fields.size(); field++)
        texts.push_back(dbase_text(table, number, static_cast<int>(field)));
    return texts;
}

static DbaseTable addresses()
{
    const DbFieldEntry fields[] = {{"NAME", 'C', 10}, {"ORT", 'C', 5}};
    DbaseTable table = *new_dbase_table(fields);
    for (const auto& [name, town] : {std::pair("Müller", "Köln"), {"Ärmel", "Bonn"}, {"Weiß €", "Ulm"}}) {
        append_dbase_record(table);
        put_dbase_text(table, table.record_count(), 0, name);
        put_dbase_text(table, table.record_count(), 1, town);
    }
    return table;
}

// Both samples were written by another program.
TEST(DbaseTable, ReadsTypesMemosAndDosUmlauts)
{
    const auto table = read_dbase_table(sample("kunden.dbf"));
    ASSERT_TRUE(table);
    EXPECT_EQ(table->record_count(), 2);  // the one between them is marked as deleted
    EXPECT_EQ(record(*table, 1),
              (Texts{"Müller", "12,50", "29.02.2024", "Ja", "Stammkunde\r\nseit Jahren, großzügig"}));
    EXPECT_EQ(record(*table, 2), (Texts{"Österreicher", "-3,00", "", "Nein", std::string(600, 'x')}));
    EXPECT_EQ(record(*table, 3), Texts(5));
}

TEST(DbaseTable, ReadsFoxPro)
{
    auto table = read_dbase_table(sample("fox.dbf"));
    ASSERT_TRUE(table);
    EXPECT_EQ(record(*table, 1), (Texts{"Größe", "70000", "Memo von Fox"}));
    append_dbase_record(*table);
    EXPECT_EQ(record(*table, 2), (Texts{"", "0", ""}));
}

// A table of FoxPro with one record: each field with its type, length, decimals and flags. In the last column FoxPro
// notes which values are missing and which texts do not fill their field.
static Bytes fox_table(std::string_view record)
{
    struct Field {
        const char* name;
        char type;
        uint8_t length, decimals, flags;
    };
    constexpr Field fields[] = {{"PREIS", 'Y', 8, 4, 0}, {"MASS", 'B', 8, 3, 0}, {"ZEIT", 'T', 8, 0, 0},
                                {"ZAHL", 'I', 4, 0, 2},  {"ORT", 'V', 6, 0, 2},  {"_NullFlags", '0', 1, 0, 5}};
    ByteWriter out;
    const auto zeros = [&](size_t count) { out.bytes(Bytes(count)); };
    out.u8(0x32), zeros(3), out.u32(1);
    out.u16(32 + 32 * std::size(fields) + 1 + 263), out.u16(static_cast<uint16_t>(record.size()));
    zeros(17), out.u8(3), zeros(2);
    uint32_t offset = 1;
    for (const Field& field : fields) {
        std::string name = field.name;
        name.resize(11);
        out.bytes(Bytes(name.begin(), name.end())), out.u8(field.type), out.u32(offset);
        out.u8(field.length), out.u8(field.decimals), out.u8(field.flags), zeros(13);
        offset += field.length;
    }
    out.u8(0x0D), zeros(263);
    out.bytes(Bytes(record.begin(), record.end()));
    return out.take();
}

TEST(DbaseTable, ReadsSumsTimesAndMissingValuesOfFoxPro)
{
    using namespace std::string_literals;
    const TestFolder folder;
    const std::string path = folder / "fox.dbf";
    const std::string price = "\x39\x30\0\0\0\0\0\0"s,  // 12345 parts of ten thousand
        measure = "\0\0\0\0\0\0\xF8\xBF"s, moment = "\x6A\x8D\x25\x00\x40\x82\x1C\x03"s, number = "\7\0\0\0"s,
                      town = "Ulm\0\0\3"s;
    ASSERT_TRUE(write_file(path, fox_table(" " + price + measure + moment + number + town + "\2"s)));
    auto table = read_dbase_table(path);
    ASSERT_TRUE(table);
    EXPECT_EQ(record(*table, 1), (Texts{"1,2345", "-1,500", "24.12.2025 14:30:00", "7", "Ulm"}));
    ASSERT_TRUE(write_file(path, fox_table(" " + price + measure + std::string(8, '\0') + number + "Aachen" + "\1"s)));
    table = read_dbase_table(path);
    EXPECT_EQ(record(*table, 1), (Texts{"1,2345", "-1,500", "", "", "Aachen"}));

    ASSERT_TRUE(add_dbase_field(*table, "LAND", 3));
    append_dbase_record(*table);
    ASSERT_TRUE(put_dbase_text(*table, 2, 5, "D"));
    ASSERT_TRUE(widen_dbase_field(*table, 5, "Schweiz"));
    ASSERT_TRUE(put_dbase_text(*table, 1, 5, "Schweiz"));
    ASSERT_TRUE(write_dbase_table(path, *table));
    table = read_dbase_table(path);
    EXPECT_EQ(record(*table, 1), (Texts{"1,2345", "-1,500", "", "", "Aachen", "Schweiz"}));
    EXPECT_EQ(record(*table, 2), (Texts{"0,00", "0,000", "", "0", "", "D"}));
}

TEST(DbaseTable, ShowsAllDigitsOfLongNumbersOfFoxPro)
{
    const TestFolder folder;
    ByteWriter numbers;
    numbers.u8(' '), numbers.u32(0x7B1604B1), numbers.u32(0x14D1120D);
    const double card = 4111111111116556;
    const auto* bytes = reinterpret_cast<const uint8_t*>(&card);
    numbers.bytes(Bytes(bytes, bytes + sizeof card)), numbers.bytes(Bytes(19));
    const Bytes record_bytes = numbers.take();
    Bytes file = fox_table({reinterpret_cast<const char*>(record_bytes.data()), record_bytes.size()});
    constexpr size_t decimals_of_second_field = 2 * 32 + 17;
    file[decimals_of_second_field] = 0;
    ASSERT_TRUE(write_file(folder / "fox.dbf", file));
    const Texts texts = record(*read_dbase_table(folder / "fox.dbf"), 1);
    EXPECT_EQ(texts[0], "150000000000000,1201");
    EXPECT_EQ(texts[1], "4111111111116556");
}

TEST(DbaseTable, StoresWhatTheFieldCanHoldAndRefusesTheRest)
{
    DbaseTable table = *read_dbase_table(sample("kunden.dbf"));
    const struct {
        int field;
        const char* text;
        bool fits;
        const char* then;
    } cases[] = {
        {0, "Jäger & Söhne", false, "Müller"},
        {0, "Jäger", true, "Jäger"},
        {0, "5 €", false, "Jäger"},
        {1, "7,5", true, "7,50"},
        {1, "-12345.67", false, "7,50"},
        {1, "1.234,5", true, "1234,50"},
        {1, "7,5", true, "7,50"},
        {1, "7,500", true, "7,50"},
        {1, "7,505", false, "7,50"},
        {1, "1.234", false, "7,50"},
        {1, "1.230", false, "7,50"},
        {1, "zwei", false, "7,50"},
        {1, "", true, ""},
        {2, "1.2.2025", true, "01.02.2025"},
        {2, "31.13.2025", false, "01.02.2025"},
        {2, "29.2.2025", false, "01.02.2025"},
        {2, "1.3.202", false, "01.02.2025"},
        {2, "1.3.5", false, "01.02.2025"},
        {2, "3.2.15", true, "03.02.2015"},
        {2, "24.12.58", true, "24.12.1958"},
        {2, "", true, ""},
        {3, "N", true, "Nein"},
        {3, "ja", true, "Ja"},
        {3, "jawohl", false, "Ja"},
        {4, "anders", false, "Stammkunde\r\nseit Jahren, großzügig"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(put_dbase_text(table, 1, c.field, c.text), c.fits) << c.text;
        EXPECT_EQ(dbase_text(table, 1, c.field), c.then) << c.text;
    }
    EXPECT_EQ(dbase_text(table, 2, 0), "Österreicher");
}

TEST(DbaseTable, ChangesOfFieldsAndRecordsLastInTheFile)
{
    const TestFolder folder;
    const std::string path = folder / "Adressen.dbf";
    DbaseTable table = addresses();
    EXPECT_FALSE(add_dbase_field(table, "name", 5));
    EXPECT_FALSE(add_dbase_field(table, "LANG", 255));
    ASSERT_TRUE(add_dbase_field(table, "LAND", 3));
    ASSERT_TRUE(put_dbase_text(table, 3, 2, "D"));
    ASSERT_TRUE(delete_dbase_field(table, 1));
    ASSERT_TRUE(delete_dbase_record(table, 1));
    ASSERT_TRUE(write_dbase_table(path, table));

    table = *read_dbase_table(path);
    EXPECT_EQ(table.record_count(), 2);
    EXPECT_EQ(record(table, 1), (Texts{"Ärmel", ""}));
    EXPECT_EQ(record(table, 2), (Texts{"Weiß €", "D"}));
    ASSERT_TRUE(delete_dbase_field(table, 1));
    EXPECT_FALSE(delete_dbase_field(table, 0));
}

// What the file says of its characters is often missing or wrong.
TEST(DbaseTable, TheTextsTellTheirCharacters)
{
    constexpr uint8_t none = 0, dos = 2, windows = 3;
    const struct {
        uint8_t told;
        std::string_view bytes;
        const char* text;
    } cases[] = {
        {none, "2,50 \x80", "2,50 €"},
        {none, "Caf\xE9", "Café"},
        {none, "Caf\x82", "Café"},
        {none,
         "Stra\xE1"
         "e",
         "Straße"},
        {none, "Hotel \x84Post\x93", "Hotel „Post“"},
        {none, "M\xC3\xBCller", "Müller"},
        {dos, "2,50 \x80", "2,50 €"},
        {windows, "M\x81ller", "Müller"},
        {windows, "M\xE1laga", "Málaga"},
    };
    const TestFolder folder;
    for (const auto& c : cases) {
        DbaseTable table = *new_dbase_table(std::vector<DbFieldEntry>{{"NAME", 'C', 20, 0}});
        append_dbase_record(table);
        std::ranges::copy(c.bytes, table.data.begin() + 1);
        table.header[29] = c.told;
        ASSERT_TRUE(write_dbase_table(folder / "a.dbf", table));
        EXPECT_EQ(dbase_text(*read_dbase_table(folder / "a.dbf"), 1, 0), c.text) << int{c.told};
    }
}

TEST(DbaseTable, KeepsItsLettersWhenTheLastUmlautGoes)
{
    const TestFolder folder;
    const std::string path = folder / "Preise.dbf";
    DbaseTable table = *new_dbase_table(std::vector<DbFieldEntry>{{"BILD", 'C', 20, 0}, {"PREIS", 'C', 20, 0}});
    append_dbase_record(table);
    ASSERT_TRUE(put_dbase_text(table, 1, 0, "Büro\\Hund.png") && put_dbase_text(table, 1, 1, "Café 2 €"));
    constexpr size_t at_language = 29;
    table.header[at_language] = 0;  // as many programs leave it
    ASSERT_TRUE(write_dbase_table(path, table));
    table = *read_dbase_table(path);
    ASSERT_TRUE(put_dbase_text(table, 1, 0, "Hund.png") && write_dbase_table(path, table));
    EXPECT_EQ(record(*read_dbase_table(path), 1), (Texts{"Hund.png", "Café 2 €"}));
}

TEST(DbaseTable, KeepsDeletedRecordsOfOthersInTheFile)
{
    const TestFolder folder;
    DbaseTable table = *read_dbase_table(sample("kunden.dbf"));
    ASSERT_TRUE(delete_dbase_record(table, 1));
    EXPECT_EQ(dbase_text(table, 1, 0), "Österreicher");
    ASSERT_TRUE(write_dbase_table(folder / "k.dbf", table));
    const auto file = read_file(folder / "k.dbf");
    EXPECT_NE(std::string(file->begin(), file->end()).find("*weg"), std::string::npos);
}

TEST(DbaseTable, CutAndDamagedFilesAreRefusedOrReadAsFarAsTheyGo)
{
    const TestFolder folder;
    const Bytes whole = *read_file(sample("kunden.dbf"));
    for (const size_t size : {0, 31, 40, 191, 192, 193, 232, 233, 272, 312, 313}) {
        write_file(folder / "k.dbf", std::span(whole).first(size));
        const auto table = read_dbase_table(folder / "k.dbf");
        EXPECT_EQ(table.has_value(), size >= 193) << size;
        EXPECT_EQ(table ? table->record_count() : 0, size >= 313 ? 2 : size >= 233 ? 1 : 0) << size;
    }
    for (size_t place = 0; place < 193; place += 3) {
        Bytes damaged = whole;
        damaged[place] = 0xFF;
        write_file(folder / "k.dbf", damaged);
        if (const auto table = read_dbase_table(folder / "k.dbf"))
            for (int number = 1; number <= table->record_count(); number++)
                record(*table, number);
    }
}

// An index with one tag over the names: two leaves below a root.
static Bytes index_of(std::vector<std::vector<uint32_t>> leaves)
{
    constexpr size_t page = 512, key_size = 8;
    Bytes file(8 * page);
    const auto put = [&](size_t place, uint32_t value) {
        for (int byte = 0; byte < 4; byte++)
            file[place + byte] = static_cast<uint8_t>(value >> 8 * byte);
    };
    file[20] = 1;   // pages in a block
    file[26] = 32;  // size of a tag's entry
    file[28] = 2;   // tags
    put(544, 4);
    file[548] = 'A';
    put(544 + 32, 4);
    file[548 + 32] = 'B';
    put(4 * page, 5);  // its root
    file[4 * page + 18] = 4 + key_size;
    put(5 * page, 1);
    for (size_t leaf = 0; leaf < leaves.size(); leaf++) {
        put(5 * page + 8 + leaf * (4 + key_size), 6 + leaf);
        put((6 + leaf) * page, leaves[leaf].size());
        for (size_t key = 0; key < leaves[leaf].size(); key++)
            put((6 + leaf) * page + 8 + key * (4 + key_size), leaves[leaf][key]);
    }
    return file;
}

TEST(ProductionIndex, GivesTheOrderOfATagOrThatOfTheFile)
{
    const TestFolder folder;
    const std::string path = folder / "Adressen.dbf";
    write_dbase_table(path, addresses());
    DbaseTable table = *read_dbase_table(path);
    table.header[28] = 1;
    const std::vector<int> as_in_file{1, 2, 3};

    EXPECT_EQ(dbase_record_order(path, table, 0), as_in_file);
    write_file(folder / "Adressen.mdx", index_of({{2, 1}, {3}}));
    EXPECT_EQ(dbase_index_tags(path), (Texts{"A", "B"}));
    EXPECT_EQ(dbase_record_order(path, table, 1), (std::vector{2, 1, 3}));
    EXPECT_EQ(dbase_record_order(path, table, 2), as_in_file);

    write_file(folder / "Adressen.mdx", index_of({{3, 7}, {1, 3}}));  // there is no record 7
    EXPECT_EQ(dbase_record_order(path, table, 0), (std::vector{3, 1, 2}));
    Bytes circle = index_of({{2, 1}, {3}});
    circle[5 * 512 + 8] = 5;  // the root below itself
    write_file(folder / "Adressen.mdx", circle);
    EXPECT_EQ(dbase_record_order(path, table, 0), as_in_file);
}

// Other programs cannot open a table by its orders once it no longer names its index.
TEST(ProductionIndex, StaysWithTheTableAndNamesTheSameRecords)
{
    const TestFolder folder;
    const std::string path = folder / "Adressen.dbf";
    DbaseTable table = addresses();
    table.header[28] = 1;
    write_file(folder / "Adressen.mdx", index_of({{3, 2}, {1}}));
    append_dbase_record(table);
    put_dbase_text(table, 4, 0, "Neu");
    put_dbase_text(table, 1, 1, "Bonn");
    delete_dbase_record(table, 2);
    write_dbase_table(path, table);

    table = *read_dbase_table(path);
    std::string names;
    for (const int number : dbase_record_order(path, table, 0))
        names += dbase_text(table, number, 0) + ",";
    EXPECT_EQ(names, "Weiß €,Müller,Neu,");
}
