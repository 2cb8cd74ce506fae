#include "kits/tables/tables.h"

#include <gtest/gtest.h>

#include "program.h"
#include "samples.h"
#include "support/files.h"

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

    EXPECT_EQ(dbf_get_field_filter(path, "name", "BÄCK", 0), 1);
    EXPECT_EQ(dbf_get_field_filter(path, "name", "BÄCK", 1), 3);
    EXPECT_EQ(dbf_get_field_filter(path, "name", "BÄCK", 2), -1);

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
