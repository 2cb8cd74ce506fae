#include "formats/format_lookup.h"

#include <gtest/gtest.h>

#include "formats/format_applier.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "formats/product.h"
#include "program.h"
#include "program_folder.h"
#include "support/files.h"

static FormatRecord record(const char* code, double width = 50, double height = 50)
{
    FormatRecord r;
    r.code = code;
    r.sheet_width = 210, r.sheet_height = 297;
    r.columns = r.rows = 1;
    r.label_width = r.pitch_x = width;
    r.label_height = r.pitch_y = height;
    r.zoom_command = 1480;
    r.max_zoom = 150;
    return r;
}

// A small database in which some codes stand in several groups
class FormatLookup : public testing::Test {
protected:
    FormatLookup()
    {
        const std::vector<std::vector<const char*>> groups = {{"iv", "xx", "!!", "h1"},  // 1 cards
                                                              {"aa", "bb", "cc", "dd"},  // 2 labels
                                                              {},
                                                              {"C1"},
                                                              {},
                                                              {"T1"},
                                                              {"dd"},
                                                              {"K1"},  // 3 to 8
                                                              {"a9"},
                                                              {"Tt", "dd"},
                                                              {"a9"},
                                                              {"BX"}};
        ByteWriter file;
        file.u16(11);
        for (const auto& codes : groups) {
            file.u16(static_cast<uint16_t>(codes.size()));
            for (const char* code : codes)
                fmt_pack_record(file, record(code), RecordLayout::database);
        }
        EXPECT_TRUE(write_file(folder / "test.lib", file.result()));
        EXPECT_TRUE(fmt_load_database(folder / "test.lib"));
    }
    TestFolder folder;
};

TEST_F(FormatLookup, FindsCodesByKindOfDocument)
{
    struct Case {
        const char* code;
        int doc_kind;
        const char* found;  // empty = nothing
        int found_kind, group;
    };
    for (const Case& c :
         {Case{"aa", 1, "aa", 1, 1}, Case{"aa", 0, "", 0, 0}, Case{"$8", 1, "!!", 0, 0}, Case{"$7", 1, "xx", 0, 0},
          Case{"vo", 0, "xx", 0, 0}, Case{"h2", 0, "h1", 0, 0}, Case{"H2", 0, "", 0, 0}, Case{"dd", 1, "dd", 1, 6},
          Case{"E3", 2, "a9", 2, 10}, Case{"T1", 2, "Tt", 2, 9}, Case{"BX", 2, "BX", 2, 13}, Case{"K1", 3, "K1", 3, 7},
          Case{"C1", 4, "C1", 4, 3}, Case{"aa", 5, "", 0, 0}, Case{"", 1, "", 0, 0}}) {
        SCOPED_TRACE(c.code);
        const auto found = fmt_select_by_code(c.code, c.doc_kind);
        ASSERT_EQ(found.has_value(), *c.found != 0);
        if (!found)
            continue;
        EXPECT_EQ(found->format.code, c.found);
        EXPECT_EQ(found->doc_kind, c.found_kind);
        EXPECT_EQ(found->format.group, c.group);
    }
    EXPECT_EQ(fmt_select_under_any_kind("K1", 1)->doc_kind, 3);
    EXPECT_EQ(fmt_find_by_code("T1", 2)->group, 5);  // not translated here: the code is in use again
}

TEST_F(FormatLookup, OwnFormatsAreFoundWhereverTheyLieNow)
{
    SheetFormat format = fmt_apply_record(record("aa", 40), format_group_own);
    ASSERT_TRUE(fmt_add_own_format(format));
    format.label_width = 60;
    ASSERT_TRUE(fmt_add_own_format(format));
    for (const FormatRecord& own : own_formats())
        EXPECT_EQ(fmt_select_by_code(fmt_settings_key(own.code, own.name), 1)->format.label_width, own.label_width);
    EXPECT_FALSE(fmt_select_by_code("@@", 1));
}

TEST(FormatDatabase, OwnFormatsOfTheSizeOfAnEnvelopeAreEnvelopes)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    for (const FormatRecord& record : format_group(format_group_envelope + 1)) {
        EXPECT_TRUE(fmt_is_envelope(fmt_apply_record(record, format_group_envelope))) << record.name;
        SheetFormat own = fmt_apply_record(record, format_group_own);
        EXPECT_TRUE(fmt_is_envelope(own)) << record.name;
        own.columns = 2;
        EXPECT_FALSE(fmt_is_envelope(own)) << record.name;
    }
    for (const SIZE size : {SIZE{100, 50}, {210, 148}, {297, 210}, {162, 229}}) {
        FormatRecord sheet = record("@@", size.cx, size.cy);
        sheet.sheet_width = size.cx, sheet.sheet_height = size.cy;
        EXPECT_FALSE(fmt_is_envelope(fmt_apply_record(sheet, format_group_own))) << size.cx;
    }
}

TEST(Products, AreFoundByTheirCode)
{
    for (const Product& product : fmt_products())
        EXPECT_EQ(&fmt_product(FormatCode(product.code)), &product) << product.code;
    EXPECT_EQ(fmt_product("cb").code, "") << "case matters";
}

TEST(FormatApplier, ChoosesTheFirstZoomForTheDisplay)
{
    struct Case {
        int group;
        const char* code;
        double width, height;
        SIZE display;
        int stored_max_zoom, command, max_zoom;
    };
    for (const Case& c :
         {Case{1, "aa", 100, 50, {1024, 768}, 150, 1530, 400}, Case{1, "aa", 100, 50, {640, 480}, 150, 1510, 400},
          Case{1, "aa", 30, 20, {1024, 768}, 150, 1540, 400}, Case{3, "C3", 100, 50, {1024, 768}, 200, 1480, 200},
          Case{3, "C1", 100, 50, {1024, 768}, 400, 1530, 400}, Case{8, "a9", 100, 50, {1024, 768}, 150, 1480, 150},
          Case{7, "K1", 220, 110, {1024, 768}, 150, 1520, 400}, Case{7, "K1", 324, 229, {1024, 768}, 150, 1500, 400}}) {
        FormatRecord stored = record(c.code, c.width, c.height);
        stored.max_zoom = c.stored_max_zoom;
        const SheetFormat format = fmt_apply_record(stored, c.group, c.display);
        EXPECT_EQ(format.zoom_command, c.command) << c.code << " " << c.display.cy;
        EXPECT_EQ(format.max_zoom, c.max_zoom) << c.code;
        EXPECT_EQ(format.hide_sheet_panel, c.group == format_group_envelope);
    }
}

TEST(FormatApplier, StoredZoomGrowsWhileTheLabelIsSeen)
{
    SheetFormat format;
    format.max_zoom = 200;
    format.label_width = format.label_height = 100;  // 312 pixels
    EXPECT_EQ(fmt_fit_zoom(format, 33, {1024, 768}), 100);
    EXPECT_EQ(fmt_fit_zoom(format, 33, {640, 420}), 75);
    EXPECT_EQ(fmt_fit_zoom(format, 33, {640, 320}), 33);
    EXPECT_EQ(fmt_fit_zoom(format, 400, {1024, 768}), 200);
    EXPECT_EQ(fmt_fit_zoom(format, 999, {1024, 768}), 999);
}
