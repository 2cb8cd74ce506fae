// The whole label in a mirror and upside down, judged by how every kind of element looks.
#include "geometry/mirroring.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "every_kind.h"
#include "fixed_font.h"
#include "geometry/groups.h"
#include "geometry/overhang.h"
#include "geometry/quarter_turn.h"
#include "render/label_painter.h"
#include "sample_label.h"
#include "small_picture.h"

static SmallPicture paint(const Document& document, const View& view)
{
    return SmallPicture::paint(view.shown_width_px(), view.shown_height_px(), [&](HDC dc) {
        draw_label(dc, {document, view});
    });
}

// Over three fields each way: a pixel to the side does not count.
static int rough_difference(const SmallPicture& a, const SmallPicture& b)
{
    constexpr int fields = 3;
    int largest = 0;
    for (int y = 0; y + fields <= a.height; ++y)
        for (int x = 0; x + fields <= a.width; ++x) {
            int sum = 0;
            for (int i = 0; i < fields * fields; ++i) {
                const int at = (y + i / fields) * a.width + x + i % fields;
                sum += a.greys[at] - b.greys[at];
            }
            largest = std::max(largest, std::abs(sum) / (fields * fields));
        }
    return largest;
}

static void leave_only(Document& document, size_t element)
{
    ElementRecord kept = document.elements()[element];
    if (kept.kind == ElementKind::shape)
        kept.italic = PS_SOLID;  // dashes begin elsewhere
    document.elements() = {kept};
}

// How far the only element of a label, mirrored on it, is from what a mirror shows
static int difference_to_mirror(EveryKind label)
{
    constexpr int width = 75 * SmallPicture::field_px;  // whole fields, so that they can be exchanged
    label.document.format.label_width = units_to_mm(width + 0.5);
    const View view = label.view(0, 1);
    SmallPicture expected = paint(label.document, view);
    for (int y = 0; y < expected.height; ++y)
        std::reverse(expected.greys.begin() + y * expected.width, expected.greys.begin() + (y + 1) * expected.width);
    geo_mirror_on_label({label.document, view}, label.document.elements()[0]);
    return rough_difference(paint(label.document, view), expected);
}

TEST(MirroredLabel, ShowsEveryKindAsAMirrorDoes)
{
    const size_t count = EveryKind().document.elements().size();
    for (size_t i = 0; i < count; ++i) {
        EveryKind label;
        leave_only(label.document, i);
        const ElementRecord& element = label.document.elements()[0];
        // Arc texts are drawn letter by letter, barcodes in whole pixels: both differ from their reflection.
        if (!geo_can_be_mirrored(element) || element.arc_amount != 0 || element.kind == ElementKind::barcode)
            continue;
        const int tolerance = element.angle % 90 ? 45 : 30;  // slanted letters stand a little higher in the mirror
        EXPECT_LE(difference_to_mirror(label), tolerance)
            << "element " << i << " of kind " << int(element.kind) << " at " << element.angle;
    }
}

static ElementRecord& leave_only_turned(Document& document, ElementKind kind, int angle)
{
    const Elements& elements = document.elements();
    leave_only(document, std::ranges::find(elements, kind, &ElementRecord::kind) - elements.begin());
    document.elements()[0].angle = static_cast<int16_t>(angle);
    return document.elements()[0];
}

TEST(MirroredLabel, ShowsTurnedPicturesAndOutlinesAsAMirrorDoes)
{
    for (const ElementKind kind : {ElementKind::picture, ElementKind::cut_picture, ElementKind::polygon_picture,
                                   ElementKind::polygon, ElementKind::text_shape})
        for (const int angle : {90, 180, 270}) {
            EveryKind label;
            ElementRecord& element = leave_only_turned(label.document, kind, angle);
            if (kind == ElementKind::cut_picture)
                element.box_height = 20;
            EXPECT_LE(difference_to_mirror(label), 30) << "kind " << int(kind) << " at " << angle;
        }
}

TEST(MirroredLabel, GradientsRunAsInAMirror)
{
    for (const ElementKind kind : {ElementKind::shape, ElementKind::polygon})
        for (const int direction : {0, 90})
            for (const int angle : {0, 90, 180, 270}) {
                EveryKind label;
                ElementRecord& element = leave_only_turned(label.document, kind, angle);
                element.strike_out = 152;
                element.gradient_dir = static_cast<int16_t>(direction);
                element.color = RGB(255, 255, 0), element.gradient_color = 0;
                EXPECT_LE(difference_to_mirror(label), 30)
                    << "kind " << int(kind) << " at " << angle << " towards " << direction;
            }
}

TEST(MirroredLabel, HasItsBackgroundAsInAMirror)
{
    DibDraft wedge(60, 60, 8);
    for (int y = 0; y < 60; ++y)
        std::fill_n(wedge.row(y) + y, 60 - y, uint8_t{255});
    const Dib picture = wedge.finish();
    for (const int orientation : {0, 90, 180, 270})
        for (const auto kind : {LabelBackground::picture, LabelBackground::gradient})
            for (const int angle : {0, 90}) {
                EveryKind label;
                label.document.elements().clear();
                label.document.format.label_width = label.document.format.label_height =
                    units_to_mm(50 * SmallPicture::field_px + 0.5);
                LabelBackground& background = label.document.background;
                background.kind = kind, background.bitmap = picture, background.color = 0;
                background.angle = background.gradient_dir = static_cast<int16_t>(angle);
                const View view = label.view(orientation, 1);
                SmallPicture expected = paint(label.document, view);
                for (int y = 0; y < expected.height; ++y)
                    std::reverse(expected.greys.begin() + y * expected.width,
                                 expected.greys.begin() + (y + 1) * expected.width);
                geo_mirror_on_label({label.document, view}, background);
                EXPECT_LE(rough_difference(paint(label.document, view), expected), 30)
                    << kind << " at " << angle << " on " << orientation;
            }
}

TEST(MirroredElement, StaysInSightAsABowWhoseCircleReachesBeyondTheLabel)
{
    const FixedFont font;
    for (const int orientation : {0, 90, 180, 270}) {
        SampleLabel label(orientation);
        ElementRecord bow = element_at(ElementKind::text, 40, 100);
        bow.arc_amount = 1, bow.arc_radius = 55;
        geo_place_rotated(label.scene(), bow);
        const POINT way = geo_limit_way(geo_get_overhang(label.scene(), bow), {999, 0});
        const POINT on_label = geo_label_direction(label.view, way);
        geo_move_element(bow, on_label.x, on_label.y);
        geo_mirror_element(label.scene(), bow);
        EXPECT_TRUE(bow.has_style(style_mirrored));
        EXPECT_TRUE(geo_lies_on_label(label.scene(), bow)) << orientation;
    }
}

TEST(TurnedCopy, LooksLikeTheLabelUpsideDown)
{
    const size_t count = EveryKind().document.elements().size();
    for (size_t i = 0; i < count; ++i) {
        EveryKind label;
        if (label.document.elements()[i].pair_index != 0)
            continue;
        leave_only(label.document, i);
        const SmallPicture expected = paint(label.document, label.view(180, 1));
        ElementRecord& element = label.document.elements()[0];
        geo_turn_half({label.document, label.view(0, 1)}, element);
        EXPECT_LE(rough_difference(paint(label.document, label.view(0, 1)), expected), 20)
            << "element " << i << " of kind " << int(element.kind);
    }
}
