#include "formats/format_record.h"

#include <gtest/gtest.h>

#include <random>

#include "program_folder.h"

static FormatRecord card()
{
    FormatRecord record;
    record.code =
        "\xE4"  // high bytes must survive the shift
        "7";
    record.name = "Karten f\xFCr G\xE4ste";
    record.brand = "Standard";
    record.article_number = "4711";
    record.description = std::string(40, 'x');  // fills its field in the library of own formats
    record.category = 14;
    record.paper_code = 65535;
    record.orientation = 90;
    record.corner_style = 4;
    record.inner_diameter = 41;
    record.hide_sheet_panel = true;
    record.zoom_command = 1520;
    record.max_zoom = 400;
    record.turn = -90;
    record.sheet_width = 210;
    record.sheet_height = 297;
    record.columns = 2;
    record.rows = 5;
    record.label_width = 62;
    record.label_height = 54.5;
    record.width_text = "62.0";
    record.height_text = "54.5";
    record.left_offset = 15;
    record.top_offset = 13.5;
    record.pitch_x = 95;
    record.pitch_y = 54.5;
    return record;
}

TEST(FormatRecord, ComesBackFromBothLayouts)
{
    for (RecordLayout layout : {RecordLayout::database, RecordLayout::own_format}) {
        FormatRecord record = card();
        if (layout == RecordLayout::database) {
            record.extra_text = "62x54.5";
            record.extra_labels = 3;
        } else {
            record.number = 0x1234;
        }
        ByteWriter out;
        fmt_pack_record(out, record, layout);
        EXPECT_EQ(out.size(), layout == RecordLayout::database ? database_record_size : own_record_size);
        ByteReader in(out.result());
        EXPECT_EQ(fmt_unpack_record(in, layout), record);
        EXPECT_FALSE(in.failed());
    }
}

TEST(FormatDatabase, HoldsTheSheetsOfTheTable)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    ASSERT_GE(format_group(1).size(), 2u);
    const FormatRecord& card = format_group(1)[1];
    EXPECT_EQ(card.code, "vo");
    EXPECT_EQ(card.name, "Visitenkarten 85 x 54 mm, 8 je Bogen, mit Zwischenraum");
    EXPECT_EQ(card.width_text, "85.0");
    EXPECT_EQ(card.columns * card.rows, 8);
    EXPECT_EQ(card.top_offset, 31.5);
    for (int group = 1; group <= format_group_count; ++group)
        EXPECT_FALSE(format_group(group).empty()) << group;
}

static Bytes small_database()
{
    ByteWriter out;
    out.u16(11);
    for (int group = 0; group < format_group_count; ++group) {
        out.u16(group % 3);
        for (int i = 0; i < group % 3; ++i)
            fmt_pack_record(out, card(), RecordLayout::database);
    }
    return out.take();
}

TEST(FormatDatabase, RefusesOtherVersionsAndCutFiles)
{
    Bytes file = small_database();
    ASSERT_TRUE(fmt_parse_database(file));
    for (size_t size = 0; size < file.size(); ++size)
        ASSERT_FALSE(fmt_parse_database(std::span(file).first(size))) << size;
    file[0] = 10;
    EXPECT_FALSE(fmt_parse_database(file));
}

TEST(FormatDatabase, LeavesOutWhatCannotBeLaidOut)
{
    std::mt19937 random(7);
    for (int round = 0; round < 300; ++round) {
        Bytes file = small_database();
        for (int i = 0; i < 8; ++i)
            file[2 + random() % (file.size() - 2)] = static_cast<uint8_t>(random());
        const auto database = fmt_parse_database(file);
        for (const auto& group : database.value_or(FormatDatabase()))
            for (const FormatRecord& record : group)
                ASSERT_TRUE(record.columns > 0 && record.rows > 0 && record.pitch_x > 0 && record.label_width > 0);
    }
    FormatRecord empty_row = card();
    empty_row.rows = 0;
    EXPECT_FALSE(fmt_can_be_laid_out(empty_row));
    FormatRecord no_number = card();
    no_number.pitch_y = NAN;
    EXPECT_FALSE(fmt_can_be_laid_out(no_number));
}
