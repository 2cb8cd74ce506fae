#include "formats/own_formats.h"

#include <gtest/gtest.h>

#include "formats/format_applier.h"
#include "formats/format_list.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "formats/recent_formats.h"
#include "program.h"
#include "support/files.h"
#include "support/settings.h"

static SheetFormat own_format(const std::string& description)
{
    SheetFormat format;
    format.brand = "Marke mit 1";  // 11 characters
    format.description = description;
    format.sheet_width = 210, format.sheet_height = 297;
    format.columns = 2, format.rows = 5;
    format.label_width = format.pitch_x = 62, format.label_height = format.pitch_y = 40.5;
    format.inner_diameter = 12.7;
    return format;
}

TEST(OwnFormats, LibraryKeepsWhatAColleagueAdded)
{
    const TestFolder folder;
    ASSERT_TRUE(fmt_add_own_format(own_format("erstes")));
    OwnFormats of_colleague = own_formats();
    of_colleague.push_back(fmt_own_record(own_format("vom Nachbarn")));
    ASSERT_TRUE(fmt_write_own_formats(own_library_path(), of_colleague));

    ASSERT_TRUE(fmt_add_own_format(own_format("zweites")));
    ASSERT_EQ(own_formats().size(), 3u);
    EXPECT_EQ(own_formats()[0].description, "zweites");
    EXPECT_EQ(own_formats()[2].description, "vom Nachbarn");
    EXPECT_EQ(own_formats()[2].number, 3);
    EXPECT_EQ(own_formats()[0].inner_diameter, 12);
    EXPECT_EQ(own_formats()[0].name, "Marke mit 1 zweites 62.0 x 40.5 (2 x 5) ");
}

TEST(OwnFormats, SheetComesBackFromTheLibraryAsItWasMade)
{
    const TestFolder folder;
    SheetFormat made = own_format("rund");
    made.left_offset = 8.5, made.top_offset = 12.25;
    made.pitch_x = 70, made.pitch_y = 45.5;
    made.inner_diameter = 12, made.hole_diameter = 7;
    made.shape_code = 6, made.corner_style = 1;
    ASSERT_TRUE(fmt_add_own_format(made));
    ASSERT_TRUE(fmt_load_own_library());
    const SheetFormat read = fmt_apply_record(own_formats().at(0), format_group_own);
    made.code = own_format_code, made.number = 1;
    made.group = format_group_own, made.category = category_own;
    made.name = read.name, made.paper_code = read.paper_code;
    made.zoom_command = read.zoom_command, made.max_zoom = read.max_zoom;
    EXPECT_TRUE(read == made);
}

// What is kept for a format, such as how printers feed its sheet, is found by its name.
TEST(OwnFormats, NamesStayWhenTheLibraryIsWrittenAgain)
{
    const TestFolder folder;
    SheetFormat measured = own_format("gemessen");
    measured.label_height = 33.85;  // a bit less as the file keeps it
    ASSERT_TRUE(fmt_add_own_format(measured));
    const std::string name = own_formats()[0].name;
    ASSERT_TRUE(fmt_add_own_format(own_format("anderes")));
    EXPECT_EQ(own_formats()[1].name, name);
}

TEST(OwnFormats, FailedChangeLeavesTheLibrary)
{
    const TestFolder folder;
    ASSERT_TRUE(fmt_add_own_format(own_format("erstes")));
    const auto before = read_file(own_library_path());
    const auto write = file_write;
    file_write = [](HANDLE, const void*, size_t) { return false; };
    EXPECT_FALSE(fmt_add_own_format(own_format("zweites")));
    file_write = write;
    EXPECT_EQ(read_file(own_library_path()), before);
    EXPECT_EQ(own_formats().size(), 1u);
}

TEST(OwnFormats, ShortFilesAndUselessRecordsAreSurvived)
{
    const TestFolder folder;
    SheetFormat without_columns = own_format("leer");
    without_columns.columns = 0;
    const std::string path = folder / "tausch.xlb";
    ASSERT_TRUE(fmt_write_own_formats(path, {fmt_own_record(own_format("a")), fmt_own_record(without_columns),
                                             fmt_own_record(own_format("b")), fmt_own_record(own_format("c"))}));
    Bytes bytes = *read_file(path);
    bytes.pop_back();
    ASSERT_TRUE(write_file(path, bytes));
    EXPECT_EQ(fmt_read_own_formats(path)->size(), 2u);
    EXPECT_FALSE(fmt_read_own_formats(folder / "fehlt.xlb"));
}

TEST(OwnFormats, SettingsKeepFractionsByName)
{
    const TestFolder folder;
    SheetFormat format = own_format("CD");
    for (const char* name : {"CD", "DVD", "CD"}) {
        format.name = name;
        fmt_write_own_format_ini(format);
    }
    EXPECT_EQ(ini_read("Formate", "Anzahl", "", "zorform.ini"), "2");
    ini_write("Formate", "Anzahl", 2'000'000'000, "zorform.ini");  // nobody waits for so many
    format.name = "Mini-CD";
    fmt_write_own_format_ini(format);
    EXPECT_EQ(ini_read("Formate", "3", "", "zorform.ini"), "Mini-CD");
    format.inner_diameter = 0;
    fmt_read_own_shape(format);
    EXPECT_DOUBLE_EQ(format.inner_diameter, 12.7);
}

TEST(RecentFormats, NewestFirstAndNoneTwice)
{
    const TestFolder folder;
    for (int i = 0; i < max_recent_formats + 1; ++i)
        fmt_add_recent_format(std::to_string(i));
    fmt_add_recent_format("5");
    const std::vector<std::string> recent = fmt_load_recent_formats();
    ASSERT_EQ(recent.size(), 22u);
    EXPECT_EQ(recent.front(), "22");
    EXPECT_EQ(recent.back(), "1");
    ini_write("History", "Anz", 99);
    EXPECT_EQ(fmt_load_recent_formats().size(), 22u);
}

TEST(OwnFormats, ChangedAndDeletedFormatsAreFoundWhereverTheyLieNow)
{
    const TestFolder folder;
    for (const char* description : {"e", "d", "c", "b", "a"})
        ASSERT_TRUE(fmt_add_own_format(own_format(description)));
    const FormatRecord seen = own_formats()[2], deleted = own_formats()[4];
    ASSERT_TRUE(fmt_add_own_format(own_format("vom Nachbarn")));

    ASSERT_TRUE(fmt_replace_own_format(seen, own_format("C")));
    ASSERT_TRUE(fmt_delete_own_format(deleted));
    std::string order;
    for (const FormatRecord& record : own_formats())
        order += record.description + std::to_string(record.number) + " ";
    EXPECT_EQ(order, "C1 vom Nachbarn2 a3 b4 d5 ");
}

TEST(OwnFormats, ImportTakesOnlyWhatTheLibraryHasNotYet)
{
    const TestFolder folder;
    ASSERT_TRUE(fmt_add_own_format(own_format("b")));
    OwnFormats offered;
    for (const char* description : {"a", "b", "c"})
        offered.push_back(fmt_own_record(own_format(description)));
    for (int times = 0; times < 2; ++times) {
        ASSERT_TRUE(fmt_add_new_own_formats(offered));
        std::string order;
        for (const FormatRecord& record : own_formats())
            order += record.description;
        EXPECT_EQ(order, "acb");
    }
}

TEST(OwnFormats, DiametersKeepTheirFraction)
{
    const TestFolder folder;
    SheetFormat format = own_format("CD");
    format.shape_code = 35;
    format.inner_diameter = 41.5;
    ASSERT_TRUE(fmt_add_own_format(format));
    const SheetFormat chosen = fmt_make_list_item(own_formats()[0], own_list_group).sheet_format();
    EXPECT_EQ(chosen.inner_diameter, 41.5);
    SheetFormat loaded = chosen;  // as from a label file, which holds the name alone
    loaded.inner_diameter = 0;
    fmt_read_own_shape(loaded);
    EXPECT_EQ(loaded.inner_diameter, 41.5);
    ASSERT_TRUE(DeleteFileA(ini_path("zorform.ini").c_str()));  // on the computer of a colleague
    fmt_read_own_shape(loaded);
    EXPECT_EQ(loaded.inner_diameter, 41);
}

TEST(OwnFormats, LoadedLabelsKeepTheirRoundedCorners)
{
    const TestFolder folder;
    SheetFormat format = own_format("Paket");
    format.inner_diameter = 0, format.corner_style = 4;
    ASSERT_TRUE(fmt_add_own_format(format));
    const FormatRecord used = own_formats()[0];
    SheetFormat loaded;
    loaded.name = used.name;
    fmt_read_own_shape(loaded);
    EXPECT_EQ(loaded.corner_style, 4);

    format.label_width -= 1;  // the library has it under another name then
    ASSERT_TRUE(fmt_replace_own_format(used, format));
    loaded.corner_style = 0;
    fmt_read_own_shape(loaded);
    EXPECT_EQ(loaded.corner_style, 4);
}

TEST(OwnFormats, DiametersFollowWhatAColleagueChanged)
{
    const TestFolder folder;
    SheetFormat format = own_format("CD");
    format.inner_diameter = 41.5, format.hole_diameter = 15.5;
    ASSERT_TRUE(fmt_add_own_format(format));
    OwnFormats of_colleague = own_formats();
    of_colleague[0].hole_diameter = 17;
    ASSERT_TRUE(fmt_write_own_formats(own_library_path(), of_colleague));
    ASSERT_TRUE(fmt_load_own_library());
    SheetFormat loaded = fmt_make_list_item(own_formats()[0], own_list_group).sheet_format();
    for (const bool from_file : {false, true}) {
        if (from_file)
            fmt_read_own_shape(loaded);
        EXPECT_EQ(loaded.inner_diameter, 41.5);
        EXPECT_EQ(loaded.hole_diameter, 17);
    }
}

// Older libraries say A4 for all.
TEST(OwnFormats, LabelsHaveTheShapeOfAFormatThatAColleagueHasJustMade)
{
    const TestFolder folder;
    ASSERT_TRUE(fmt_load_own_library());
    FormatRecord made = fmt_own_record(own_format("Scheibe"));
    made.corner_style = 4;
    ASSERT_TRUE(fmt_write_own_formats(own_library_path(), {made}));
    SheetFormat loaded;
    loaded.name = made.name;
    fmt_read_own_shape(loaded);
    EXPECT_EQ(loaded.inner_diameter, 12);
    EXPECT_EQ(loaded.corner_style, 4);
}

TEST(OwnFormats, LieOnPaperOfTheirSize)
{
    const TestFolder folder;
    const struct {
        double width, height;
        int paper;
    } cases[] = {{210, 297, DMPAPER_A4}, {297, 420, DMPAPER_A3}, {215.9, 279.4, DMPAPER_LETTER},
                 {162, 229, 0},          {420, 297, 0},          {240, 304.8, 0}};
    for (const auto& c : cases) {
        SheetFormat format = own_format("a");
        format.sheet_width = c.width, format.sheet_height = c.height;
        FormatRecord record = fmt_own_record(format);
        EXPECT_EQ(record.paper_code, c.paper) << c.width;
        record.paper_code = DMPAPER_A4;
        ASSERT_TRUE(fmt_write_own_formats(own_library_path(), {record}));
        ASSERT_TRUE(fmt_load_own_library());
        EXPECT_EQ(own_formats().at(0).paper_code, c.paper) << c.width;
    }
}

// Files cut long names before the article number. Labels and settings then found the places of another sheet.
TEST(OwnFormats, LikeDescriptionsKeepNamesOfTheirOwn)
{
    const TestFolder folder;
    SheetFormat format = own_format("Flaschenetikett für Sekt und Perlwein 0,75");
    constexpr int fanfold = -1;
    format.paper_code = fanfold;
    for (const char* article : {"4711", "4712", "4713"}) {
        format.article_number = article, format.left_offset += 3;
        ASSERT_TRUE(fmt_add_own_format(format));
    }
    std::string places, listed;
    for (const FormatRecord& record : own_formats()) {  // the newest first
        listed += fmt_make_list_item(record, own_list_group).text(column_description) + "\n";
        const auto found = fmt_select_by_code(fmt_settings_key(record.code, record.name), 1);
        ASSERT_TRUE(found) << record.name;
        places += std::to_string(static_cast<int>(found->format.left_offset)) + " ";
    }
    EXPECT_EQ(places, "9 6 3 ");
    const std::string description = own_formats()[0].description;
    EXPECT_EQ(listed, description + " (3)\n" + description + " (2)\n" + description + "\n");
    EXPECT_EQ(fmt_apply_record(own_formats()[0], format_group_own).paper_code, fanfold);
    const std::string oldest = own_formats()[2].name;
    const FormatRecord second = own_formats()[1];
    ASSERT_TRUE(fmt_delete_own_format(second));
    EXPECT_EQ(own_formats()[1].name, oldest) << "stored labels know it by that";
    EXPECT_EQ(fmt_shown_name("Marke 3.5 Zoll 62.0 x 40.5 (2 x 5) 47.11"), "Marke 3.5 Zoll 62,0 x 40,5 (2 x 5) 47.11");
}
