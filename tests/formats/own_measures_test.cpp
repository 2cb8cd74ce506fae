#include "formats/own_measures.h"

#include <gtest/gtest.h>

#include "formats/format_list.h"
#include "formats/format_record.h"
#include "formats/label_places.h"
#include "program_folder.h"

static OwnMeasures two_columns()
{
    OwnMeasures m;
    m.values = {210, 297, 50, 20, 0, 10, 10, 2, 5, 2, 0};
    return m;
}

TEST(OwnMeasures, LabelsMustLieOnTheirSheet)
{
    EXPECT_FALSE(fmt_find_wrong_measure(two_columns()));
    const struct {
        OwnMeasure measure;
        double right, wrong;
    } cases[] = {{own_sheet_width, 217, 217.1},
                 {own_sheet_height, 297, 297.1},
                 {own_sheet_height, 110, 4.9},
                 {own_label_width, 99, 100.1},
                 {own_label_height, 5, 4.9},
                 {own_left_offset, 0, -1},
                 {own_left_offset, 108, 161},
                 {own_columns, 3, 4},
                 {own_rows, 14, 0},
                 {own_gap_x, 100, 100.1},
                 {own_gap_y, 46.75, 46.8}};
    for (const auto& c : cases) {
        OwnMeasures m = two_columns();
        m[c.measure] = c.right;
        EXPECT_FALSE(fmt_find_wrong_measure(m)) << c.measure << " " << c.right;
        m[c.measure] = c.wrong;
        EXPECT_TRUE(fmt_find_wrong_measure(m)) << c.measure << " " << c.wrong;
    }
}

TEST(OwnMeasures, ReadyMadeSheetsCanBeTakenOverAndChanged)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    int count = 0;
    for (const FormatListItem& item : fmt_list_all_formats()) {
        const SheetFormat format = item.sheet_format();
        if (!ovl_lies_in_rows(format.code) || format.is_banner())
            continue;
        const OwnMeasureBounds as_large = {.most_sheet_width = format.sheet_width,
                                           .most_sheet_height = format.sheet_height};
        EXPECT_FALSE(fmt_find_wrong_measure(fmt_own_measures(format), as_large)) << format.name;
        ++count;
    }
    EXPECT_GT(count, 1000);
}

TEST(OwnMeasures, HoleLiesInItsLabel)
{
    OwnMeasures m = two_columns();
    m.shape_code = shape_ring;
    for (const auto& [diameter, right] : {std::pair(1.1, false), {1.2, true}, {50, true}, {50.1, false}}) {
        m[own_inner_diameter] = diameter;
        EXPECT_EQ(fmt_find_wrong_measure(m), right ? std::nullopt : std::optional(own_inner_diameter)) << diameter;
    }
    m.shape_code = shape_round;
    EXPECT_FALSE(fmt_find_wrong_measure(m));
}

TEST(OwnMeasures, WiderLabelsKeepTheirGap)
{
    SheetFormat format;
    fmt_set_own_measures(format, two_columns());
    OwnMeasures m = fmt_own_measures(format);
    m[own_label_width] = 60;
    fmt_set_own_measures(format, m);
    EXPECT_EQ(format.pitch_x, 62);
    EXPECT_EQ(format.pitch_y, 20);
}

TEST(OwnMeasures, SheetInUseOnlyGrows)
{
    OwnMeasureBounds bounds;
    bounds.least[own_label_width] = 50;
    OwnMeasures m = two_columns();
    EXPECT_FALSE(fmt_find_wrong_measure(m, bounds));
    m[own_label_width] = 49.9;
    EXPECT_EQ(fmt_find_wrong_measure(m, bounds), own_label_width);
    m[own_label_width] = 50;
    bounds.most_labels = static_cast<int>(m[own_columns] * m[own_rows]) - 1;  // more could not hold their elements
    EXPECT_EQ(fmt_find_wrong_measure(m, bounds), own_rows);
}
