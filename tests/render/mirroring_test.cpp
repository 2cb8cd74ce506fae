// The whole label in a mirror and upside down, judged by how every kind of element looks.
#include "render/mirroring.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "every_kind.h"
#include "render/label_painter.h"
#include "render/quarter_turn.h"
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

TEST(MirroredLabel, ShowsEveryKindAsAMirrorDoes)
{
    const size_t count = EveryKind().document.elements().size();
    for (size_t i = 0; i < count; ++i) {
        EveryKind label;
        leave_only(label.document, i);
        ElementRecord& element = label.document.elements()[0];
        // Arc texts are drawn letter by letter, barcodes in whole pixels: both differ from their reflection.
        if (!geo_can_be_mirrored(element) || element.arc_amount != 0 || element.kind == ElementKind::barcode)
            continue;
        const int tolerance = element.angle % 90 ? 45 : 30;  // slanted letters stand a little higher in the mirror
        View view = label.view(0, 1);
        view.label_width_px = 75 * SmallPicture::field_px;  // whole fields, so that they can be exchanged
        SmallPicture expected = paint(label.document, view);
        for (int y = 0; y < expected.height; ++y)
            std::reverse(expected.greys.begin() + y * expected.width,
                         expected.greys.begin() + (y + 1) * expected.width);
        geo_mirror_on_label({label.document, view}, element);
        EXPECT_LE(rough_difference(paint(label.document, view), expected), tolerance)
            << "element " << i << " of kind " << int(element.kind) << " at " << element.angle;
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
