#include "print/paper_lacks.h"

#include <algorithm>

#include "barcode/barcode_size.h"
#include "doc/element_kinds.h"
#include "geometry/barcode_place.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/widest_appearance.h"
#include "render/element_drawer.h"
#include "render/sheet_contents.h"
#include "support/gdi.h"
#include "support/measure.h"

// As a preview shows it
template <typename Draw>
static PixelBitmap drawn_there(const Scene& scene, const RECT& place, const Draw& draw)
{
    PixelBitmap drawn(width_of(place), height_of(place));
    if (!drawn.pixels)
        return drawn;
    View view = scene.view;
    view.target = View::preview;
    const MemoryDc dc(nullptr, drawn.bitmap.get());
    fill_area(dc, {0, 0, drawn.width, drawn.height}, RGB(255, 255, 255));
    draw(dc, Scene{scene.document, view}, POINT{-place.left, -place.top});
    GdiFlush();
    return drawn;
}

template <typename IsSought>
static int count_pixels(const PixelBitmap& drawn, const IsSought& is_sought)
{
    int count = 0;
    for (int y = 0; drawn.pixels && y < drawn.height; ++y)
        for (int x = 0; x < drawn.width; ++x)
            count += is_sought(x, y);
    return count;
}

template <typename Draw, typename IsSought>
static bool is_drawn_there(const Scene& scene, const RECT& place, const Draw& draw, const IsSought& is_sought)
{
    const PixelBitmap drawn = drawn_there(scene, place, draw);
    return count_pixels(drawn, [&](int x, int y) { return is_sought(drawn.colour(x, y)); }) > 0;
}

// ---- Letters

// Pictures may be clear where the letters are.
static bool is_hidden_by_pictures(const Scene& scene, const Elements& elements, const ElementRecord& text)
{
    const auto may_lie_above = [&](const ElementRecord& other) {
        return &other > &text && other.has_picture() && !is_left_out(scene.view, other);
    };
    if (std::ranges::none_of(elements, may_lie_above))
        return false;
    const RECT place = geo_get_element_screen_box(scene, geo_get_printed_appearance(scene.document, elements, text));
    const auto lies_above = [&](const ElementRecord& other) {
        if (!may_lie_above(other))
            return false;
        const RECT box = geo_get_element_screen_box(scene, other);
        RECT common;
        return IntersectRect(&common, &box, &place) != 0;
    };
    const auto count_letters = [&](bool below_pictures) {  // what changes with their colour
        const auto draw_in = [&](COLORREF color) {
            ElementRecord letters = text;
            letters.color = color, letters.set_state(state_opaque_text | state_char_colors, false);
            return drawn_there(scene, place, [&](HDC dc, const Scene& seen, POINT corner) {
                OffsetViewportOrgEx(dc, corner.x, corner.y, nullptr);
                draw_element(dc, seen, elements, letters);
                for (const ElementRecord& other : elements)
                    if (below_pictures && lies_above(other))
                        draw_element(dc, seen, elements, other);
            });
        };
        const PixelBitmap black = draw_in(RGB(0, 0, 0)), white = draw_in(RGB(255, 255, 255));
        return count_pixels(black,
                            [&](int x, int y) { return white.pixels && black.colour(x, y) != white.colour(x, y); });
    };
    constexpr double most = 0.98;  // else a letter is missing
    return std::ranges::any_of(elements, lies_above) && count_letters(true) < most * count_letters(false);
}

// ---- Barcodes

static bool is_dark(COLORREF colour)
{
    constexpr int half_dark = 150;  // of 255: readers see light grounds as white
    const int grey = (GetRValue(colour) * 3 + GetGValue(colour) * 6 + GetBValue(colour)) / 10;
    return std::min<int>(grey, GetRValue(colour)) < half_dark;  // in their red light green is dark, too
}

static bool is_white_disturbed(const Scene& scene, const Elements& elements, const ElementRecord& barcode)
{
    const RECT place = geo_get_place_for_readers(scene, barcode);
    const auto reaches_it = [&](const ElementRecord& element) {
        const ElementRecord printed = geo_get_printed_appearance(scene.document, elements, element);
        const RECT box = geo_get_element_screen_box(scene, printed);
        RECT common;
        return &element != &barcode && IntersectRect(&common, &box, &place);
    };
    const bool has_ground = scene.document.background.kind != LabelBackground::none;
    if (IsRectEmpty(&place) || (!has_ground && std::ranges::none_of(elements, reaches_it)))
        return false;

    Elements others = elements;  // in their order: fields name each other by it
    others[&barcode - elements.data()].set_state(state_not_printed, true);
    const auto draw = [&](HDC dc, const Scene& seen, POINT corner) { draw_element_array(dc, seen, others, corner); };
    return is_drawn_there(scene, place, draw, is_dark);
}

// Also where coarse dots leave them narrower than they were made
static bool has_narrow_bars(const Scene& scene, const ElementRecord& barcode)
{
    if (bc_has_narrow_bars(barcode))
        return true;
    if (!barcode.is_barcode())
        return false;
    constexpr double harmless = 0.85;
    const RECT place = geo_get_barcode_place(scene, barcode);
    const bool lies = geo_add_orientation(scene.view, barcode.angle) % 180 == 0;
    ElementRecord printed = barcode;
    printed.box_width = rounded((lies ? width_of(place) : height_of(place)) * scene.view.zoom / harmless);
    return bc_has_narrow_bars(printed);
}

// ---- The edge of the paper

// What shall be seen of it: pictures may fill what is cut away beyond the label.
static RECT box_on_label(const Scene& scene, const ElementRecord& printed, const RECT& label)
{
    RECT box = geo_get_exact_box(scene, printed);
    if (printed.has_picture())
        IntersectRect(&box, &box, &label);
    return box;
}

// The transparent or white border of a picture may lie there, and the room above large letters.
static bool is_cut_off(const Scene& scene, POINT corner, const Elements& elements, const ElementRecord& element,
                       const RECT& box, SIZE printed_px)
{
    const int rounding = cut(0.5 / scene.view.zoom) + 1;  // places are whole units
    const RECT reached = {-rounding - corner.x, -rounding - corner.y, printed_px.cx + rounding - corner.x,
                          printed_px.cy + rounding - corner.y};
    const auto draw = [&](HDC dc, const Scene& seen, POINT origin) {
        OffsetViewportOrgEx(dc, origin.x, origin.y, nullptr);
        draw_element(dc, seen, elements, element);
    };
    constexpr COLORREF white = RGB(255, 255, 255);
    const auto is_ink = [](COLORREF color) { return color != white; };
    const bool has_border = element.has_picture() || (element.is_text() && element.color != white);
    const auto loses_ink = [&](const RECT& beyond) {
        RECT lost;
        return IntersectRect(&lost, &box, &beyond) && (!has_border || is_drawn_there(scene, lost, draw, is_ink));
    };
    return loses_ink({box.left, box.top, reached.left, box.bottom}) ||
           loses_ink({box.left, box.top, box.right, reached.top}) ||
           loses_ink({reached.right, box.top, box.right, box.bottom}) ||
           loses_ink({box.left, reached.bottom, box.right, box.bottom});
}

// ---- Pages

static void look_at(PaperSide& page, int label, int part, const Document& sheet, PlacedContents placed,
                    const PrinterPaper& paper)
{
    placed.view.filled_in_only = paper.filled_in_only;
    const Scene scene = {sheet, placed.view};
    const Elements& elements = part < 0 ? sheet.labels[label].elements : sheet.parts[part];
    RECT place = part < 0 ? ovl_get_label_rect(paper.place, sheet.format, label)
                          : ovl_get_part_rect(paper.place, sheet.format, part);
    OffsetRect(&place, -placed.corner.x, -placed.corner.y);
    for (const ElementRecord& element : elements) {
        if (is_left_out(scene.view, element) || element.kind == ElementKind::memo)
            continue;
        const ElementRecord printed = geo_get_printed_appearance(sheet, elements, element);
        const auto note = [&](Lack lack) { page.misfits.push_back({label, part, doc_summary(printed), lack}); };
        const auto is_told = [&](Lack lack) {  // alone, or as one of two that run into each other
            const std::string name = doc_summary(printed);
            return std::ranges::any_of(page.misfits, [&](const Misfit& misfit) {
                return misfit.lack == lack && misfit.label == label && misfit.part == part &&
                       (misfit.element == name || misfit.element.starts_with(name + " + ") ||
                        misfit.element.ends_with(" + " + name));
            });
        };
        if (element.is_text() && !is_told(Lack::gap) && is_hidden_by_pictures(scene, elements, element))
            note(Lack::gap);
        if (has_narrow_bars(scene, element))
            note(Lack::bars);
        if (is_white_disturbed(scene, elements, element))
            note(Lack::white);
        const bool may_be_cut =
            is_told(Lack::room) || placed.view.target != View::printer || element.has_state(state_may_leave_label);
        if (!may_be_cut &&
            is_cut_off(scene, placed.corner, elements, element, box_on_label(scene, printed, place), paper.printed_px))
            note(Lack::paper);
    }
}

SheetPages prt_look_at_paper(const SheetPages& pages, const FindPaper& find_paper)
{
    SheetPages looked_at = pages;
    looked_at.compose = [compose = pages.compose, format = pages.format, find_paper](int number) {
        constexpr double fine_px_per_mm = 300 / 25.4;
        PaperSide page = compose(number);
        const PrinterPaper paper = find_paper ? find_paper(page) : PrinterPaper{format, {.px_per_mm = fine_px_per_mm}};
        const View::Target target = find_paper ? View::printer : View::preview;
        for (Document sheet : page.sheets) {
            prt_lay_onto_sheet(sheet, paper.format);
            for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label)
                look_at(page, label, -1, sheet, place_label_contents(sheet, label, paper.place, target), paper);
            for (int part = 0; part < static_cast<int>(sheet.parts.size()); ++part)
                look_at(page, -1, part, sheet, place_part_contents(sheet, part, paper.place, target), paper);
        }
        return page;
    };
    return looked_at;
}
