// What the picture editor does to a picture, without its windows.
#include <gtest/gtest.h>

#include "kits/imaging/dib_transform.h"
#include "paint/edit_picture.h"
#include "paint/paint_tools.h"
#include "paint/picture_view.h"

constexpr COLORREF white = RGB(255, 255, 255), red = RGB(255, 0, 0), blue = RGB(0, 0, 255);

static Dib plain(int width, int height, COLORREF color, int bits_per_pixel = 24)
{
    DibDraft draft(width, height, bits_per_pixel);
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            draft.set(x, y, draft.nearest(color));
    return draft.finish();
}

static Dib with_pixel(const Dib& dib, int x, int y, COLORREF color)
{
    DibDraft draft(dib);
    draft.set(x, y, draft.nearest(color));
    return draft.finish();
}

// White with a red square of 2 x 2 in its upper left corner, which is selected.
static EditedPicture with_selected_square(int bits_per_pixel = 24)
{
    EditedPicture picture = {.dib = plain(10, 8, white, bits_per_pixel)};
    picture.selection = Region::rectangle({0, 0, 2, 2});
    picture.dib = pic_paste_region(picture.dib, picture.selection, plain(2, 2, red, bits_per_pixel));
    return picture;
}

static std::string seen(const Dib& dib)
{
    std::string text;
    for (int y = 0; y < dib.height(); y++, text += '\n')
        for (int x = 0; x < dib.width(); x++)
            text += dib.color(x, y) == white ? '.' : dib.color(x, y) == red ? 'r' : dib.color(x, y) == blue ? 'b' : '?';
    return text;
}

TEST(Region, HasShapeAndPlace)
{
    const Region ellipse = Region::ellipse({0, 0, 101, 51});
    EXPECT_TRUE(ellipse.contains({50, 25}));
    EXPECT_FALSE(ellipse.contains({2, 2})) << "its corners are free";
    EXPECT_TRUE(ellipse.moved(-50, 7).contains({2, 32}));
    const RECT left = ellipse.within(plain(30, 200, white)).box();
    EXPECT_EQ(30, left.right);
    EXPECT_FALSE(ellipse.moved(300, 0).within(plain(30, 200, white)));
    const RECT twice = [&] {
        RECT box;
        GetRgnBox(Region::rectangle({1, 2, 3, 4}).scaled(2, 3, {10, 20}).get(), &box);
        return box;
    }();
    EXPECT_TRUE(EqualRect(&twice, std::begin({RECT{12, 26, 16, 32}})));

    const Dib mask = Region::rectangle({1, 0, 9, 1}).mask(3, 2);
    EXPECT_EQ(white, mask.color(0, 0));
    EXPECT_EQ(RGB(0, 0, 0), mask.color(2, 0));
    EXPECT_EQ(white, mask.color(2, 1));
}

TEST(EditedPicture, GoesBackFiveSteps)
{
    EditedPicture picture = {.dib = plain(8, 1, white)};
    for (int x = 0; x < 6; x++)
        pic_take_change(picture, with_pixel(picture.dib, x, 0, red));
    EXPECT_EQ("rrrrrr..\n", seen(picture.dib));
    for (const char* before : {"rrrrr...\n", "rrrr....\n", "rrr.....\n", "rr......\n", "r.......\n"}) {
        EXPECT_TRUE(pic_step_back(picture));
        EXPECT_EQ(before, seen(picture.dib));
    }
    EXPECT_FALSE(pic_step_back(picture));
}

TEST(EditedPicture, CarriesItsSelectionOverOtherPixels)
{
    for (int bits_per_pixel : {4, 24}) {
        EditedPicture picture = with_selected_square(bits_per_pixel);
        picture.dib = with_pixel(picture.dib, 4, 3, blue);
        const std::string before = seen(picture.dib);

        pic_put_down(picture, pic_lift_selection(picture), {4, 3});
        EXPECT_EQ(red, picture.dib.color(4, 3));
        EXPECT_EQ(red, picture.dib.color(0, 0)) << "the first time a copy goes along";
        pic_put_down(picture, pic_lift_selection(picture), {4, 0});
        EXPECT_EQ(blue, picture.dib.color(4, 3)) << "what lay there comes back";
        EXPECT_EQ(red, picture.dib.color(8, 3));
        EXPECT_EQ(bits_per_pixel, picture.dib.bits_per_pixel());

        EditedPicture dropped = picture;
        pic_drop_selection(dropped);
        EXPECT_EQ(red, dropped.dib.color(8, 3));
        pic_release_selection(picture);
        EXPECT_EQ(before, seen(picture.dib));
        EXPECT_FALSE(picture.selection);
    }
}

TEST(EditedPicture, LosesWhatWasMovedOutOfIt)
{
    EditedPicture picture = with_selected_square();
    pic_put_down(picture, pic_lift_selection(picture), {9, 0});
    EXPECT_EQ(9, picture.selection.box().left);
    EXPECT_EQ(10, picture.selection.box().right);
    pic_put_down(picture, pic_lift_selection(picture), {5, 0});
    EXPECT_FALSE(picture.selection);
    EXPECT_EQ(seen(with_selected_square().dib), seen(picture.dib));
}

TEST(EditedPicture, IsCutToItsSelection)
{
    EditedPicture picture = with_selected_square();
    picture.selection = Region::rectangle({1, 0, 6, 6});
    ASSERT_TRUE(pic_cut_to_selection(picture));
    EXPECT_EQ("r\nr\n", seen(picture.dib));

    picture = with_selected_square();
    picture.selection = Region::polygon(std::vector<POINT>{{5, 0}, {8, 0}, {8, 3}, {5, 3}});
    ASSERT_TRUE(pic_cut_to_selection(picture));
    EXPECT_EQ("...\n...\n...\n", seen(picture.dib)) << "white paper is a choice too";
}

TEST(Strokes, DrawWhatTheMouseDid)
{
    struct {
        PaintTool tool;
        std::vector<POINT> way;
        const char* drawn;
    } cases[] = {
        {PaintTool::points, {{1, 1}}, ".....\n.r...\n.....\n.....\n"},
        {PaintTool::points, {{0, 0}, {2, 0}, {2, 2}}, "rrr..\n..r..\n..r..\n.....\n"},
        {PaintTool::line, {{0, 0}, {2, 3}, {3, 0}}, "rrrr.\n.....\n.....\n.....\n"},
        {PaintTool::rectangle, {{3, 3}, {0, 1}}, ".....\nrrrr.\nr..r.\nrrrr.\n"},
    };
    g_paint_tools = {.color = red, .line_width_px = 1};
    for (const auto& [tool, way, drawn] : cases) {
        Stroke stroke = {tool, {way[0]}};
        for (POINT pixel : way)
            stroke.go_to(pixel);
        EXPECT_EQ(drawn, seen(pic_add_stroke(plain(5, 4, white), stroke)));
    }
    g_paint_tools = {};
}

TEST(EditedPicture, OfFewColorsTakesOthers)
{
    const RGBQUAD no_white[] = {rgb_quad(0x0000FF)};  // a logo for the web
    const Dib logo = DibDraft(3, 1, 8, no_white).finish();
    for (const auto& [color, drawn, bits] : {std::tuple(blue, "bbb\n", 8), {red, "bbr\n", 24}}) {
        g_paint_tools = {.color = color};
        const Dib changed = pic_add_stroke(logo, {PaintTool::points, {{2, 0}}});
        EXPECT_EQ(drawn, seen(changed));
        EXPECT_EQ(bits, changed.bits_per_pixel());
    }
    g_paint_tools = {};

    EditedPicture picture = {.dib = DibDraft(9, 9, 8, no_white).finish(), .selection = Region::ellipse({0, 0, 10, 10})};
    ASSERT_TRUE(pic_cut_to_selection(picture));
    EXPECT_EQ(white, picture.dib.color(0, 0));
}

TEST(Strokes, SelectWithBothEnds)
{
    Stroke stroke = {PaintTool::select_rectangle, {{5, 5}}};
    EXPECT_FALSE(pic_selection_of(stroke)) << "a click selects nothing";
    stroke.go_to({2, 9});
    const RECT box = pic_selection_of(stroke).box();
    EXPECT_TRUE(EqualRect(&box, std::begin({RECT{2, 5, 6, 10}})));
}

TEST(PictureView, ShowsAllAtFirst)
{
    struct {
        SIZE picture, window;
        int zoom;
    } cases[] = {{{100, 100}, {800, 600}, 100}, {{2000, 1000}, {500, 400}, 25}, {{90000, 10}, {800, 600}, 1}};
    for (const auto& [picture, window, zoom] : cases)
        EXPECT_EQ(zoom, pic_fitting_zoom(picture, window));
}

TEST(PictureView, ScrollsWhatHasNoRoom)
{
    const int bar = GetSystemMetrics(SM_CXVSCROLL);
    PictureView view = {.picture = {1000, 100}};
    pic_lay_out(view, {800, 600});
    EXPECT_EQ(200, view.scroll_end.x);
    EXPECT_EQ(0, view.scroll_end.y);
    view.picture = {800, 601};  // the bar for one side takes room of the other
    pic_lay_out(view, {800, 600});
    EXPECT_EQ(bar, view.scroll_end.x);
    EXPECT_EQ(1 + GetSystemMetrics(SM_CYHSCROLL), view.scroll_end.y);
}

TEST(PictureView, KeepsTheMiddleWhenItZooms)
{
    PictureView view = {.picture = {1000, 1000}};
    pic_lay_out(view, {400, 400});
    view.scroll = {300, 100};
    const POINT middle = {view.window.cx / 2, view.window.cy / 2};
    const POINT before = view.pixel_at(middle);
    for (int zoom : {200, 800, 130}) {
        pic_set_zoom(view, zoom, {400, 400});
        const POINT after = view.pixel_at(middle);
        EXPECT_NEAR(before.x, after.x, 2);
        EXPECT_NEAR(before.y, after.y, 2);
    }
    const RECT place = view.place_of({10, 20, 11, 21});
    const POINT pixel = view.pixel_at({place.left, place.top});
    EXPECT_EQ(10, pixel.x);
    EXPECT_EQ(20, pixel.y);
}
