#include <gtest/gtest.h>

#include <functional>

#include "doc/banner.h"
#include "doc/recent_files.h"
#include "formats/format_lookup.h"
#include "formats/own_formats.h"
#include "formats/recent_formats.h"
#include "overlays/envelope_aids.h"
#include "print/adjustment_table.h"
#include "print/paper_panel.h"
#include "program.h"
#include "samples.h"
#include "support/settings.h"

// Settings files as the program left them on a computer. What is kept once more as it was read leaves them as they are.
class StoredSettings : public testing::Test {
protected:
    StoredSettings()
    {
        for (const char* name : {"settings.ini", "own-measures.ini"})
            EXPECT_TRUE(write_file(place_of(name), sample(name)));
    }
    ~StoredSettings() override
    {
        for (const char* name : {"settings.ini", "own-measures.ini"})
            expect_same(read_file(place_of(name)).value(), name);
    }
    static std::string place_of(const std::string& name)
    {
        return ini_path(name == "settings.ini" ? program_ini : "zorform.ini");
    }

    TestFolder folder;
};

TEST_F(StoredSettings, Envelopes)
{
    SheetFormat envelope;
    envelope.code = "U1", envelope.name = "Kuvert DIN lang";
    envelope.category = category_envelope, envelope.group = format_group_envelope;
    envelope.sheet_width = 220, envelope.sheet_height = 110;
    const EnvelopeFeed feed = paper_panel_options(envelope).envelope;
    EXPECT_EQ(feed.placement, SheetPlacement::right);
    EXPECT_TRUE(feed.turned);
    paper_panel_keep_feed(envelope, feed);

    const AddressFrame frame = fmt_load_address_position(envelope);
    EXPECT_EQ(frame, (AddressFrame{.shown = false, .x = 21, .y = 32, .width_mm = 83, .height_mm = 44}));
    fmt_save_address_position(envelope, frame);
}

TEST_F(StoredSettings, BackSidesAndBanners)
{
    const PointMm offset = prt_back_side_offset("Büro");
    EXPECT_EQ(offset.x, 1.5);
    EXPECT_EQ(offset.y, -2.5);
    prt_save_back_side_offset("Büro", offset);
    EXPECT_EQ(fmt_last_banner().direction, BannerDirection::down);
    EXPECT_EQ(fmt_last_banner().pages, 5);
}

TEST_F(StoredSettings, WhatWasUsedLast)
{
    EXPECT_EQ(doc_recent_files()[0], "C:\\Etiketten\\Honig.ds1");
    EXPECT_EQ(doc_recent_files()[1], "C:\\Etiketten\\Wein.ds1");
    EXPECT_EQ(fmt_load_recent_formats(), std::vector<std::string>({"U1", "Cb"}));
}

TEST_F(StoredSettings, MeasuresOfOwnFormats)
{
    SheetFormat format;
    format.name = "Etiketten für Gläser";
    fmt_read_own_shape(format);
    EXPECT_EQ(format.corner_style, 4);
    EXPECT_EQ(format.inner_diameter, 41.5);
    EXPECT_EQ(format.hole_diameter, 15.5);
}
