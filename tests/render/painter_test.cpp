#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <ranges>
#include <set>
#include <span>

#include "geometry/every_kind.h"
#include "geometry/groups.h"
#include "geometry/selection.h"
#include "geometry/small_picture.h"
#include "picture/shapes.h"
#include "render/element_drawer.h"
#include "render/label_painter.h"
#include "test_files.h"

constexpr int tolerance = 40;  // of 255
// 32-bit Wine puts texts that run upwards a pixel beside the place where all others have them.
constexpr int tolerance_upright = sizeof(void*) == 4 ? 55 : tolerance;

static SmallPicture paint(const EveryKind& label, int orientation = 0, double zoom = 1)
{
    const View view = label.view(orientation, zoom);
    return SmallPicture::paint(view.shown_width_px(), view.shown_height_px(), [&](HDC dc) {
        draw_label(dc, {label.document, view});
    });
}

class PaintedLabel : public testing::TestWithParam<std::tuple<int, double>> {};

// A picture that is missing is made: look at it before you keep it.
TEST_P(PaintedLabel, LooksAsItDid)
{
    const auto [orientation, zoom] = GetParam();
    const std::string name =
        "pictures\\" + std::to_string(orientation) + "-" + std::to_string(int(100 / zoom)) + ".png";
    const std::string path = file_beside(__FILE__, name);
    const SmallPicture painted = paint(EveryKind(), orientation, zoom);
    const SmallPicture kept = SmallPicture::load(path);
    if (kept.width == 0)
        painted.save(path);
    EXPECT_LE(painted.difference(kept), orientation == 90 ? tolerance_upright : tolerance) << name;
}
INSTANTIATE_TEST_SUITE_P(, PaintedLabel,
                         testing::Combine(testing::Values(0, 90, 180, 270), testing::Values(2, 1, 0.5)));

TEST(PaintedLabelTolerance, CatchesEveryMissingAndMovedElement)
{
    const SmallPicture whole = paint(EveryKind());
    for (size_t i = 0; i < EveryKind().document.elements().size(); ++i) {
        EveryKind missing, moved;
        missing.document.elements()[i].kind = ElementKind::memo;
        EXPECT_GT(paint(missing).difference(whole), tolerance) << i;
        if (moved.document.elements()[i].pair_index == 2)
            continue;  // stands where the first field of the pair ends
        geo_move_element(moved.document.elements()[i], 3, 3);
        EXPECT_GT(paint(moved).difference(whole), tolerance) << i;
    }
}

TEST(LabelSurface, BackgroundsKeepTheShapeOfDieCutLabels)
{
    constexpr COLORREF blue = RGB(0, 0, 255), grey = RGB(192, 192, 192);
    for (const int orientation : {0, 90}) {
        Document document;
        document.format.code = "S1";  // a star
        document.format.label_width = document.format.label_height = 64;
        document.background.kind = LabelBackground::colour, document.background.color = blue;
        View view;
        view.orientation = orientation;
        geo_apply_label_size(document, view);
        const PixelBitmap pixels(view.label_width_px, view.label_height_px);
        const MemoryDc dc(nullptr, pixels.bitmap.get());
        draw_label(dc, {document, view});
        EXPECT_EQ(GetPixel(dc, view.label_width_px / 2, view.label_height_px / 2), blue);
        EXPECT_EQ(GetPixel(dc, 5, 5), grey);
    }
}

TEST(LabelSurface, DieCutOutlinesLieWhereTheLabelDoes)
{
    Document document;
    document.format.code = "P1";  // an arrow that points to the right
    document.format.label_width = 91, document.format.label_height = 42;
    document.format.surface_margin_x = document.format.surface_margin_y = 40;
    View view;
    geo_apply_label_size(document, view);
    const PixelBitmap pixels(view.label_width_px, view.label_height_px);
    const MemoryDc dc(nullptr, pixels.bitmap.get());
    draw_label(dc, {document, view});
    const int below = view.label_height_px / 2, units = 378;  // 100 mm
    EXPECT_EQ(GetPixel(dc, (20 + 88) * units / 100, below), RGB(255, 255, 255));
    EXPECT_EQ(GetPixel(dc, (20 + 94) * units / 100, below), RGB(192, 192, 192));
}

TEST(LabelSurface, BackgroundsLeaveTheWorkAreaVisible)
{
    constexpr COLORREF blue = RGB(0, 0, 255), grey = RGB(192, 192, 192);
    for (const int shape : {shape_rectangle, shape_round}) {
        Document document;
        document.format.label_width = document.format.label_height = 50;
        document.format.shape_code = static_cast<int16_t>(shape);
        document.background.kind = LabelBackground::colour, document.background.color = blue;
        document.work_area_count = 1;
        document.set_work_area({.x = 40, .y = 60, .width = 100, .height = 80});
        View view;
        geo_apply_label_size(document, view);
        const PixelBitmap pixels(view.label_width_px, view.label_height_px);
        const MemoryDc dc(nullptr, pixels.bitmap.get());
        draw_label(dc, {document, view});
        const auto colors_of_row = [&](int left, int right, int y) {
            std::set<COLORREF> colors;
            for (int x = left; x < right; ++x)
                colors.insert(GetPixel(dc, x, y));
            return colors;
        };
        EXPECT_EQ(colors_of_row(30, 130, 30), (std::set{blue, grey})) << "hatched";
        EXPECT_EQ(colors_of_row(45, 135, 65), std::set{blue}) << "up to its corners";
        EXPECT_EQ(colors_of_row(45, 135, 60), std::set{RGB(0, 0, 0)});
    }
}

TEST(LabelSurface, EnlargedSurfacesShowTheLabelsEdgeWhateverWorkAreaIsInUse)
{
    Document document;
    document.format.label_width = 50, document.format.label_height = 30;
    document.format.surface_margin_x = document.format.surface_margin_y = 20;
    document.work_area_count = 1;
    document.work_areas[0] = {.extra = 1, .x = 80, .y = 60, .width = 40, .height = 30};
    for (const bool in_force : {true, false}) {
        document.labels[0].work_area_in_force = in_force;
        View view;
        geo_apply_label_size(document, view);
        const PixelBitmap pixels(view.label_width_px, view.label_height_px);
        const MemoryDc dc(nullptr, pixels.bitmap.get());
        draw_label(dc, {document, view});
        const int edge = static_cast<int>(mm_to_units(10) + 0.5);
        EXPECT_EQ(GetPixel(dc, edge, view.label_height_px / 2), RGB(255, 0, 255));
        EXPECT_EQ(GetPixel(dc, view.label_width_px / 2, edge), RGB(255, 0, 255));
    }
}

// Where there is ink when a text stands in the middle of a label
static std::vector<POINT> inked(ElementRecord text, View::Target target = View::screen)
{
    const EveryKind label;
    View view = label.view(0, 0.25);
    view.target = target;
    text.kind = ElementKind::text, text.face_name = "Arial";
    text.left = text.top = 100;
    const PixelBitmap pixels(view.shown_width_px(), view.shown_height_px());
    const MemoryDc dc(nullptr, pixels.bitmap.get());
    PatBlt(dc, 0, 0, pixels.width, pixels.height, WHITENESS);
    draw_element(dc, {label.document, view}, {}, text);
    std::vector<POINT> ink;
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x)
            if (pixels.colour(x, y) != RGB(255, 255, 255))
                ink.push_back({x, y});
    return ink;
}

TEST(Letters, AreWholeWhereALineGoesThroughThem)
{
    ElementRecord text;
    text.font_height = -150, text.weight = 700;
    text.text = "HHH", text.strike_out = 1;
    text.style_flags = style_gradient | style_transparent;
    std::map<LONG, int> rows;
    for (const POINT& point : inked(text))
        ++rows[point.y];
    const int most_ink = std::ranges::max(std::views::values(rows));
    EXPECT_GT(most_ink, 3 * 108 * 1.28 * 0.98) << "the line from the first letter to the last, in pixels";
}

TEST(Letters, ArePrintedWholeInStripesOfTheirColours)
{
    for (const int style : {0, 1, 2}) {
        ElementRecord text;
        text.text = "jfAffÄ WA fj", text.font_height = -100;
        text.italic = style == 1, text.underline = style == 2;
        const std::vector<POINT> ink = inked(text, View::printer);
        const size_t plain = ink.size();
        text.style_flags = style_gradient | style_transparent, text.gradient_color = RGB(200, 0, 0);
        for (const int16_t direction : {0, 90}) {
            text.gradient_dir = direction;
            EXPECT_EQ(inked(text, View::printer).size(), plain) << style << " in direction " << direction;
        }
        text.gradient_dir = -1;  // not in stripes
        const auto [left, right] = std::ranges::minmax(ink, {}, &POINT::x);
        const auto [first, last] = std::ranges::minmax(inked(text, View::printer), {}, &POINT::x);
        EXPECT_NEAR(first.x, left.x, 2) << style;
        EXPECT_NEAR(last.x, right.x, 2) << style;
    }
}

TEST(Letters, HaveTheirLinesAtAnyAngleMirroredOrNot)
{
    for (const int style : {0, int(style_mirrored), style_gradient | style_transparent}) {
        ElementRecord lines;
        lines.text = "    ", lines.font_height = -100;
        lines.underline = lines.strike_out = 1;
        const double straight = inked(lines).size();
        EXPECT_GT(straight, 500);
        lines.style_flags = style;
        for (const int angle : {0, 30, 90, 135, 180, 250}) {
            lines.angle = angle;
            EXPECT_NEAR(inked(lines).size(), straight, straight / 10) << style << " at " << angle;
        }
    }
}

TEST(Letters, AreClosedWhereOnlyTheirOutlinesAreDrawn)
{
    ElementRecord text;
    text.text = "ie8", text.font_height = -150;
    text.style_flags = style_outline;
    const std::vector<POINT> ink = inked(text);
    ASSERT_GT(ink.size(), 500u);
    for (const POINT& point : ink) {
        const auto beside = std::ranges::count_if(ink, [&](const POINT& other) {
            return std::abs(other.x - point.x) <= 2 && std::abs(other.y - point.y) <= 2;
        });
        EXPECT_GT(beside, 3) << "a line ends at " << point.x << ", " << point.y;
    }
}

static double printed_part(const ElementRecord& element, double dpi)  // of its label
{
    const EveryKind label;
    View view = label.view(0, 96 / dpi);
    view.target = View::printer;
    const PixelBitmap pixels(view.label_width_px, view.label_height_px);
    const MemoryDc dc(nullptr, pixels.bitmap.get());
    PatBlt(dc, 0, 0, pixels.width, pixels.height, WHITENESS);
    draw_element(dc, {label.document, view}, {}, element);
    GdiFlush();
    const std::span all(pixels.pixels, size_t{1} * pixels.width * pixels.height);
    return 1 - std::ranges::count(all, 0xFFFFFFu) / static_cast<double>(all.size());
}

// Outlines of a single dot cannot be seen there.
TEST(Letters, AreAsDarkOnFinerPrinters)
{
    const EveryKind label;
    for (ElementRecord element : label.document.elements())
        if (element.has_font()) {
            element.set_style(style_outline, true);
            const double usual = printed_part(element, 600);
            EXPECT_NEAR(printed_part(element, 1200), usual, usual / 8) << static_cast<int>(element.kind);
        }
}

TEST(Letters, AreClickedOnACircleWhereTheyStandAndNowhereElse)
{
    const EveryKind label;
    ElementRecord text;
    text.kind = ElementKind::text, text.left = 60, text.top = 130;
    text.text = "HHHHH", text.face_name = "Arial", text.font_height = -50;
    text.arc_amount = 1, text.arc_radius = 60;  // they fill a sixth of it
    const int lower = style_arc_other_side, mirrored = style_mirrored;
    for (const int orientation : {0, 90, 180, 270})
        for (const int style : {0, lower, mirrored, lower | mirrored})
            for (const int angle : {0, 200}) {
                text.style_flags = style, text.angle = angle;
                const Scene scene = {label.document, label.view(orientation, 1)};
                const PixelBitmap pixels(scene.view.shown_width_px(), scene.view.shown_height_px());
                const MemoryDc dc(nullptr, pixels.bitmap.get());
                PatBlt(dc, 0, 0, pixels.width, pixels.height, WHITENESS);
                draw_element(dc, scene, {}, text);
                int ink = 0, missed = 0, clicked = 0;
                constexpr int grid = 10;
                for (int y = 0; y < pixels.height; ++y)
                    for (int x = 0; x < pixels.width; ++x) {
                        const bool is_inked = pixels.colour(x, y) == 0;
                        if (!is_inked && (x % grid != 0 || y % grid != 0))
                            continue;
                        const bool is_text = geo_is_element_at(scene, text, {x, y});
                        ink += is_inked, missed += is_inked && !is_text, clicked += !is_inked && is_text;
                    }
                SCOPED_TRACE(std::to_string(style) + " at " + std::to_string(angle) + " on " +
                             std::to_string(orientation));
                EXPECT_GT(ink, 100);
                EXPECT_EQ(missed, 0);
                EXPECT_LT(clicked, 25);  // of about 80 in the whole ring
            }
}

TEST(DashedLine, ShowsWhatLiesBelowInItsGaps)
{
    constexpr COLORREF ink = RGB(255, 0, 0);
    const EveryKind label;
    const View view = label.view(0, 1);
    for (const ElementKind kind : {ElementKind::shape, ElementKind::polygon}) {
        ElementRecord line;
        line.kind = kind;
        line.italic = PS_DASH, line.weight = 1, line.color2 = ink;
        line.set_ends({0, 5}, {60, 5});
        line.top = 5;
        line.points.set({{0, 0}, {60, 0}});
        const PixelBitmap black(view.shown_width_px(), view.shown_height_px());
        const MemoryDc dc(nullptr, black.bitmap.get());
        draw_element(dc, {label.document, view}, {}, line);
        std::set<COLORREF> colors;
        for (int x = 0; x < 60; ++x)
            colors.insert(GetPixel(dc, x, 5));
        EXPECT_EQ(colors, (std::set<COLORREF>{0, ink})) << int(kind);
    }
}

TEST(Frames, HaveTheSameCornersInsideAndOutsideAndTheWidthThatTheyTell)
{
    const EveryKind label;
    const View view = label.view(0, 0.32);  // dots of 1/300 inch
    ElementRecord frame;
    frame.kind = ElementKind::shape, frame.set_shape_code(form_rectangle), frame.set_ends({10, 10}, {30, 30});
    frame.set_pen_color(RGB(255, 0, 0));
    for (const auto& [pen, dots] : {std::pair{0, 2}, {1, 3}, {8, 25}}) {
        const PixelBitmap paper(120, 120);
        const MemoryDc dc(nullptr, paper.bitmap.get());
        frame.set_pen_width(pen);
        draw_element(dc, {label.document, view}, {}, frame);
        GdiFlush();
        const auto is_inked = [&](int x, int y) { return paper.colour(x, y) != 0; };
        int left = 0, right = 0;
        while (!is_inked(left, 60))
            ++left;
        for (right = left; is_inked(right, 60);)
            ++right;
        EXPECT_EQ(right - left, dots);
        EXPECT_TRUE(is_inked(left, left)) << pen;
        EXPECT_FALSE(is_inked(right, right)) << pen;
    }
}

// The highest number that the next pens get: it grows with every object that nobody has deleted.
static int highest_gdi_handle()
{
    std::vector<UniquePen> pens(200);
    int highest = 0;
    for (UniquePen& pen : pens) {
        pen.reset(CreatePen(PS_SOLID, 1, 0));
        highest = std::max<int>(highest, LOWORD(reinterpret_cast<ULONG_PTR>(pen.get())));
    }
    return highest;
}

TEST(Painter, AThousandRepaintsLeaveNothingBehind)
{
    const EveryKind label;
    paint(label);
    const int before = highest_gdi_handle();
    const View view = label.view(0, 1);
    const std::vector<int> selection = {0, 5, 12, 18, 22};
    LabelMarks marks;
    marks.selection = selection;
    const MemoryDc dc(nullptr, view.label_width_px, view.label_height_px);
    for (int i = 0; i < 1000; ++i)
        draw_label(dc, {label.document, view}, marks);
    EXPECT_LT(highest_gdi_handle(), before + 200);
}
