#include "picture/cutouts.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "app/commands.h"
#include "canvas/gestures.h"
#include "canvas/selecting.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/small_picture.h"
#include "geometry/turning.h"
#include "open_label.h"
#include "render/element_drawer.h"
#include "strings_main.h"
#include "support/text.h"
#include "ui/command_numbers.h"

static ElementRecord picture_at(int left, int top, int width, int height)  // label units
{
    ElementRecord picture;
    picture.kind = ElementKind::picture;
    picture.left = static_cast<int16_t>(left);
    picture.top = static_cast<int16_t>(top);
    picture.box_width = static_cast<int16_t>(width * 3.125);
    picture.box_height = static_cast<int16_t>(height * 3.125);
    picture.size_kept = 1;
    picture.source = "Logo.png";
    return picture;
}

static ElementRecord shape_over(ShapeForm form, LabelPoint first, LabelPoint second)
{
    ElementRecord shape;
    shape.kind = ElementKind::shape;
    ShapeCode{form, fill_none}.put_into(shape);
    shape.set_ends(first, second);
    return shape;
}

static std::array<int, 4> box_of(const ElementRecord& e) { return {e.left, e.top, e.box_width, e.box_height}; }

TEST(CutPicture, KeepsWhatTheShapeCovers)
{
    struct {
        const char* what;
        ElementRecord shape;
        std::array<int, 4> box;
        int cut_shape;
    } cases[] = {
        {"inside", shape_over(form_rectangle, {30, 40}, {60, 80}), {30, 40, 30, 40}, 1},
        {"drawn from the lower right", shape_over(form_circle, {60, 70}, {30, 40}), {30, 40, 30, 30}, 2},
        {"beyond all edges", shape_over(form_ellipse, {0, 0}, {500, 500}), {20, 20, 160, 80}, 2},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const ElementRecord whole = picture_at(20, 20, 160, 80);
        ElementRecord picture = whole;
        ASSERT_TRUE(shape_crop_picture({}, picture, c.shape));
        EXPECT_EQ(picture.kind, ElementKind::cut_picture);
        EXPECT_EQ(box_of(picture), c.box);
        EXPECT_EQ(picture.cut_shape, c.cut_shape);
        EXPECT_EQ(box_of(shape_uncut_picture(picture)), box_of(whole));
        EXPECT_EQ(shape_uncut_picture(picture).pic_width, whole.box_width) << "which it has when it is turned";
    }
}

TEST(CutPicture, CanBeCutAgainFromTheWhole)
{
    ElementRecord picture = picture_at(20, 20, 160, 80);
    ASSERT_TRUE(shape_crop_picture({}, picture, shape_over(form_rectangle, {30, 30}, {40, 40})));
    ASSERT_TRUE(shape_crop_picture({}, picture, shape_over(form_rectangle, {100, 50}, {120, 60})));
    EXPECT_EQ(box_of(picture), (std::array{100, 50, 20, 10}));
}

TEST(CutPicture, RefusesWithoutChange)
{
    ElementRecord turned = picture_at(20, 20, 160, 80);
    turned.angle = 90;
    EXPECT_FALSE(shape_crop_picture({}, turned, shape_over(form_rectangle, {30, 40}, {60, 80})));
    ElementRecord beside = picture_at(20, 20, 160, 80);
    EXPECT_FALSE(shape_crop_picture({}, beside, shape_over(form_rectangle, {200, 40}, {260, 80})));
    ElementRecord polygon;
    polygon.left = 200, polygon.top = 40;
    polygon.points.set({{0, 0}, {60, 0}, {30, 40}, {0, 0}});
    EXPECT_FALSE(shape_cut_out_picture(beside, polygon));
    EXPECT_EQ(beside, picture_at(20, 20, 160, 80));
}

TEST(CutPicture, OutlineBringsNothingBackThatWasCroppedAway)
{
    for (const bool is_freed : {false, true}) {
        ElementRecord picture = picture_at(20, 20, 160, 80);
        picture.bitmap = DibDraft(160, 80, 24).finish();
        ASSERT_TRUE(shape_crop_picture({}, picture, shape_over(form_rectangle, {60, 40}, {100, 80})));
        if (is_freed)
            picture = shape_cropped_picture(picture);
        ElementRecord triangle;
        triangle.move_to({50, 20});
        triangle.points.set({{0, 40}, {40, 0}, {40, 40}, {0, 40}});
        ASSERT_TRUE(shape_cut_out_picture(picture, triangle));
        EXPECT_EQ(box_of(picture), (std::array{60, 40, 30, 20}));
        EXPECT_EQ(*picture.points, (std::vector<LabelPoint>{{0, 10}, {10, 0}, {30, 0}, {30, 20}, {0, 20}, {0, 10}}));
    }
}

static Dib checked_photo()  // every part of it looks different
{
    DibDraft photo(160, 80, 24);
    for (int y = 0; y < 80; ++y)
        for (int x = 0; x < 160; ++x)
            photo.set(x, y, (x / 20 + y / 20) % 2 ? x << 16 | y << 8 : 0x80);
    return photo.finish();
}

static ElementRecord polygon_beyond_its_edge()
{
    ElementRecord polygon;
    polygon.kind = ElementKind::polygon;
    polygon.move_to({70, 10});
    polygon.points.set({{0, 0}, {60, 20}, {20, 90}, {0, 0}});
    return polygon;
}

TEST(CutPicture, LooksTheSameAsAPictureThatTurnsByAnyAngle)
{
    Document document;
    document.format.label_width = document.format.label_height = 100;
    const View view = geo_unit_view(document);
    constexpr int a_pixel_aside = 90;
    const auto paint = [&](const ElementRecord& picture) {
        return SmallPicture::paint(350, 350, [&](HDC dc) { draw_element(dc, {document, view}, {}, picture); });
    };
    for (const ShapeForm form : {form_rectangle, form_ellipse, form_freehand})
        for (const int angle : {0, 90, 180, 270})
            for (const bool mirrored : {false, true}) {
                SCOPED_TRACE(testing::Message() << form << " at " << angle << (mirrored ? " mirrored" : ""));
                ElementRecord whole = angle % 180 ? picture_at(60, 20, 80, 160) : picture_at(60, 20, 160, 80);
                whole.angle = angle, whole.bitmap = checked_photo();
                whole.set_style(style_mirrored, mirrored);
                ElementRecord cut = whole;
                View seen = view;
                seen.orientation = angle;
                if (form == form_freehand)
                    ASSERT_TRUE(shape_cut_out_picture(cut, polygon_beyond_its_edge()));
                else
                    ASSERT_TRUE(shape_crop_picture(seen, cut, shape_over(form, {70, 30}, {130, 90})));
                const ElementRecord cropped = shape_cropped_picture(cut);
                EXPECT_LE(paint(cropped).difference(paint(cut)), a_pixel_aside);
                EXPECT_LE(paint(shape_uncut_picture(cropped)).difference(paint(whole)), a_pixel_aside);
                ASSERT_TRUE(geo_turn_element({document, view}, cut, 30, Pivot::middle));
                EXPECT_EQ(cut.angle, 30);
                ASSERT_TRUE(geo_turn_element({document, view}, cut, angle, Pivot::middle));
                EXPECT_LE(paint(cut).difference(paint(cropped)), a_pixel_aside);
            }
}

static bool operator==(POINT a, POINT b) { return a.x == b.x && a.y == b.y; }

TEST(CutPicture, PolygonShowsItAsItWasSeen)
{
    const Document document;
    const Scene scene = {document, geo_unit_view(document)};
    for (const int polygon_angle : {0, 90, 180, 270})
        for (const int picture_angle : {0, 90, 180, 270})
            for (const int mirrored : {0, 1, 2, 3}) {
                SCOPED_TRACE(testing::Message() << polygon_angle << " over " << picture_angle << ", " << mirrored);
                ElementRecord polygon;
                polygon.kind = ElementKind::polygon;
                polygon.left = 30, polygon.top = 40;
                polygon.angle = static_cast<int16_t>(polygon_angle);
                polygon.set_style(style_mirrored, mirrored & 1);
                polygon.set_style(style_transparent, true);  // of its gradient
                polygon.points.set({{0, 0}, {20, 0}, {5, 30}, {0, 0}});
                ElementRecord picture = picture_at(20, 20, 160, 80);
                picture.angle = static_cast<int16_t>(picture_angle);
                picture.set_style(style_mirrored, mirrored & 2);

                ElementRecord cutout = picture;
                ASSERT_TRUE(shape_cut_out_picture(cutout, polygon));
                EXPECT_EQ(cutout.kind, ElementKind::polygon_picture);
                EXPECT_EQ(cutout.source, "Logo.png");
                EXPECT_EQ(cutout.angle, picture.angle);
                EXPECT_EQ(cutout.style_flags, picture.style_flags);
                EXPECT_EQ(geo_get_polygon_points(scene, cutout), geo_get_polygon_points(scene, polygon));
                EXPECT_EQ(box_of(shape_uncut_picture(cutout)), box_of(picture));
            }
}

class CutOutCommand : public OpenLabel {};

static void click_triangle()
{
    const GesturePtr outline = begin_drawing(ToolMode::polygon_by_clicks, {30, 30});
    for (const POINT corner : {POINT{90, 30}, POINT{60, 70}, POINT{30, 30}})
        outline->press_again(corner);
    outline->finish();
}

TEST_F(CutOutCommand, ShapeOverAPictureCutsIt)
{
    select(shape_over(form_rectangle, {30, 40}, {60, 80}));
    select(picture_at(20, 20, 160, 80));
    app_run_command(157);
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].kind, ElementKind::cut_picture);
    undo_step_back();
    EXPECT_EQ(elements().size(), 2u);
}

TEST_F(CutOutCommand, PictureAloneWaitsForItsOutline)
{
    select(picture_at(20, 20, 160, 80));
    app_run_command(157);
    EXPECT_EQ(g_canvas.tool.mode, ToolMode::polygon_by_clicks);
    click_triangle();
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].kind, ElementKind::polygon_picture);

    app_run_command(157);  // whole again, and waits once more
    EXPECT_EQ(elements()[0].kind, ElementKind::picture);
}

TEST_F(CutOutCommand, TellsWhatItNeeds)
{
    select(shape_over(form_rectangle, {30, 40}, {60, 80}));
    app_run_command(157);
    select(shape_over(form_rectangle, {30, 40}, {60, 80}));
    app_run_command(157);
    EXPECT_EQ(user.told.size(), 2u);
    EXPECT_EQ(elements().size(), 2u);
}

TEST_F(CutOutCommand, RefusesAtOnceWhatCannotBeCut)
{
    constexpr int never = txt::diese_funktion_wird_fuer_dieses_32508,
                  turned = txt::gedrehtes_bild_laesst_sich_nicht_zuschneiden;
    struct {
        const char* what;
        ElementKind kind;
        int angle;
        bool refuses_outline;
        int reason;
    } cases[] = {
        {"the Euro sign has no file", ElementKind::symbol, 0, true, never},
        {"nor has a code", ElementKind::pdf417, 0, true, never},
        {"polygons know quarter turns only", ElementKind::picture, 30, true, turned},
        {"boxes none", ElementKind::picture, 90, false, turned},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ElementRecord picture = picture_at(20, 20, 160, 80);
        picture.kind = c.kind;
        picture.angle = static_cast<int16_t>(c.angle);
        for (const int command : {command_cut_out_picture, command_crop_picture}) {
            if (command == command_cut_out_picture && !c.refuses_outline)
                continue;
            elements() = {picture};
            canvas_select({0});
            user.told.clear();
            app_run_command(command);
            EXPECT_EQ(user.told, std::vector{ui_string(c.reason)});
            EXPECT_EQ(g_canvas.tool.mode, ToolMode::select);
            EXPECT_EQ(elements()[0], picture);
        }
    }
}

TEST_F(CutOutCommand, OutlineHasHandlesAlsoAfterAStar)
{
    g_next_shape.set_style(style_no_point_handles, true);
    select(picture_at(20, 20, 160, 80));
    app_run_command(157);
    click_triangle();
    EXPECT_FALSE(elements().at(0).has_style(style_no_point_handles));
}
