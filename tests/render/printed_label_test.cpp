#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <set>
#include <string>

#include "barcode/barcode_element.h"
#include "geometry/every_kind.h"
#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/dib_transform.h"
#include "printed_pages.h"
#include "render/element_drawer.h"
#include "text/text_metrics.h"

constexpr int printer_dpi = 300;
constexpr double mm_per_px = 25.4 / printer_dpi;

struct InkBox {
    double left, top, right, bottom;  // mm from the label's corner
};

// "120x80+300+200": the part of a page that is not white
static InkBox parse_ink_box(const std::string& text)
{
    int width = 0, height = 0, left = 0, top = 0;
    sscanf(text.c_str(), "%dx%d+%d+%d", &width, &height, &left, &top);
    return {left * mm_per_px, top * mm_per_px, (left + width) * mm_per_px, (top + height) * mm_per_px};
}

static std::vector<InkBox> print_each_element(const EveryKind& label)
{
    View view = label.view(0, 96.0 / printer_dpi);
    view.target = View::printer;
    PrintedPages pages;
    for (const ElementRecord& element : label.document.elements())
        pages.add_page([&](HDC dc) { draw_element(dc, {label.document, view}, label.document.elements(), element); });
    std::vector<InkBox> boxes;
    for (const std::string& text : pages.read("identify -format %@"))
        boxes.push_back(parse_ink_box(text));
    return boxes;
}

// The modules of a PDF 417 are whole dots of the printer, so that it becomes a little larger or smaller.
static double near_mm_of(const ElementRecord& element) { return element.kind == ElementKind::pdf417 ? 0.5 : 0.25; }

TEST(PrintedLabel, ElementsLieWhereTheyAreStored)
{
    EveryKind label;
    Elements& elements = label.document.elements();
    std::erase_if(elements, [](const ElementRecord& element) {  // those whose ink reaches the edges of their box
        return element.kind != ElementKind::picture && element.kind != ElementKind::shape &&
               element.kind != ElementKind::pdf417;
    });
    const std::vector<InkBox> boxes = print_each_element(label);
    for (size_t i = 0; i < elements.size(); ++i) {
        const bool has_wide_pen = elements[i].kind == ElementKind::shape && elements[i].shape_code() < 150 &&
                                  elements[i].pen_style() == PS_SOLID;
        const double half_pen = has_wide_pen ? elements[i].pen_width() / 2.0 : 0;
        EXPECT_NEAR(boxes[i].left, (elements[i].left - half_pen) / units_per_mm, near_mm_of(elements[i])) << i;
        EXPECT_NEAR(boxes[i].top, (elements[i].top - half_pen) / units_per_mm, near_mm_of(elements[i])) << i;
    }
}

static InkBox paint_element(const EveryKind& label, const ElementRecord& element)
{
    View view = label.view(0, 0.25);
    view.target = View::preview;
    PixelBitmap pixels(view.label_width_px, view.label_height_px);
    {
        const MemoryDc dc(nullptr, pixels.bitmap.get());
        PatBlt(dc, 0, 0, pixels.width, pixels.height, WHITENESS);
        draw_element(dc, {label.document, view}, label.document.elements(), element);
        GdiFlush();
    }
    RECT ink = {pixels.width, pixels.height, 0, 0};
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x)
            if ((pixels.pixel(x, y) & 0xFFFFFF) != 0xFFFFFF)
                ink = {std::min<LONG>(ink.left, x), std::min<LONG>(ink.top, y), std::max<LONG>(ink.right, x + 1),
                       std::max<LONG>(ink.bottom, y + 1)};
    const double px_per_mm = units_per_mm / view.zoom;
    return {ink.left / px_per_mm, ink.top / px_per_mm, ink.right / px_per_mm, ink.bottom / px_per_mm};
}

static void expect_printed_as_shown(const EveryKind& label)
{
    const std::vector<InkBox> printed = print_each_element(label);
    for (size_t i = 0; i < printed.size(); ++i) {
        const ElementRecord& element = label.document.elements()[i];
        const InkBox painted = paint_element(label, element);
        const bool is_barcode = bc_element_symbol(element).has_value();
        const double near_mm =
            is_barcode ? 1 : near_mm_of(element);  // bars are whole pixels wide, the rest is left free beside them
        EXPECT_NEAR(painted.left, printed[i].left, near_mm) << i;
        EXPECT_NEAR(painted.top, printed[i].top, near_mm_of(element)) << i;
        EXPECT_NEAR(painted.right, printed[i].right, near_mm) << i;
        EXPECT_NEAR(painted.bottom, printed[i].bottom, near_mm_of(element)) << i;
    }
}

TEST(PrintedLabel, PreviewsShowWhatIsPrinted) { expect_printed_as_shown(EveryKind()); }

// Of the kind that Linux brings for its printers and that many bought fonts have. Where there is none, all are
// TrueType.
TEST(PrintedLabel, HasLettersOfOpenTypeFontsToo)
{
    std::set<std::string> faces = text_installed_fonts(false);
    for (const std::string& truetype : text_installed_fonts())
        faces.erase(truetype);
    if (faces.empty())
        GTEST_SKIP();
    EveryKind label;
    std::erase_if(label.document.elements(), [](const ElementRecord& element) { return !element.has_font(); });
    for (ElementRecord& element : label.document.elements())
        element.set_face(*faces.begin(), ANSI_CHARSET);
    expect_printed_as_shown(label);
}

TEST(PrintedLabel, DrawingsHaveNoPaleSeam)
{
    const EveryKind label;
    View view = label.view(0, 96.0 / printer_dpi);
    view.target = View::printer;
    PrintedPages pages;
    for (const auto& [width_px, angle] : {std::pair(40, 30), {1000, 0}, {1000, 30}}) {  // made larger and smaller
        DibDraft half(width_px, width_px, 1);
        for (int x = 0; x < width_px; ++x)
            for (int y = 0; y < width_px; ++y)
                half.set(x, y, x > y);
        ElementRecord drawing;
        drawing.kind = ElementKind::picture, drawing.angle = static_cast<int16_t>(angle);
        drawing.left = drawing.top = 20, drawing.box_width = drawing.box_height = 333, drawing.size_kept = 1;
        drawing.bitmap = half.finish();
        pages.add_page([&](HDC dc) {
            fill_area(dc, {0, 0, PrintedPages::page_px, PrintedPages::page_px}, RGB(0, 0, 0));
            draw_element(dc, {label.document, view}, {}, drawing);
        });
    }
    EXPECT_EQ(pages.read("identify -format %k"), std::vector<std::string>(3, "1")) << "colours";
}

// Their pictures may lie a little beside the region that they show through.
TEST(PrintedLabel, TurnedPicturesHaveNoPaleSeam)
{
    DibDraft logo(600, 400, 24);
    for (int y = 0; y < 400; ++y)
        for (int x = 0; x < 600; ++x)  // of two inks that print black
            logo.set(x, y, std::hypot(x - 200, y - 200) >= 170 ? 0xFFFFFF : x < 200);
    const Dib dib = logo.finish(), night = DibDraft(400, 300, 24).finish();
    PrintedPages pages;
    const auto print = [&](const Dib& picture, int width, const PictureLook& look) {
        pages.add_page([&](HDC dc) {
            fill_area(dc, {0, 0, PrintedPages::page_px, PrintedPages::page_px}, RGB(0, 0, 0));
            draw_picture(dc, picture, {101, 103, 101 + width, 103 + width * 7 / 8}, look);
        });
    };
    for (const int width : {212, 262})
        print(dib, width, {.angle = 33, .transparent = RGB(255, 255, 255)});
    print(night, 800, {.angle = 1});
    for (const std::string& white : pages.read("identify -format %[fx:mean*w*h]"))
        EXPECT_LT(std::stod(white), 20) << "pixels";  // of some 400 round it
}

TEST(PrintedLabel, TransparentMarginsDoNotMoveAPicture)
{
    const RECT inside = {100, 50, 500, 350};
    DibDraft draft(600, 400, 24);
    for (int y = 0; y < 400; ++y)
        for (int x = 0; x < 600; ++x)  // stripes, of which the pale ones print white
            draft.set(x, y, !PtInRect(&inside, {x, y}) ? 0xFFFFFF : x / 3 % 2 ? 0xFFFFFE : 0);
    const Dib logo = draft.finish();
    PrintedPages pages;
    const PictureLook look = {.transparent = RGB(255, 255, 255)};
    pages.add_page([&](HDC dc) { draw_picture(dc, logo, {100, 100, 1000, 700}, look); });
    pages.add_page([&](HDC dc) { draw_picture(dc, pic_crop_dib(logo, inside), {250, 175, 850, 625}, look); });
    const std::vector<std::string> seen = pages.read("identify -format %#");
    EXPECT_EQ(seen[1], seen[0]);
}

// Dots cannot be seen on a ground of their own colour, and what shines through between them is that ground.
TEST(PrintedLabel, BetweenDotsLiesWhatIsBelow)
{
    constexpr int width = 400;
    DibDraft black(width, width, 1), coloured(width, width, 24);
    for (int y = 0; y < width; ++y)
        for (int x = 0; x < width; ++x) {
            black.set(x, y, (x + y) % 2);
            coloured.set(x, y, (x + y) % 2 ? 0xFF0000 : 0);
        }
    ElementRecord dots;
    dots.kind = ElementKind::picture, dots.size_kept = 1;
    dots.left = dots.top = 20, dots.box_width = dots.box_height = 333;
    dots.bitmap = black.finish();
    ElementRecord turned = dots, transparent = dots, cut = dots;
    turned.angle = 30;
    transparent.bitmap = coloured.finish(), transparent.set_style(style_transparent, true),
    transparent.color2 = RGB(255, 0, 0);
    cut.kind = ElementKind::cut_picture, cut.cut_shape = 2;

    EveryKind label;
    label.document.format.shape_code = shape_round;
    View view = label.view(0, 96.0 / printer_dpi);
    view.target = View::printer;
    ElementRecord ground;
    ground.kind = ElementKind::shape, ground.strike_out = 4, ground.set_ends({10, 10}, {400, 400});
    PrintedPages pages;
    for (const Elements& elements :
         {Elements{ground}, {ground, dots}, {ground, turned}, {ground, transparent}, {ground, cut}})
        pages.add_page([&](HDC dc) { draw_element_array(dc, {label.document, view}, elements, {100, 100}); });
    const std::vector<std::string> seen = pages.read("identify -format %#");
    for (size_t i = 1; i < seen.size(); ++i)
        EXPECT_EQ(seen[i], seen[0]) << i;
}

static Dib dotted_wedge()
{
    constexpr int width = 400;
    DibDraft draft(width, width, 1);
    for (int y = 0; y < width; ++y)
        for (int x = 0; x < width; ++x)
            draft.set(x, y, x > y || (x + y) % 2);
    return draft.finish();
}

// Drawing one copy paints those below it, and they share what was made of the picture.
TEST(PrintedLabel, CopiesOfAPictureDoNotDisturbEachOther)
{
    const Dib picture = dotted_wedge();
    const EveryKind label;
    View view = label.view(0, 96.0 / printer_dpi);
    view.target = View::printer;
    PrintedPages pages;
    for (const bool is_same : {false, true}) {
        Elements elements;
        for (const int angle : {30, 60, 0}) {
            ElementRecord& copy = elements.emplace_back();
            copy.kind = ElementKind::picture, copy.angle = static_cast<int16_t>(angle), copy.size_kept = 1;
            copy.left = static_cast<int16_t>(10 + 90 * elements.size());
            copy.top = 20, copy.box_width = copy.box_height = 60;
            copy.bitmap = is_same ? picture : DibDraft(picture).finish();
        }
        pages.add_page([&](HDC dc) { draw_element_array(dc, {label.document, view}, elements, {100, 100}); });
    }
    const std::vector<std::string> seen = pages.read("identify -format %#");
    EXPECT_EQ(seen[1], seen[0]);
}

// Each page of a banner shows but a part of a picture across it: the rest would take long and much memory.
TEST(PrintedLabel, DotsAreLaidOnTheirGroundWhereTheyAreSeen)
{
    const Dib dots = dotted_wedge();
    constexpr RECT place = {100, 100, 433, 433};
    PrintedPages pages;
    for (const int width : {1000, 100})
        pages.add_page([&](HDC dc) {
            for (int left = 0; left < 1000; left += width) {
                const SavedDc saved(dc);
                IntersectClipRect(dc, left, 0, left + width, 1000);
                draw_picture(dc, dots, place, {}, [&](const RECT& seen) {
                    EXPECT_LE(width_of(seen), width);
                    DibDraft ground(width_of(seen), height_of(seen), 24);
                    for (int y = 0; y < height_of(seen); ++y)
                        std::fill_n(ground.row(y), 3 * width_of(seen), uint8_t{200});
                    return ground.finish();
                });
            }
        });
    const std::vector<std::string> seen = pages.read("identify -format %#");
    EXPECT_EQ(seen[1], seen[0]);
}
