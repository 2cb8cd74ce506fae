#include <gtest/gtest.h>

#include "doc/help_lines.h"
#include "files/archive.h"
#include "files/archive_file.h"
#include "files/catalogue.h"
#include "files/element_library.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "print/adjustment_table.h"
#include "print/feed_adjustment.h"
#include "print_jobs/job_files.h"
#include "program.h"
#include "samples.h"
#include "support/paths.h"
#include "text/char_color_presets.h"

class StoredFiles : public testing::Test {
protected:
    // Puts a sample where the program looks for it.
    std::string put(const std::string& name, const std::string& place)
    {
        const std::string path = folder / place;
        create_folders(app_get_folder(path));
        EXPECT_TRUE(write_file(path, sample(name)));
        return path;
    }

    TestFolder folder;
    Answers answers;
};

TEST_F(StoredFiles, Archive)
{
    const Bytes stored = sample("archive.zds");
    const auto label = xchg_read_archive(nullptr, put("archive.zds", "Garten.zds"), folder / "Ziel");
    ASSERT_EQ(label, folder / "Ziel\\Garten.ds1");
    EXPECT_EQ(read_file(folder / "Ziel\\Garten_ds1\\Rose.bmp"), Bytes({'R', 'o', 's', 'e'}));

    ArchiveWriter again;
    const auto entries = archive_entries(stored);
    ASSERT_EQ(entries->size(), 2u);
    EXPECT_EQ(entries->at(0).name, "C:\\Etiketten\\Garten.ds1");
    EXPECT_EQ(entries->at(1).name, "C:\\Etiketten\\Rose.bmp");
    for (const ArchiveEntry& entry : *entries)
        again.add(entry.name, archive_unpack(entry).value());
    expect_same(again.take(), "archive.zds");
}

TEST_F(StoredFiles, Catalogue)
{
    const auto catalogue = cat_read_catalogue(put("catalogue.kds", "alt.kds"));
    ASSERT_EQ(catalogue->size(), 2u);
    const CatalogueEntry& entry = catalogue->front();
    EXPECT_EQ(entry.catalogue, "C:\\Kataloge\\katalog.kds");
    EXPECT_EQ(entry.title1, "Honig");
    EXPECT_EQ(entry.title2, "Ernte 2024");
    EXPECT_EQ(entry.ranking, "1a");
    EXPECT_EQ(entry.location, "Regal 3");
    EXPECT_EQ(entry.lent_to, "Frau Müller");
    EXPECT_EQ(entry.author, "Imker");
    EXPECT_EQ(entry.label_file, "C:\\Etiketten\\Honig.ds1");
    EXPECT_EQ(entry.remarks, "erste Zeile\nzweite Zeile");
    EXPECT_EQ(catalogue->back().title1, "Wein");
    ASSERT_TRUE(cat_write_catalogue(folder / "neu.kds", *catalogue));
    expect_same(read_file(folder / "neu.kds").value(), "catalogue.kds");
}

TEST_F(StoredFiles, ElementLibrary)
{
    const auto elements = cat_read_element_library(put("elements.lib", "alt.lib"));
    ASSERT_EQ(elements->size(), 2u);
    EXPECT_EQ(elements->front().text, "Gruß");
    EXPECT_EQ(elements->back().kind, ElementKind::shape);
    ASSERT_TRUE(cat_add_to_library(folder / "neu.lib", *elements));
    expect_same(read_file(folder / "neu.lib").value(), "elements.lib");
}

TEST_F(StoredFiles, OwnFormats)
{
    const auto formats = fmt_read_own_formats(put("own-formats.vur", "alt.vur"));
    ASSERT_EQ(formats->size(), 2u);
    const FormatRecord& f = formats->front();
    EXPECT_EQ(f.code, "@@");
    EXPECT_EQ(f.number, 1);
    EXPECT_EQ(f.name, "Marke Gläser");
    EXPECT_EQ(f.brand, "Marke");
    EXPECT_EQ(f.article_number, "A-4711");
    EXPECT_EQ(f.description, "Gläser");
    EXPECT_EQ(f.category, 14);
    EXPECT_EQ(f.paper_code, 8);
    EXPECT_EQ(f.shape_code, 6);
    EXPECT_EQ(f.orientation, 90);
    EXPECT_EQ(f.corner_style, 4);
    EXPECT_EQ(f.inner_diameter, 41);
    EXPECT_EQ(f.hole_diameter, 15);
    EXPECT_TRUE(f.hide_sheet_panel);
    EXPECT_EQ(f.zoom_command, 1530);
    EXPECT_EQ(f.max_zoom, 400);
    EXPECT_EQ(f.turn, -90);
    EXPECT_EQ(f.sheet_width, 297);
    EXPECT_EQ(f.sheet_height, 420);
    EXPECT_EQ(f.columns, 2);
    EXPECT_EQ(f.rows, 3);
    EXPECT_EQ(f.label_width, 90.5);
    EXPECT_EQ(f.label_height, 60.25);
    EXPECT_EQ(f.left_offset, 10.75);
    EXPECT_EQ(f.top_offset, 12.5);
    EXPECT_EQ(f.pitch_x, 95);
    EXPECT_EQ(f.pitch_y, 70);
    EXPECT_EQ(formats->back().turn, 0);
    ASSERT_TRUE(fmt_write_own_formats(folder / "neu.vur", *formats));
    expect_same(read_file(folder / "neu.vur").value(), "own-formats.vur");
}

static void expect_note(const JobNote& note)
{
    EXPECT_EQ(note.date, "24.12.2024");
    EXPECT_EQ(note.user, "Frau Müller");
    EXPECT_EQ(note.remark, "jeden Montag");
}

TEST_F(StoredFiles, JobOfLabels)
{
    put("labels.drk", "Druckauftrag\\Montag.drk");
    const auto job = prt_read_job_file("Montag");
    ASSERT_TRUE(job);
    expect_note(job->note);
    EXPECT_EQ(job->format, "Cb");
    ASSERT_EQ(job->rows.size(), 2u);
    const LabelJob::Row& row = job->rows[0];
    EXPECT_EQ(row.design, 7);
    EXPECT_EQ(row.path, "C:\\Etiketten\\Honig.ds1");
    EXPECT_EQ(row.copies, 12);
    EXPECT_EQ(row.back, "D:\\hinten\\Preis.ds1");
    EXPECT_EQ(row.label, "Honig, 2. Etikett");
    EXPECT_EQ(app_get_file_name(job->rows[1].path), "Wein.ds");
    expect_same(prt_build_job_file(*job), "labels.drk");
}

TEST_F(StoredFiles, JobOfRecords)
{
    put("records.dba", "DB_Druckauftrag\\Montag.dba");
    const auto job = prt_read_db_job_file("Montag");
    ASSERT_TRUE(job);
    expect_note(job->note);
    EXPECT_EQ(job->format, "@@");
    EXPECT_EQ(job->label_file, "C:\\Etiketten\\Gast.ds");
    EXPECT_EQ(job->table_file, "D:\\Daten\\Gaeste.dbf");
    EXPECT_EQ(job->label, 4);
    ASSERT_EQ(job->records.size(), 2u);
    EXPECT_EQ(job->records[0].record, 70001);
    EXPECT_EQ(job->records[0].copies, 12);
    EXPECT_EQ(job->records[0].back, "D:\\hinten\\Preis.ds1");
    EXPECT_EQ(job->records[1].record, 5);
    expect_same(prt_build_job_file(*job), "records.dba");
}

static void expect_feed(const SheetFormat& format, const FeedAdjustment& stored)
{
    const auto feed = prt_find_feed_adjustment("Büro", format);
    ASSERT_TRUE(feed) << format.code;
    EXPECT_EQ(feed->first.x, stored.first.x);
    EXPECT_EQ(feed->first.y, stored.first.y);
    EXPECT_EQ(feed->last.x, stored.last.x);
    EXPECT_EQ(feed->last.y, stored.last.y);
    EXPECT_TRUE(prt_save_feed_adjustment("Büro", format, *feed));
}

TEST_F(StoredFiles, AdjustedPrinters)
{
    const std::string printers = put("printers.lib", "zordrgb.lib"), feed = put("feed.lib", "ZORVERRGB1.lib"),
                      own_feed = put("feed-own.lib", "eZORVERRGB1.lib");
    const PointMm offset = prt_lookup_printer_adjustment("Büro")->offset;
    EXPECT_EQ(offset.x, 3.5);
    EXPECT_EQ(offset.y, -4.25);
    EXPECT_EQ(prt_lookup_printer_adjustment("Empfang")->offset.x, 1.5);
    SheetFormat discs, own;
    discs.code = "Cb";
    own.code = "@@", own.name = "Marke Gläser";
    expect_feed(discs, {{0.25, 0.5}, {0.75, -1}});
    expect_feed(own, {{1.25, 1.5}, {1.75, -2}});

    ASSERT_TRUE(prt_save_printer_adjustment("Büro", offset));
    expect_same(read_file(printers).value(), "printers.lib");
    expect_same(read_file(feed).value(), "feed.lib");
    expect_same(read_file(own_feed).value(), "feed-own.lib");
}

TEST_F(StoredFiles, PresetsOfHelpLines)
{
    put("help-lines.vgh", "Hilfslinien\\Kreuz.vgh");
    Document d;
    d.format.code = "@@", d.format.surface_margin_x = 4, d.format.surface_margin_y = 6;
    d.orientation = 90;
    EXPECT_EQ(view_list_help_line_presets(d.format), std::vector<std::string>({"Kreuz"}));
    ASSERT_TRUE(view_read_help_line_preset("Kreuz", d));
    ASSERT_EQ(d.help_lines.size(), 2u);
    EXPECT_EQ(d.help_lines[0],
              (HelpLine{.color = 0xFF0000, .printed = true, .position = 10.5f, .start = 1, .length = 50}));
    EXPECT_EQ(d.help_lines[1], (HelpLine{.vertical = true, .color = 0x00FF00, .position = 3, .start = 4, .length = 5}));
    ASSERT_EQ(view_write_help_line_preset(nullptr, "neu", d), PresetSaved::yes);
    expect_same(read_file(folder / "Hilfslinien\\neu.vgh").value(), "help-lines.vgh");
}

TEST_F(StoredFiles, ColoursOfLetters)
{
    put("letters.@ol", "char_col\\Regenbogen.@ol");
    const auto colors = text_load_char_colors("Regenbogen");
    ASSERT_TRUE(colors);
    EXPECT_EQ(colors->at('A'), 0x41C445u);
    ASSERT_TRUE(text_save_char_colors("neu", *colors));
    expect_same(read_file(folder / "char_col\\neu.@ol").value(), "letters.@ol");
}
