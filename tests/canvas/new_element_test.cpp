#include <gtest/gtest.h>

#include <string_view>

#include "canvas/label_picture.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/text_input.h"
#include "geometry/label_shape.h"
#include "geometry/sample_label.h"
#include "picture/shapes.h"
#include "support/measure.h"
#include "text/new_text.h"
#include "work_surface.h"

constexpr COLORREF black = RGB(0, 0, 0), white = RGB(255, 255, 255), red = RGB(255, 0, 0);

static ElementRecord band(COLORREF color)
{
    ElementRecord shape = element_at(ElementKind::shape, 0, 0);
    ShapeCode{form_rectangle, fill_color}.put_into(shape);
    shape.set_ends({20, 20}, {220, 80});
    shape.color = color;
    shape.set_pen_color(color);
    shape.set_pen_width(1);
    shape_update_line_bounds(shape);
    return shape;
}

static void become_disc(int diameter_mm)
{
    SheetFormat& format = g_open.document.format;
    format.shape_code = shape_round;
    format.label_width = format.label_height = diameter_mm;
    geo_apply_label_size(g_open.document, g_open.view);
}

TEST(NewTexts, CanBeSeenWhereverTheyBegin)
{
    const struct {
        COLORREF last, band, on_band, below;
    } rows[] = {{white, red, white, black}, {black, black, white, black}, {red, white, red, red}};
    for (const auto& row : rows) {
        WorkSurface surface;
        surface.elements().push_back(band(row.band));
        g_text_color = row.last;
        surface.click({40, 25});
        canvas_type_character('7');
        ASSERT_EQ(surface.elements().size(), 2U);
        EXPECT_EQ(surface.elements()[1].color, row.on_band);
        surface.click({40, 9});  // the letters reach the band
        canvas_type_character('M');
        ASSERT_EQ(surface.elements().size(), 3U);
        EXPECT_EQ(surface.elements()[2].color, row.below);
    }
    g_text_color = black;
}

// Below a large name the caret is still as high as that, and begins on its letters.
TEST(NewTexts, StayBlackOnTheLettersOfAnother)
{
    WorkSurface surface;
    ElementRecord name = element_at(ElementKind::text, 0, 0);
    name.text = "M", name.weight = FW_BLACK, name.set_letter_height(-700);
    surface.add(name);
    for (int x = 5; x < 200; x += 10) {
        ElementRecord line = element_at(ElementKind::text, x, 100);
        canvas_keep_visible(line);
        EXPECT_EQ(line.color, black) << x;
    }
}

TEST(NewTexts, StandOnTheirDiscAlsoBelowAPicture)
{
    WorkSurface surface;
    become_disc(30);
    surface.add(element_at(ElementKind::picture, 15, 15, 200, 200));
    Elements number = {element_at(ElementKind::text, 0, 0)};
    number[0].text = "1", number[0].font_height = -50;
    canvas_place_new_element(number[0]);
    const Elements placed = number;
    geo_leave_cut_corner(g_open.scene(), number);
    EXPECT_EQ(number, placed);
}

TEST(NewPictures, CanBeToldApartOnADiscToo)
{
    WorkSurface surface;
    become_disc(40);
    ElementRecord first = element_at(ElementKind::picture, 0, 0, 250, 250), second = first;  // dots
    canvas_place_new_element(first);
    surface.elements().push_back(first);
    canvas_place_new_element(second);
    EXPECT_FALSE(canvas_covers_twin(second));
}

TEST(NewTexts, StandWhereAFirstOneIsTypedThenBelowItAndNeverOnOthers)
{
    for (const int orientation : {0, 90, 180, 270}) {
        WorkSurface surface(orientation, 0.5);
        ElementRecord date = text_new_element("31.12.2026"), code = element_at(ElementKind::barcode, 0, 0, 40, 20);
        Elements first = {date, code};
        for (ElementRecord& element : first)
            canvas_place_new_element(element);
        canvas_type_character('H');
        EXPECT_NEAR(first[0].left, surface.elements()[0].left, 1) << orientation;
        EXPECT_NEAR(first[0].top, surface.elements()[0].top, 1) << orientation;
        surface.elements().push_back(first[1]);
        EXPECT_NEAR(surface.box(1).left, surface.box(0).left, 2) << orientation;
        EXPECT_NEAR(surface.box(1).top, surface.box(0).top, 2) << orientation;
        surface.elements().pop_back();
        canvas_set_tool(ToolMode::select);
        canvas_place_new_element(date);
        surface.elements().push_back(date);
        EXPECT_NEAR(surface.box(1).left, surface.box(0).left, 2) << orientation;
        EXPECT_NEAR(surface.box(1).top, surface.box(0).bottom, 4) << orientation;
    }
    WorkSurface surface;
    ElementRecord words = element_at(ElementKind::text_box, 0, 40, 378, 180), number = text_new_element("1001");
    surface.add(words);
    canvas_place_new_element(number);
    surface.elements().push_back(number);
    EXPECT_LE(surface.box(1).bottom, surface.box(0).top) << "only there is room";

    ElementRecord wide = element_at(ElementKind::barcode, 0, 0, 350, 20);
    surface.elements().clear();
    canvas_place_new_element(wide);
    EXPECT_EQ(wide.left, (g_open.view.shown_width_px() - 350) / 2);
}

TEST(NewTexts, StandBesideALogoButOnAPhotoThatLeavesNoOtherPlace)
{
    const struct {
        const char* picture;
        SIZE dots;
        int state;
        bool is_ground;
    } rows[] = {{"logo", {600, 300}, 0, false},
                {"photo", {1170, 700}, 0, true},
                {"background", {600, 300}, state_background, true}};
    for (const auto& row : rows) {
        WorkSurface surface;
        ElementRecord picture = element_at(ElementKind::picture, 2, 2, row.dots.cx, row.dots.cy);
        picture.set_state(row.state, true);
        surface.add(picture);
        ElementRecord number = text_new_element("1001");
        canvas_place_new_element(number);
        surface.elements().push_back(number);
        const RECT box = surface.box(1), below = surface.box(0);
        RECT common;
        EXPECT_EQ(IntersectRect(&common, &box, &below) != 0, row.is_ground) << row.picture;
    }
}

TEST(NewBarcodes, KeepOffTheTypedTextAlsoWhereOnlyAboveItIsRoom)
{
    WorkSurface surface;
    surface.click({150, 180});
    canvas_type_character('M');
    ElementRecord code = element_at(ElementKind::barcode, 0, 0, 200, 100);
    EXPECT_TRUE(canvas_place_new_element(code));
    surface.elements().push_back(code);
    EXPECT_LE(surface.box(1).bottom, surface.box(0).top);
}

TEST(NewTexts, BeginWherePrintersReachAlsoOnSheetsWithoutMargins)
{
    for (const double margin : {0.0, 12.0}) {
        WorkSurface surface;
        SheetFormat& format = g_open.document.format;
        format.paper_code = DMPAPER_A4;
        format.label_width = 52.5, format.label_height = 29.7;
        format.left_offset = format.top_offset = margin;
        geo_apply_label_size(g_open.document, g_open.view);
        canvas_type_character('H');
        constexpr double unprinted_mm = 4.3;
        EXPECT_GE(surface.box(0).left + mm_to_units(margin), mm_to_units(unprinted_mm));
        EXPECT_GE(surface.box(0).top + mm_to_units(margin), mm_to_units(unprinted_mm));
        EXPECT_LE(surface.box(0).top, mm_to_units(margin ? 3 : 5)) << "no more room is lost than needed";
    }
}

TEST(NewTexts, BelowALineThatHasMovedBackKeepItThere)
{
    WorkSurface surface;
    surface.click({g_open.view.shown_width_px() - 40, 20});
    for (const char letter : std::string_view("Ruderboot"))
        canvas_type_character(letter);
    const LONG start = surface.box(0).left;
    ElementRecord number = text_new_element("Nr. 1");
    canvas_place_new_element(number);
    EXPECT_TRUE(canvas_insert_element(number));
    ASSERT_EQ(surface.box(1).left, start);
    canvas_select({0});
    canvas_type_character('R');
    EXPECT_EQ(surface.box(0).left, start);
}
