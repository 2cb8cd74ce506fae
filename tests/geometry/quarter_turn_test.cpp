#include "geometry/quarter_turn.h"

#include <gtest/gtest.h>

#include "every_kind.h"
#include "render/label_painter.h"
#include "small_picture.h"

static SmallPicture paint(const Document& document, int orientation)
{
    const View view = geo_unit_view(document, orientation);
    return SmallPicture::paint(view.shown_width_px(), view.shown_height_px(), [&](HDC dc) {
        draw_label(dc, {document, view});
    });
}

static void exchange_sides(SheetFormat& format) { std::swap(format.label_width, format.label_height); }

constexpr struct {
    QuarterTurn turn;
    int orientation;  // that shows the same
} turns[] = {{QuarterTurn::clockwise, 90}, {QuarterTurn::counter_clockwise, 270}};

// Turning what lies on a label shows what turning the label itself shows.
TEST(QuarterTurn, EveryKindLooksLikeTheTurnedLabel)
{
    for (const auto& c : turns) {
        const size_t count = EveryKind().document.elements().size();
        for (size_t i = 0; i < count; ++i) {
            EveryKind label;
            Elements& elements = label.document.elements();
            for (ElementRecord& element : elements)
                if (element.kind == ElementKind::shape)
                    element.italic = PS_SOLID;  // dashes begin elsewhere
            if (elements[i].pair_index == 0)    // pairs stand together
                elements = {elements[i]};
            const SmallPicture expected = paint(label.document, c.orientation);
            geo_reorient_all_labels(label.document, c.turn);
            exchange_sides(label.document.format);
            EXPECT_LE(paint(label.document, 0).difference(expected), 40)
                << "element " << i << " of kind " << int(elements.front().kind) << " seen at " << c.orientation;
        }
    }
}

TEST(QuarterTurn, TheBackgroundRunsAsBefore)
{
    for (const auto& c : turns)
        for (const int16_t direction : {0, 90}) {
            Document document;
            document.format.label_width = 100, document.format.label_height = 60;
            LabelBackground& background = document.background;
            background.kind = LabelBackground::gradient, background.gradient_dir = direction;
            background.color = RGB(255, 255, 0), background.second_color = RGB(0, 0, 90);
            const SmallPicture expected = paint(document, c.orientation);
            geo_reorient_all_labels(document, c.turn);
            exchange_sides(document.format);
            EXPECT_LE(paint(document, 0).difference(expected), 10) << direction << " seen at " << c.orientation;
        }
}

TEST(QuarterTurn, ABackgroundPictureTurnsWithTheLabel)
{
    DibDraft draft(40, 20, 24);
    for (int y = 0; y < 20; ++y)
        for (int x = 0; x < 40; ++x)
            draft.set(x, y, x < 20 && y < 10 ? 0x303030 : 0xE0E000);
    const Dib picture = draft.finish();
    for (const auto& c : turns) {
        Document document;
        document.format.label_width = 100, document.format.label_height = 60;
        document.background.kind = LabelBackground::picture;
        document.background.bitmap = picture;
        const SmallPicture expected = paint(document, c.orientation);
        geo_reorient_all_labels(document, c.turn);
        exchange_sides(document.format);
        EXPECT_LE(paint(document, 0).difference(expected), 10) << "seen at " << c.orientation;
    }
}

TEST(QuarterTurn, TheOppositeTurnGivesBackWhatWasThere)
{
    EveryKind label;
    Document& document = label.document;
    document.labels.push_back(document.labels[0]);
    document.set_work_area({0, 10, 20, 100, 50});
    document.work_area_count = 1;
    const Document before = document;
    geo_reorient_all_labels(document, QuarterTurn::clockwise);
    exchange_sides(document.format);
    EXPECT_EQ(document.work_areas[0].width, 50);
    geo_reorient_all_labels(document, QuarterTurn::counter_clockwise);
    exchange_sides(document.format);
    for (size_t i = 0; i < before.elements().size(); ++i) {
        const ElementRecord &was = before.elements()[i], &is = document.labels[1].elements[i];
        if (was.kind != ElementKind::shape) {  // its box now holds the pen as well
            EXPECT_EQ(is.left, was.left) << int(was.kind);
            EXPECT_EQ(is.top, was.top) << int(was.kind);
        }
        EXPECT_EQ(is.angle, was.angle) << int(was.kind);
        EXPECT_EQ(is.color, was.color) << int(was.kind);
        EXPECT_EQ(is.font_width, was.font_width) << int(was.kind);
    }
    EXPECT_EQ(document.work_areas, before.work_areas);
}
