#include "geometry/resizing.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>

#include "fixed_font.h"
#include "geometry/dragged_size.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/matching_size.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/text_box_layout.h"
#include "geometry/turning.h"
#include "picture/shapes.h"
#include "render/label_painter.h"
#include "sample_label.h"
#include "small_picture.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/arc_text.h"
#include "text/text_metrics.h"

static std::string text_of(const RECT& box)
{
    return std::to_string(box.left) + "," + std::to_string(box.top) + " to " + std::to_string(box.right) + "," +
           std::to_string(box.bottom);
}

static void expect_near(const RECT& box, const RECT& expected, int px, const std::string& what)
{
    const bool is_near = std::abs(box.left - expected.left) <= px && std::abs(box.top - expected.top) <= px &&
                         std::abs(box.right - expected.right) <= px && std::abs(box.bottom - expected.bottom) <= px;
    EXPECT_TRUE(is_near) << what << ": " << text_of(box) << " in place of " << text_of(expected);
}

// Of 60 x 40 units as the user sees it, 50 units from the left of the work area and 45 from its top
static ElementRecord seen_upright(const SampleLabel& label, ElementKind kind)
{
    const bool has_dots = kind <= ElementKind::picture;
    ElementRecord element = element_at(kind, 50, 45, has_dots ? 188 : 60, has_dots ? 125 : 40);
    if (kind == ElementKind::polygon || kind == ElementKind::polygon_picture || kind == ElementKind::text_shape)
        element.points.set({{0, 0}, {60, 10}, {30, 40}});
    if (kind == ElementKind::cut_picture || kind == ElementKind::polygon_picture) {
        element.font_width = 40, element.font_height = 40;
        element.orig_width = 300, element.orig_height = 200;
    }
    geo_place_rotated(label.scene(), element);
    return element;
}

static constexpr BoxSide all_sides[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}};

TEST(Resizing, DraggedSideFollowsThePointerAndTheOthersStay)
{
    const FixedFont font;
    constexpr ElementKind kinds[] = {ElementKind::picture,         ElementKind::cut_picture, ElementKind::barcode,
                                     ElementKind::polygon_picture, ElementKind::polygon,     ElementKind::text_box,
                                     ElementKind::text_shape};
    for (const int orientation : {0, 90, 180, 270})
        for (const double zoom : {1.0, 0.5, 2.0})
            for (const ElementKind kind : kinds)
                for (const BoxSide side : all_sides) {
                    const SampleLabel label(orientation, zoom);
                    ElementRecord element = seen_upright(label, kind);
                    const RECT from = geo_get_element_view_box(label.scene(), element);
                    const RECT to = geo_drag_box(from, side, {7, 5}, {1, 1}, {});
                    geo_resize_element(label.scene(), element, from, to, side);
                    expect_near(geo_get_element_view_box(label.scene(), element), to, 1,
                                "kind " + std::to_string(int(kind)) + " at " + std::to_string(orientation) + ", zoom " +
                                    std::to_string(zoom) + ", side " + std::to_string(side.x) + std::to_string(side.y));
                }
}

// Turned back, a photo that hung askew has grown where the user pulled.
TEST(Resizing, SlantedPicturesGrowWhereTheyAreDragged)
{
    for (const int orientation : {0, 90, 180, 270})
        for (const int angle : {10, 80, 100, 170, 190, 280, 350}) {
            const SampleLabel label(orientation);
            ElementRecord picture = seen_upright(label, ElementKind::picture);
            ASSERT_TRUE(geo_turn_element(label.scene(), picture, angle, Pivot::middle));
            const RECT from = geo_get_element_view_box(label.scene(), picture);
            const RECT to = {from.left, from.top, from.right + width_of(from), from.bottom};
            geo_resize_element(label.scene(), picture, from, to, {1, 0});
            ASSERT_TRUE(geo_turn_element(label.scene(), picture, 0, Pivot::middle));
            const RECT level = geo_get_element_view_box(label.scene(), picture);
            const bool stood = angle % 180 == 80 || angle % 180 == 100;
            EXPECT_NEAR(width_of(level), stood ? 60 : 120, 3) << angle << " at " << orientation;
            EXPECT_NEAR(height_of(level), stood ? 80 : 40, 3) << angle << " at " << orientation;
        }
}

TEST(Resizing, CutPictureKeepsWhatItShows)
{
    for (const int orientation : {0, 90, 180, 270}) {
        const SampleLabel label(orientation);
        ElementRecord element = seen_upright(label, ElementKind::cut_picture);
        const auto left_share = [&] {  // of the whole picture that is cut away
            const RECT whole = geo_get_uncut_picture_box(label.scene(), element),
                       shown = geo_get_element_view_box(label.scene(), element);
            return (shown.left - whole.left) * 100 / width_of(whole);
        };
        const int before = left_share();
        const RECT from = geo_get_element_view_box(label.scene(), element);
        geo_resize_element(label.scene(), element, from, geo_drag_box(from, {1, 1}, {60, 40}, {1, 1}, {}), {1, 1});
        EXPECT_NEAR(left_share(), before, 1) << orientation;
    }
}

TEST(Resizing, CutPicturesTakeTheSizeOfOthers)
{
    for (const int orientation : {0, 90, 180, 270})
        for (const ElementKind kind : {ElementKind::cut_picture, ElementKind::polygon_picture}) {
            const SampleLabel label(orientation);
            ElementRecord element = seen_upright(label, kind), model = seen_upright(label, ElementKind::picture);
            const RECT from = geo_get_element_view_box(label.scene(), model);
            geo_resize_element(label.scene(), model, from, geo_drag_box(from, {1, 1}, {20, -15}, {1, 1}, {}), {1, 1});
            ASSERT_TRUE(geo_match_size(label.scene(), element, model, SameSize::both));
            expect_near(geo_get_element_view_box(label.scene(), element),
                        geo_get_element_view_box(label.scene(), model), 2, std::to_string(orientation));
        }
}

TEST(Resizing, DragKeepsRatioAndSmallestSize)
{
    const RECT box = {100, 100, 160, 140};
    struct {
        BoxSide side;
        POINT way;
        std::optional<double> ratio;
        RECT expected;
    } cases[] = {
        {{1, 1}, {60, 10}, 1.5, {100, 100, 175, 150}},  // the smaller factor wins
        {{1, 1}, {60, 0}, 1.5, {100, 100, 220, 180}},    {{1, 1}, {60, -4}, 1.5, {100, 100, 220, 180}},  // or nearly so
        {{1, 1}, {0, -20}, 1.5, {100, 100, 130, 120}},   {{1, 1}, {0, 0}, 1.5, box},
        {{-1, -1}, {-60, -40}, 1.5, {40, 60, 160, 140}}, {{1, 0}, {-200, 0}, {}, {100, 100, 110, 140}},
        {{0, -1}, {0, 200}, {}, {100, 130, 160, 140}},   {{-1, 1}, {300, -300}, 1.5, {145, 100, 160, 110}},
        {{1, 0}, {20, 50}, 1.5, {100, 100, 180, 140}},
    };
    for (const auto& row : cases)
        expect_near(geo_drag_box(box, row.side, row.way, {10, 10}, row.ratio), row.expected, 0,
                    std::to_string(&row - cases));
}

// Made as small as it gets and large again, a photo looks as before; what the user has stretched stays stretched.
TEST(Resizing, PhotosKeepTheirProportionsFromDragToDrag)
{
    for (const int orientation : {0, 90})
        for (const double stretched : {1.0, 1.5}) {
            const SampleLabel label(orientation);
            ElementRecord photo = seen_upright(label, ElementKind::picture);
            const int wide = nearest(600 / stretched);
            const bool lies = geo_add_orientation(label.scene().view, photo.angle) % 180 == 0;
            photo.bitmap = lies ? DibDraft(wide, 400, 24).finish() : DibDraft(400, wide, 24).finish();
            for (const int way : {-23, -17, -300, 9, -300, 13, -300, 7, 90}) {
                const RECT from = geo_get_element_view_box(label.scene(), photo);
                const RECT to = geo_drag_box(from, {1, 1}, {way, way}, geo_smallest_size(label.scene(), photo),
                                             geo_kept_ratio(label.scene(), photo));
                geo_resize_element(label.scene(), photo, from, to, {1, 1});
            }
            const RECT box = geo_get_element_view_box(label.scene(), photo);
            EXPECT_NEAR(width_of(box) / double(height_of(box)), 1.5, stretched == 1 ? 0.02 : 0.15) << orientation;
        }
}

TEST(Resizing, EditBoxesKeepRoomForWhatIsInThem)
{
    const FixedFont font;
    for (const double zoom : {1.0, 0.5, 2.0}) {
        const SampleLabel label(0, zoom);
        ElementRecord named = element_at(ElementKind::edit_box, 20, 20, 100, 40),
                      picture = element_at(ElementKind::db_edit_box, 20, 20, 100, 80);
        named.set_style(style_framed, true);
        named.source = "Name";
        picture.source = "BILD1";
        for (ElementRecord* box : {&named, &picture}) {
            const RECT from = geo_get_element_view_box(label.scene(), *box);
            const SIZE smallest = geo_smallest_size(label.scene(), *box);
            const RECT to = geo_drag_box(from, {1, 1}, {-500, -500}, smallest, geo_kept_ratio(label.scene(), *box));
            geo_resize_element(label.scene(), *box, from, to, {1, 1});
            EXPECT_GE(box->box_width, 18) << zoom;
            EXPECT_LE(box->box_width, 50) << zoom;
        }
        EXPECT_EQ(named.box_height, 40);  // as its font needs it
        EXPECT_LT(picture.box_height, 30);
    }
}

TEST(Resizing, ScalingKeepsPlacesInProportion)
{
    const FixedFont font;
    const SampleLabel label;
    ElementRecord box = element_at(ElementKind::barcode, 60, 80, 40, 30), line = element_at(ElementKind::shape, 20, 20),
                  text = element_at(ElementKind::text, 100, 40);
    line.set_ends({20, 100}, {60, 20});
    geo_scale_element(label.scene(), box, 0.5, {20, 20});
    EXPECT_EQ(text_of(geo_get_element_box(label.scene(), box)), "40,50 to 60,65");
    geo_scale_element(label.scene(), line, 0.5, {20, 20});
    EXPECT_EQ(line.first_end(), (LabelPoint{20, 60}));
    EXPECT_EQ(line.second_end(), (LabelPoint{40, 20}));  // still rises
    const int width = geo_get_element_box(label.scene(), text).right - 100;
    geo_scale_element(label.scene(), text, 0.5, {0, 0});
    EXPECT_EQ(text.left, 50);
    EXPECT_LE(geo_get_element_box(label.scene(), text).right - 50, width / 2 + 2);
    for (const int form : {form_rounded_rectangle, form_rounded_square}) {
        line.set_shape_code(form), line.set_corner_mm(6);
        geo_scale_element(label.scene(), line, 0.5, {20, 20});
        EXPECT_EQ(line.corner_mm(), 3);
    }
    for (const ElementKind kind : {ElementKind::edit_box, ElementKind::text_box}) {
        ElementRecord form = element_at(kind, 20, 20, 100, 40);
        geo_scale_element(label.scene(), form, 0.5, {0, 0});
        EXPECT_EQ(form.box_height, 20);
        EXPECT_EQ(form.font_height, -50);  // its text still has room
    }
    text.font_height = -2;
    geo_scale_element(label.scene(), text, 0.01, {0, 0});  // no font is small enough
    EXPECT_EQ(text.font_height, -1);
}

TEST(Resizing, SpacedTextsAreScaledAsAWhole)
{
    const FixedFont font;
    const SampleLabel label;
    for (const int spacing : {-10, 40, 300})
        for (const double factor : {0.5, 0.9, 2.0}) {
            ElementRecord text = element_at(ElementKind::text, 20, 20);
            text.letter_spacing = spacing, text.first_char_offset = 8;
            const int width = geo_measure_char_advances(label.scene(), text);
            geo_scale_element(label.scene(), text, factor, {0, 0});
            EXPECT_NEAR(text.font_height, -100 * factor, 4) << spacing << ' ' << factor;
            EXPECT_NEAR(geo_measure_char_advances(label.scene(), text), width * factor, 4) << spacing << ' ' << factor;
        }
}

TEST(Resizing, ScaledTextsOnABowStandStraight)
{
    const FixedFont font;
    const SampleLabel label;
    for (const bool is_lower : {false, true})
        for (const double factor : {0.7, 1.4, 2.6}) {
            ElementRecord text = element_at(ElementKind::text, 20, 20);
            text.text = "Champion de langues";
            text.arc_amount = 1, text.arc_radius = text.arc_extra = 20, text.font_height = -13;
            text.set_style(style_arc_other_side, is_lower);
            const double upright = is_lower ? 270 : 90;
            text_set_arc_middle(text, upright);
            geo_scale_element(label.scene(), text, factor, {0, 0});
            EXPECT_LE(std::abs(std::remainder(text_arc_middle(text) - upright, 360)), 1) << is_lower << ' ' << factor;
        }
}

TEST(Resizing, ScaledTextBoxesShowAllOfTheirText)
{
    const FixedFont font;
    const SampleLabel label;
    ElementRecord box = element_at(ElementKind::text_box, 20, 20, 100, 40);
    box.sub_kind = box_wraps, box.font_height = -40;
    box.source = "Dieser Ausweis ist gut bis 2031";
    const auto letters_shown = [](const ElementRecord& shown) {
        size_t letters = 0;
        for (const TextBoxLine& line :
             textbox_lay_out(shown.source, text_select_element_font(shown),
                             {cut(shown.box_width * dots_per_unit), cut(shown.box_height * dots_per_unit)}, box_wraps))
            letters += line.text.size() - std::ranges::count(line.text, ' ');
        return letters;
    };
    ASSERT_EQ(letters_shown(box), 26u);
    for (int percent = 30; percent < 180; ++percent) {
        ElementRecord scaled = box, stretched = box;
        geo_scale_element(label.scene(), scaled, percent / 100.0, {0, 0});
        geo_scale_with_label(label.scene(), stretched, {percent / 100.0, percent / 90.0}, {0, 0});
        EXPECT_EQ(letters_shown(scaled), 26u) << percent;
        EXPECT_EQ(letters_shown(stretched), 26u) << percent;
        EXPECT_NEAR(scaled.font_height, box.font_height * percent / 100.0, 6) << percent;
    }
}

TEST(Resizing, MovedPointLeavesTheOthersInPlace)
{
    for (const int orientation : {0, 90, 180, 270}) {
        const SampleLabel label(orientation);
        ElementRecord polygon = seen_upright(label, ElementKind::polygon);
        const auto before = geo_get_polygon_points(label.scene(), polygon);
        PointList points;
        points.set({{-20, -10}, {60, 10}, {30, 40}});
        geo_set_points(label.scene(), polygon, points, {});
        const auto after = geo_get_polygon_points(label.scene(), polygon);
        EXPECT_EQ(after[0].x, before[0].x - 20) << orientation;
        EXPECT_EQ(after[0].y, before[0].y - 10) << orientation;
        for (const int i : {1, 2}) {
            EXPECT_EQ(after[i].x, before[i].x) << orientation;
            EXPECT_EQ(after[i].y, before[i].y) << orientation;
        }
    }
}

static POINT middle_of(const RECT& box) { return {(box.left + box.right) / 2, (box.top + box.bottom) / 2}; }

TEST(Turning, PivotStays)
{
    const FixedFont font;
    constexpr ElementKind kinds[] = {ElementKind::text,        ElementKind::picture, ElementKind::barcode,
                                     ElementKind::cut_picture, ElementKind::polygon, ElementKind::text_box};
    for (const int orientation : {0, 90, 180, 270})
        for (const ElementKind kind : kinds)
            for (const int angle : {90, 180, 270}) {
                const SampleLabel label(orientation);
                ElementRecord element = seen_upright(label, kind);
                const POINT before = middle_of(geo_get_element_view_box(label.scene(), element));
                ASSERT_TRUE(geo_turn_element(label.scene(), element, angle, Pivot::middle));
                EXPECT_EQ(geo_add_orientation(label.view, element.angle), angle);
                const POINT after = middle_of(geo_get_element_view_box(label.scene(), element));
                EXPECT_NEAR(after.x, before.x, 2) << int(kind) << " at " << orientation << " to " << angle;
                EXPECT_NEAR(after.y, before.y, 2) << int(kind) << " at " << orientation << " to " << angle;
            }
}

// With sides of which one is odd the middle is no whole unit: rounded each time, elements would creep over the label.
TEST(Turning, ToAndFroEndsWhereItBegan)
{
    const FixedFont font;
    const ElementKind kinds[] = {ElementKind::text,        ElementKind::picture,  ElementKind::barcode,
                                 ElementKind::cut_picture, ElementKind::text_box, ElementKind::pdf417};
    for (const int orientation : {0, 90, 180, 270})
        for (const ElementKind kind : kinds)
            for (const std::vector<int>& way : {std::vector{90, 0}, {270, 0}, {90, 180, 270, 0}}) {
                const SampleLabel label(orientation);
                ElementRecord element = element_at(kind, 110, 80, 61, 24);
                if (element.is_cut_picture())
                    element.set_uncut_corner(103, 71), element.orig_width = 290, element.orig_height = 177;
                ASSERT_TRUE(geo_turn_element(label.scene(), element, 0, Pivot::middle));
                const ElementRecord before = element;
                for (const int angle : way)
                    ASSERT_TRUE(geo_turn_element(label.scene(), element, angle, Pivot::middle));
                EXPECT_EQ(element, before) << int(kind) << " at " << orientation << " by " << way.size();
            }
}

// Older programs stored no size of the unturned picture, only the box in which it lies.
TEST(Turning, PicturesKeepTheSizeThatTheirBoxTells)
{
    for (const int first : {0, 30, 45, 90, 180, 270})
        for (const int next : {0, 60, 90}) {
            const SampleLabel label;
            ElementRecord picture = element_at(ElementKind::picture, 80, 60, 200, 100);
            picture.bitmap = DibDraft(800, 400, 24).finish();
            ASSERT_TRUE(geo_turn_element(label.scene(), picture, first, Pivot::middle));
            picture.pic_width = picture.pic_height = 0;
            ASSERT_TRUE(geo_turn_element(label.scene(), picture, next, Pivot::middle));
            EXPECT_NEAR(picture.pic_width, 200, 2) << first << " to " << next;
            EXPECT_NEAR(picture.pic_height, 100, 2) << first << " to " << next;
        }
}

static SmallPicture paint_turned(ElementRecord picture, SIZE pixels, int angle)
{
    DibDraft draft(pixels.cx, pixels.cy, 24);
    for (int y = 0; y < pixels.cy; ++y)
        for (int x = 0; x < pixels.cx; ++x)
            draft.set(x, y, x < pixels.cx / 4 || y < pixels.cy / 4 ? 0 : 0xC0C000);
    picture.bitmap = draft.finish();
    SampleLabel label;
    EXPECT_TRUE(geo_turn_element(label.scene(), picture, angle, Pivot::middle));
    label.document.elements() = {picture};
    return SmallPicture::paint(300, 200, [&](HDC dc) { draw_label(dc, label.scene()); });
}

// It looks like a picture that was made as long as the other one was pulled.
TEST(Turning, PicturesKeepTheFormThatTheyWerePulledTo)
{
    const auto paint = [](SIZE pixels, int angle, bool mirrored) {
        ElementRecord picture = element_at(ElementKind::picture, 100, 70, 300, 150);
        picture.set_style(style_mirrored, mirrored);
        return paint_turned(picture, pixels, angle);
    };
    for (const int angle : {20, 45, 250})
        for (const bool mirrored : {false, true}) {
            const SmallPicture made_so = paint({200, 100}, angle, mirrored);
            EXPECT_LE(paint({100, 200}, angle, mirrored).difference(made_so), 40) << angle;
            EXPECT_LE(paint({400, 80}, angle, mirrored).difference(made_so), 40) << angle;
        }
}

// A square photo of a record stays square in a frame that is longer.
TEST(Turning, PicturesOfRecordsKeepTheirOwnFormInTheirFrame)
{
    ElementRecord in_frame = element_at(ElementKind::db_picture, 100, 70, 300, 150);
    in_frame.set_keeps_proportions(true);
    const ElementRecord as_seen = element_at(ElementKind::picture, 118, 64, 190, 190);
    EXPECT_LE(paint_turned(in_frame, {100, 100}, 20).difference(paint_turned(as_seen, {100, 100}, 20)), 60);
}

// Else a photo that was cut out and mirrored shows another part of itself.
TEST(Turning, MirroredOutlinesTurnLikeAllOthers)
{
    for (const ElementKind kind : {ElementKind::polygon, ElementKind::polygon_picture})
        for (const int orientation : {0, 90, 180, 270})
            for (const int first : {0, 90})
                for (const bool mirrored : {false, true}) {
                    const SampleLabel label(orientation);
                    ElementRecord outline = element_at(kind, 100, 80, 30, 20);
                    outline.points.set({{0, 0}, {30, 0}, {30, 20}, {0, 0}});
                    outline.set_style(style_mirrored, mirrored);
                    ASSERT_TRUE(geo_turn_element(label.scene(), outline, first, Pivot::middle));
                    const std::vector<POINT> before = geo_get_polygon_points(label.scene(), outline);
                    const RECT from = geo_get_bounds(before);
                    ASSERT_TRUE(geo_turn_element(label.scene(), outline, first + 90, Pivot::middle));
                    const std::vector<POINT> after = geo_get_polygon_points(label.scene(), outline);
                    const RECT to = geo_get_bounds(after);
                    for (size_t i = 0; i < before.size(); ++i) {
                        EXPECT_NEAR(after[i].x - to.left, before[i].y - from.top, 1) << mirrored << " at " << first;
                        EXPECT_NEAR(after[i].y - to.top, from.right - before[i].x, 1) << mirrored << " at " << first;
                    }
                }
}

TEST(Turning, CutPictureGoesOnShowingTheSamePart)
{
    struct {
        int angle;
        LONG RECT::*side, RECT::*end;  // where the part lies in its picture then
    } cases[] = {{90, &RECT::left, &RECT::bottom}, {180, &RECT::right, &RECT::bottom}, {270, &RECT::right, &RECT::top}};
    for (const auto& row : cases) {
        const SampleLabel label;
        ElementRecord cut = element_at(ElementKind::cut_picture, 120, 80, 40, 20);  // the left top quarter
        cut.font_width = 120, cut.font_height = 80;
        cut.orig_width = 250, cut.orig_height = 125;  // dots: 80 x 40
        ASSERT_TRUE(geo_turn_element(label.scene(), cut, row.angle, Pivot::middle));
        const RECT part = geo_get_element_view_box(label.scene(), cut);
        const RECT whole = geo_get_uncut_picture_box(label.scene(), cut);
        EXPECT_NEAR(width_of(whole), row.angle == 180 ? 80 : 40, 1) << row.angle;
        EXPECT_NEAR(height_of(whole), row.angle == 180 ? 40 : 80, 1) << row.angle;
        EXPECT_NEAR(part.*row.side, whole.*row.side, 1) << row.angle;
        EXPECT_NEAR(part.*row.end, whole.*row.end, 1) << row.angle;
    }
}

TEST(Turning, BentTextsTurnFreelyAndSpecialFieldsByQuarters)
{
    for (const int orientation : {0, 90, 180, 270}) {
        const SampleLabel label(orientation);
        ElementRecord shape = element_at(ElementKind::text_shape, 120, 80, 60, 40);
        shape.angle = orientation;
        const POINT before = middle_of(geo_get_element_view_box(label.scene(), shape));
        for (const int angle : {30, 140, 0}) {
            ASSERT_TRUE(geo_turn_element(label.scene(), shape, angle, Pivot::middle));
            const RECT box = geo_get_element_view_box(label.scene(), shape);
            EXPECT_NEAR(middle_of(box).x, before.x, 2) << angle;
            EXPECT_NEAR(middle_of(box).y, before.y, 2) << angle;
            EXPECT_NEAR(width_of(box), angle == 30 ? 72 : angle == 140 ? 71 : 60, 2);
        }
    }
    Document document;
    document.database.fields = {{"NAME"}, {"BILD1"}, {"EAN13"}};
    ElementRecord field = element_at(ElementKind::db_field, 50, 50);
    const int possible[] = {130, 90, 90};
    for (field.db_table = 0; field.db_table < 3; ++field.db_table)
        EXPECT_EQ(geo_possible_angle(document, field, 130), possible[field.db_table]);
}

TEST(Turning, SomeKindsTakeQuarterTurnsOnly)
{
    const auto possible = [](ElementKind kind, int alignment = 0) {
        ElementRecord element = element_at(kind, 0, 0);
        element.ref_a = alignment;
        return geo_possible_angle(Document(), element, 100);
    };
    EXPECT_EQ(possible(ElementKind::text), 100);
    EXPECT_EQ(possible(ElementKind::picture), 100);
    EXPECT_EQ(possible(ElementKind::month_series), 100);
    EXPECT_EQ(possible(ElementKind::month_series, 1), 90);
    EXPECT_EQ(possible(ElementKind::pdf417), 90);
    EXPECT_EQ(possible(ElementKind::barcode), 90);
}

// New photos fill the label: upright, the same one would lose a third on paper.
TEST(Turning, PicturesThatFillTheLabelAreMadeSmaller)
{
    for (const int orientation : {0, 90})
        for (const int angle : {30, 90, 135}) {
            const SampleLabel label(orientation);  // 300 x 200
            ElementRecord photo = element_at(ElementKind::picture, 0, 0, 900, 600);
            ASSERT_TRUE(geo_turn_element(label.scene(), photo, angle, Pivot::middle));
            EXPECT_TRUE(geo_lies_on_label(label.scene(), photo)) << angle << " at " << orientation;
            EXPECT_GE(height_of(geo_get_element_box(label.scene(), photo)), 190) << "no smaller than it must be";
            EXPECT_NEAR(photo.pic_width * 2.0 / photo.pic_height, 3, 0.05);
        }
    const SampleLabel label;
    ElementRecord beyond_all_edges = element_at(ElementKind::picture, 0, 0, 1200, 900);
    ASSERT_TRUE(geo_turn_element(label.scene(), beyond_all_edges, 180, Pivot::middle));
    EXPECT_EQ(beyond_all_edges.pic_width, 1200);
}

TEST(Turning, PicturesThatWereMadeAsLargeAsTheLabelStillFillItUpsideDown)
{
    const SampleLabel label;
    for (const int before : {160, 333, 711}) {
        ElementRecord photo = element_at(ElementKind::picture, 0, 0, before, before - 30);
        photo.pic_width = photo.box_width, photo.pic_height = photo.box_height;
        ASSERT_TRUE(geo_maximize_element(label.scene(), photo));
        const RECT filled = geo_get_element_box(label.scene(), photo);
        for (const int angle : {180, 0, 180}) {
            ASSERT_TRUE(geo_turn_element(label.scene(), photo, angle, Pivot::middle));
            EXPECT_EQ(text_of(filled), text_of(geo_get_element_box(label.scene(), photo))) << before << " at " << angle;
        }
    }
}

TEST(Turning, StaysOnTheLabel)
{
    const FixedFont font;
    const SampleLabel label;
    ElementRecord text = element_at(ElementKind::text, 0, 0), picture = element_at(ElementKind::picture, 0, 0, 500, 50);
    const ElementRecord before = text;
    EXPECT_FALSE(geo_turn_element(label.scene(), text, 90, Pivot::start));
    EXPECT_EQ(text, before);
    text.set_state(state_may_leave_label, true);
    EXPECT_TRUE(geo_turn_element(label.scene(), text, 90, Pivot::start));

    EXPECT_TRUE(geo_turn_element(label.scene(), picture, 90, Pivot::start));
    const RECT box = geo_get_element_box(label.scene(), picture);
    EXPECT_GE(box.top, 0);
    EXPECT_EQ(height_of(box), 160);
    ElementRecord line = element_at(ElementKind::shape, 50, 50);
    EXPECT_FALSE(geo_turn_element(label.scene(), line, 90, Pivot::middle));
    ElementRecord paired_field = element_at(ElementKind::db_field, 50, 50);
    paired_field.pair_index = 1;
    EXPECT_FALSE(geo_turn_element(label.scene(), paired_field, 180, Pivot::middle));
}
