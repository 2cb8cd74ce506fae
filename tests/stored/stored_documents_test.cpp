#include <gtest/gtest.h>

#include "doc/label_file.h"
#include "formats/format_record.h"
#include "program.h"
#include "program_folder.h"
#include "samples.h"

static Document read_sample(const std::string& name, bool single_label = false)
{
    const Bytes stored = sample(name);
    const LabelFile read = doc_parse_label_file(stored, name, {single_label});
    EXPECT_TRUE(read && read.whole);
    expect_same(doc_build_label_file(read.document, {single_label}), name);
    return read.document;
}

TEST(StoredDocuments, SheetOfAnOwnFormat)
{
    const TestFolder folder;
    const Document d = read_sample("elements.ds");
    EXPECT_EQ(d.doc_kind, 1);
    EXPECT_EQ(d.orientation, 270);
    EXPECT_EQ(d.zoom_percent, 150);

    const SheetFormat& f = d.format;
    EXPECT_EQ(f.code, "@@");
    EXPECT_EQ(f.name, "Etiketten für Gläser");
    EXPECT_EQ(f.sheet_width, 210);
    EXPECT_EQ(f.sheet_height, 297);
    EXPECT_EQ(f.left_offset, 10);
    EXPECT_EQ(f.top_offset, 12.25);
    EXPECT_EQ(f.columns, 2);
    EXPECT_EQ(f.rows, 1);
    EXPECT_EQ(f.label_width, 90);
    EXPECT_EQ(f.label_height, 60.5);
    EXPECT_EQ(f.pitch_x, 95);
    EXPECT_EQ(f.pitch_y, 70);
    EXPECT_EQ(f.shape_code, 6);
    EXPECT_EQ(f.surface_margin_x, 4);
    EXPECT_EQ(f.surface_margin_y, 6);

    ASSERT_EQ(d.work_area_count, 2);
    EXPECT_EQ(d.work_areas[0], (WorkArea{.extra = 2, .x = 1, .y = 2, .width = 300, .height = 200}));
    EXPECT_EQ(d.work_areas[1], (WorkArea{.extra = 0, .x = 30, .y = 40, .width = 50, .height = 60}));
    ASSERT_EQ(d.labels.size(), 2u);
    EXPECT_EQ(d.labels[0].work_area_kind, 0);
    EXPECT_FALSE(d.labels[0].work_area_in_force);
    EXPECT_EQ(d.labels[1].work_area_kind, 1);
    EXPECT_TRUE(d.labels[1].work_area_in_force);

    ASSERT_EQ(d.help_lines.size(), 2u);
    EXPECT_EQ(d.help_lines[0], (HelpLine{.color = 0xFF0000, .printed = true, .position = 10.5f, .length = 50}));
    EXPECT_EQ(d.help_lines[1], (HelpLine{.vertical = true, .color = 0x00FF00, .position = 3, .start = 4, .length = 5}));
    EXPECT_EQ(d.division, (RegisterDivision{.tabs = 12, .style = true, .letters = true}));
    EXPECT_EQ(d.guide_variant, 3);
    EXPECT_TRUE(d.guide_option);
    EXPECT_EQ(d.background.kind, LabelBackground::gradient);
    EXPECT_EQ(d.background.color, 0x112233u);
    EXPECT_EQ(d.background.second_color, 0x445566u);
    EXPECT_EQ(d.background.gradient_dir, 90);
    EXPECT_FALSE(d.background.printed);
    EXPECT_EQ(d.work_area_picture.file, "C:\\Bilder\\Holz.bmp");

    EXPECT_EQ(d.description.title, "Titel");
    EXPECT_EQ(d.description.author, "Autor");
    EXPECT_EQ(d.description.created, "24.12.2024");
    EXPECT_EQ(d.description.remark, "Bemerkung");
    EXPECT_EQ(d.description.further, "mehr");
    EXPECT_EQ(d.description.print_items, (std::array<uint16_t, 6>{1, 2, 3, 4, 5, 6}));
    EXPECT_TRUE(d.description.print_footer);
    EXPECT_EQ(d.database.path, "C:\\Daten\\Kunden.dbf");
    EXPECT_EQ(d.database.source_kind, 2);
    EXPECT_EQ(d.database.table_pick, 5);
    EXPECT_EQ(d.database.table, "Tabelle1");
    EXPECT_EQ(d.database.index_tag, 4);
}

TEST(StoredDocuments, TemplateOfASheetWithParts)
{
    const TestFolder folder;
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const Document d = read_sample("discs.dsv");
    EXPECT_EQ(d.format.code, "Cb");
    EXPECT_EQ(d.orientation, 90);
    EXPECT_EQ(d.zoom_percent, 200);
    EXPECT_EQ(d.division, (RegisterDivision{.tabs = 12, .style = true, .numbers = true}));
    EXPECT_EQ(d.guide_variant, -1);
    EXPECT_EQ(d.background.kind, LabelBackground::colour);
    EXPECT_EQ(d.background.color, 0x112233u);
    EXPECT_TRUE(d.background.printed);
    EXPECT_EQ(d.work_area_picture.color, 0x665544u);
    EXPECT_EQ(d.labels.at(0).elements.at(0).text, "links");
    EXPECT_EQ(d.labels.at(1).elements.at(0).text, "rechts");
    ASSERT_EQ(d.parts.size(), 4u);
    for (size_t part = 0; part < 4; ++part)
        EXPECT_EQ(d.parts[part].at(0).text, "Streifen " + std::to_string(part + 1));
}

TEST(StoredDocuments, BannerAsASingleLabel)
{
    const TestFolder folder;
    const Document d = read_sample("banner.ds1", true);
    EXPECT_TRUE(d.format.is_banner());
    EXPECT_EQ(d.zoom_percent, 999);
    EXPECT_EQ(d.banner_kind, 2);
    EXPECT_EQ(d.banner_pages, 3);
    EXPECT_EQ(d.background.kind, LabelBackground::picture);
    EXPECT_EQ(d.background.picture_file, "C:\\Bilder\\Holz.bmp");
    EXPECT_EQ(d.background.angle, 90);
    EXPECT_FALSE(d.background.printed);
    EXPECT_EQ(d.labels.at(0).elements.at(0).text, "Sommerfest");
}
