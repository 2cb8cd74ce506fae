#include <gtest/gtest.h>

#include "fixed_font.h"
#include "geometry/element_size.h"
#include "geometry/turning.h"
#include "render/selection_marks.h"
#include "sample_label.h"

TEST(SpecialFields, AreTheOnlyOnesThatLookOtherThanTexts)
{
    const FixedFont font;
    const struct {
        const char* name;
        int width, height, angle;  // the last of 130 degrees
        size_t handles;
    } cases[] = {
        {"EAN13", 104, 91, 90, 0}, {"EAN8", 76, 71, 90, 0},  {"CODE39", 64, 44, 90, 0}, {"CODABAR", 64, 44, 90, 0},
        {"PDF417", 64, 32, 90, 1}, {"BILD", 64, 32, 90, 8},  {"NAME", 64, 32, 130, 1},  {"CODE", 64, 32, 130, 1},
        {"EAN", 64, 32, 130, 1},   {"EAN1", 64, 32, 130, 1}, {"PDF", 64, 32, 130, 1},
    };
    SampleLabel label;
    const ElementRecord element = element_at(ElementKind::db_field, 0, 0);
    label.document.elements() = {element};
    for (const auto& c : cases) {
        label.document.database.fields = {{c.name}};
        EXPECT_EQ(geo_get_element_size(label.scene(), element).cx, c.width) << c.name;
        EXPECT_EQ(geo_get_element_size(label.scene(), element).cy, c.height) << c.name;
        EXPECT_EQ(geo_possible_angle(label.document, element, 130), c.angle) << c.name;
        EXPECT_EQ(geo_get_handles(label.scene(), std::vector{0}).size(), c.handles) << c.name;
    }
}

TEST(SpecialFields, BarcodesHaveTheHandlesOfOrdinaryOnes)
{
    SampleLabel label;
    label.document.database.fields = {{"EAN13"}};
    ElementRecord code = element_at(ElementKind::db_field, 0, 0);
    code.box_width = 140, code.box_height = 90;
    ElementRecord ordinary = code;
    ordinary.kind = ElementKind::barcode, ordinary.size_kept = 1;
    label.document.elements() = {code, ordinary};
    const std::vector<Handle> handles = geo_get_handles(label.scene(), std::vector{0}),
                              wanted = geo_get_handles(label.scene(), std::vector{1});
    ASSERT_EQ(handles.size(), 2u);
    for (size_t i = 0; i < handles.size(); ++i) {
        EXPECT_EQ(handles[i].side_x, wanted[i].side_x);
        EXPECT_EQ(handles[i].side_y, wanted[i].side_y);
    }
}

TEST(SpecialFields, PicturesAreSizedByTheirBoxHoweverTheyFillIt)
{
    SampleLabel label;
    label.document.database.fields = {{"BILD"}};
    ElementRecord keeps_proportions = element_at(ElementKind::db_field, 0, 0);
    keeps_proportions.sub_kind = 1;
    label.document.elements() = {keeps_proportions};
    const std::vector<Handle> handles = geo_get_handles(label.scene(), std::vector{0});
    ASSERT_EQ(8u, handles.size());
    EXPECT_EQ(Handle::box_side, handles.back().role);
}
