#include <gtest/gtest.h>

#include "barcode/barcode_element.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "render/label_painter.h"
#include "support/gdi.h"
#include "text/text_metrics.h"
#include "timing.h"

static ElementRecord& add(Elements& elements, ElementKind kind)
{
    const int number = static_cast<int>(elements.size());
    ElementRecord& element = elements.emplace_back();
    element.kind = kind, element.size_kept = 1;
    element.left = static_cast<int16_t>(10 + number % 10 * 70),
    element.top = static_cast<int16_t>(10 + number / 10 * 60);
    element.face_name = "Arial", element.font_height = -42;
    return element;
}

static Elements full_label()
{
    Elements elements;
    for (int i = 0; i < 40; ++i)
        add(elements, ElementKind::text).text = "Artikel " + std::to_string(i);
    for (int i = 0; i < 30; ++i) {
        ElementRecord& shape = add(elements, ElementKind::shape);
        shape.set_ends({shape.left, shape.top}, {shape.left + 50, shape.top + 40});
        shape.strike_out = 4, shape.weight = 1, shape.color = RGB(200, 220, 255);
    }
    const Dib photo = DibDraft(200, 150, 24).finish();
    for (int i = 0; i < 20; ++i) {
        ElementRecord& picture = add(elements, ElementKind::picture);
        picture.bitmap = photo, picture.box_width = 160, picture.box_height = 120;
    }
    for (int i = 0; i < 10; ++i) {
        ElementRecord& barcode = add(elements, ElementKind::barcode);
        barcode.text = "EAN 8", barcode.source = "96385074", barcode.box_width = 67, barcode.box_height = 50;
    }
    return elements;
}

// What somebody writes who needs this one label and nothing else: places and bars are known beforehand
struct BareLabel {
    struct Text {
        LOGFONTA font;
        POINT place;
        std::string text;
    };
    struct Picture {
        RECT place;
        Dib dib;
    };
    std::vector<Text> texts;
    std::vector<RECT> shapes, bars;
    std::vector<Picture> pictures;

    BareLabel(const Scene& scene, const Elements& elements)
    {
        for (const ElementRecord& element : elements) {
            const RECT box = geo_get_element_view_box(scene, element);
            if (element.kind == ElementKind::text)
                texts.push_back({text_element_font(element, geo_get_font_height(scene.view, element)),
                                 {box.left, box.top},
                                 element.text});
            else if (element.kind == ElementKind::shape)
                shapes.push_back(box);
            else if (element.kind == ElementKind::picture)
                pictures.push_back({box, element.bitmap});
            else
                add_bars(*bc_element_symbol(element), box);
        }
    }

    void add_bars(const BarSymbol& symbol, const RECT& box)
    {
        for (const BarSymbol::Bar& bar : symbol.bars)
            bars.push_back({box.left + LONG(bar.x), box.top + LONG(bar.y), box.left + LONG(bar.x + bar.width),
                            box.top + LONG(bar.y + bar.height)});
    }

    void draw(HDC dc) const
    {
        SetBkMode(dc, TRANSPARENT);
        for (const Text& text : texts) {
            const HFONT font = CreateFontIndirectA(&text.font);
            const HGDIOBJ before = SelectObject(dc, font);
            TextOutA(dc, text.place.x, text.place.y, text.text.c_str(), static_cast<int>(text.text.size()));
            SelectObject(dc, before);
            DeleteObject(font);
        }
        for (const RECT& shape : shapes) {
            const HPEN pen = CreatePen(PS_SOLID, 1, 0);
            const HBRUSH brush = CreateSolidBrush(RGB(200, 220, 255));
            const HGDIOBJ pen_before = SelectObject(dc, pen), brush_before = SelectObject(dc, brush);
            Rectangle(dc, shape.left, shape.top, shape.right, shape.bottom);
            SelectObject(dc, pen_before), SelectObject(dc, brush_before);
            DeleteObject(pen), DeleteObject(brush);
        }
        SetStretchBltMode(dc, COLORONCOLOR);
        for (const Picture& picture : pictures)
            StretchDIBits(dc, picture.place.left, picture.place.top, width_of(picture.place), height_of(picture.place),
                          0, 0, picture.dib.width(), picture.dib.height(), picture.dib.rows(), picture.dib.info(),
                          DIB_RGB_COLORS, SRCCOPY);
        for (const RECT& bar : bars)
            FillRect(dc, &bar, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    }
};

TEST(Painter, FullLabelCostsAtMostTwiceTheBareCalls)
{
    Document document;
    document.format.label_width = 200, document.format.label_height = 170;
    document.elements() = full_label();
    View view;
    geo_apply_label_size(document, view);
    const Scene scene = {document, view};
    const BareLabel bare(scene, document.elements());
    const WindowDc screen(nullptr);
    const MemoryDc canvas(screen, view.label_width_px, view.label_height_px);
    const RECT area = {0, 0, view.label_width_px, view.label_height_px};

    const auto ten_times = [](auto work) {
        return [=] {
            for (int i = 0; i < 10; ++i)
                work();
        };
    };
    const double by_hand = fastest_ms("label of 100 elements, bare calls, 10 x", 20, ten_times([&] {
                                          FillRect(canvas, &area, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
                                          bare.draw(canvas);
                                      }));
    const double painted = fastest_ms("the same painted, 10 x", 20, ten_times([&] { draw_label(canvas, scene); }));
    EXPECT_LE(painted, 2 * by_hand);
}
