#include "files/catalogue.h"

#include <gtest/gtest.h>

#include "program.h"
#include "support/files.h"

static CatalogueEntry entry(const std::string& title, const std::string& remarks = "")
{
    CatalogueEntry e;
    e.title1 = title;
    e.title2 = "Zweite";
    e.label_file = "C:\\Etiketten\\" + title + ".ds1";
    e.remarks = remarks;
    return e;
}

// The letters È to Ñ are the marks of the fields.
TEST(Catalogue, KeepsEveryLetterAndTheLinesOfRemarks)
{
    const TestFolder folder;
    const Catalogue catalogue = {entry("Édition Ñandú"), entry("Rosé", "Regal 3\r\nËlein\nÌnnen"), entry("Wein")};
    const std::string path = folder / "Kataloge\\katalog.kds";
    ASSERT_TRUE(cat_write_catalogue(path, catalogue));
    EXPECT_EQ(catalogue, cat_read_catalogue(path));
}

TEST(Catalogue, CutsWhatIsTooLong)
{
    const CatalogueEntry read = cat_parse_entry(cat_entry_text(entry(std::string(90, 'x'), std::string(900, 'y')), 0));
    EXPECT_EQ(25u, read.title1.size());
    EXPECT_EQ("Zweite", read.title2);
    EXPECT_EQ(512u, read.remarks.size());
}

// Others may have added entries since the dialog read the catalogue.
TEST(Catalogue, ChangesOneEntryOfWhatTheFileHoldsNow)
{
    const TestFolder folder;
    const std::string path = folder / "katalog.kds";
    ASSERT_TRUE(cat_store_entry(path, nullptr, entry("A")));
    ASSERT_TRUE(cat_store_entry(path, nullptr, entry("B")));
    const CatalogueEntry before = entry("A");
    ASSERT_TRUE(cat_store_entry(path, &before, entry("C")));
    EXPECT_EQ((Catalogue{entry("C"), entry("B")}), cat_read_catalogue(path));
    ASSERT_TRUE(cat_delete_entry(path, entry("C")));
    EXPECT_FALSE(cat_delete_entry(path, entry("C")));
    EXPECT_EQ(Catalogue{entry("B")}, cat_read_catalogue(path));
}

TEST(Catalogue, ThatIsDamagedIsNotWritten)
{
    const TestFolder folder;
    const std::string path = folder / "katalog.kds";
    ASSERT_TRUE(cat_write_catalogue(path, {entry("A"), entry("B")}));
    Bytes cut = *read_file(path);
    cut.resize(cut.size() - 20);
    ASSERT_TRUE(write_file(path, cut));
    EXPECT_FALSE(cat_read_catalogue(path));
    EXPECT_FALSE(cat_store_entry(path, nullptr, entry("C")));
    EXPECT_EQ(cut, read_file(path));
}
