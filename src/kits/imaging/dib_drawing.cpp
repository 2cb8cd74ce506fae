#include "kits/imaging/dib_drawing.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <tuple>
#include <vector>

#include "kits/imaging/dib_rows.h"
#include "kits/imaging/dib_transform.h"
#include "support/gdi.h"

static bool copy(HDC dc, const BITMAPINFO* info, const uint8_t* rows, const RECT& place, DWORD operation)
{
    const int drawn =
        StretchDIBits(dc, place.left, place.top, width_of(place), height_of(place), 0, 0, info->bmiHeader.biWidth,
                      info->bmiHeader.biHeight, rows, info, DIB_RGB_COLORS, operation);
    return drawn != 0 && drawn != static_cast<int>(GDI_ERROR);
}

// For drivers that refuse a whole picture.
static bool copy_row_by_row(HDC dc, const Dib& dib, const RECT& place, DWORD operation)
{
    Bytes one_row(dib.packed().begin(), dib.packed().begin() + (dib.rows() - dib.packed().data()));
    auto* info = reinterpret_cast<BITMAPINFO*>(one_row.data());
    info->bmiHeader.biHeight = 1;
    info->bmiHeader.biSizeImage = static_cast<DWORD>(dib_row_size(dib.width(), dib.bits_per_pixel()));
    const double row_height = static_cast<double>(height_of(place)) / dib.height();
    for (int y = 0; y < dib.height(); y++) {
        const LONG top = place.top + static_cast<LONG>(std::floor(row_height * y));
        const LONG bottom = top + static_cast<LONG>(std::ceil(row_height));
        if (!copy(dc, info, dib.row(y), {place.left, top, place.right, bottom}, operation))
            return y > 0;
    }
    return true;
}

static bool copy(HDC dc, const Dib& dib, const RECT& place, DWORD operation)
{
    if (!dib)
        return false;
    const SavedDc saved(dc);
    SetStretchBltMode(dc, COLORONCOLOR);
    return copy(dc, dib.info(), dib.rows(), place, operation) || copy_row_by_row(dc, dib, place, operation);
}

bool PictureLook::operator==(const PictureLook& other) const
{
    const auto as_tuple = [](const PictureLook& look) {
        const RECT part = look.part.value_or(RECT{});
        return std::tuple(look.angle, look.mirrored, look.transparent, look.whole_ink, part.left, part.top, part.right,
                          part.bottom);
    };
    return as_tuple(*this) == as_tuple(other);
}

static SIZE shown_size(const Dib& dib, const PictureLook& look)
{
    const RECT whole = {0, 0, dib.width(), dib.height()};
    RECT part = whole;
    if (look.part)
        IntersectRect(&part, &whole, &*look.part);
    return {width_of(part), height_of(part)};
}

// How many pixels a picture of that size needs before it is turned: no more than the device can show. Drawings get more
// where a slanting edge would be coarse.
static SIZE useful_size(SIZE own, bool is_drawing, int angle, SIZE place)
{
    constexpr double most_pixels = 4e6;
    if (angle % 90 == 0)
        return angle % 180 ? SIZE{std::min(own.cx, place.cy), std::min(own.cy, place.cx)}
                           : SIZE{std::min(own.cx, place.cx), std::min(own.cy, place.cy)};
    const SIZE turned = pic_rotated_size(own, angle);
    const double most = is_drawing ? std::max(std::sqrt(most_pixels / own.cx / own.cy), 1.0) : 1;
    const double scale = std::min(std::max(double{1} * place.cx / turned.cx, double{1} * place.cy / turned.cy), most);
    const auto scaled = [scale](int length) { return std::max(static_cast<LONG>(std::lround(length * scale)), 1L); };
    return {scaled(own.cx), scaled(own.cy)};
}

static Dib turned(const Dib& dib, const PictureLook& look)
{
    return pic_rotate_dib(look.mirrored ? pic_mirror_dib(dib) : dib, look.angle, Corners::free);
}

// Boxes that cover what there is of a picture stretched to a size, from top to bottom. Equal rows share theirs: a
// barcode gives one for each bar. Cells are so many pixels wide and high.
constexpr int least_cover = 51;  // thin lines stay

static std::vector<RECT> boxes_of(const Dib& picture, SIZE size, int cell)
{
    const int width = picture.width(), height = picture.height();
    const auto column = [&](int x) { return static_cast<LONG>(int64_t{std::min(x * cell, width)} * size.cx / width); };
    const auto row = [&](int y) { return static_cast<LONG>(int64_t{std::min(y * cell, height)} * size.cy / height); };
    const auto is_covered = [&](int cell_x, int cell_y) {
        for (int y = cell_y * cell; y < std::min((cell_y + 1) * cell, height); y++)
            for (int x = cell_x * cell; x < std::min((cell_x + 1) * cell, width); x++)
                if (picture.row(y)[x * 4 + 3] >= least_cover)
                    return true;
        return false;
    };
    const auto same_columns = [](const RECT& a, const RECT& b) { return a.left == b.left && a.right == b.right; };
    std::vector<RECT> boxes, runs;
    size_t row_above = 0;  // where its boxes begin
    for (int y = 0; y * cell < height; y++) {
        runs.clear();
        for (int x = 0; x * cell < width; x++) {
            const int start = x;
            while (x * cell < width && is_covered(x, y))
                x++;
            if (x > start)
                runs.push_back({column(start), row(y), column(x), row(y + 1)});
        }
        const auto above = boxes.begin() + row_above;
        if (std::equal(above, boxes.end(), runs.begin(), runs.end(), same_columns)) {
            std::for_each(above, boxes.end(), [&](RECT& box) { box.bottom = row(y + 1); });
        } else {
            row_above = boxes.size();
            boxes.insert(boxes.end(), runs.begin(), runs.end());
        }
    }
    return boxes;
}

// Joins halves: one box after the other takes a time that grows with the square of their number.
static UniqueRegion region_of(std::span<const RECT> boxes)
{
    if (boxes.size() < 2)
        return UniqueRegion(boxes.empty() ? CreateRectRgn(0, 0, 0, 0) : CreateRectRgnIndirect(boxes.data()));
    const size_t half = boxes.size() / 2;
    UniqueRegion region = region_of(boxes.first(half));
    CombineRgn(region.get(), region.get(), region_of(boxes.subspan(half)).get(), RGN_OR);
    return region;
}

struct Cover {
    UniqueRegion region;
    bool is_exact;
};

// Where greys are made of dots, nobody looks through between them: such places are covered whole.
static Cover cover_of(const Dib& picture, SIZE size, bool exactly)
{
    constexpr size_t most_boxes = 20000;
    int cell = 1;
    std::vector<RECT> boxes = boxes_of(picture, size, cell);
    while (!exactly && boxes.size() > most_boxes)
        boxes = boxes_of(picture, size, cell *= 2);
    return {region_of(boxes), cell == 1};
}

// The colour of all that is covered, when it is but one
static std::optional<COLORREF> only_ink(const Dib& picture)
{
    const uint8_t* ink = nullptr;
    for (int y = 0; y < picture.height(); y++)
        for (int x = 0; x < picture.width(); x++) {
            const uint8_t* pixel = picture.row(y) + x * 4;
            if (!pixel[3])
                continue;
            ink = ink ? ink : pixel;
            if (pixel[3] != 255 || !std::equal(ink, ink + 3, pixel))
                return std::nullopt;
        }
    return ink ? std::optional(RGB(ink[2], ink[1], ink[0])) : std::nullopt;
}

// For paper, where a region leaves out what shines through. Printers may round the picture otherwise than its region:
// what an exact one leaves out has the colour of what lies beside it. Greys made of black and white stay greys.
static Dib without_cover(const Dib& picture, bool is_on_white, bool is_exact)
{
    const auto seen = [&](int x, int y) {
        const uint8_t* seen = picture.row(y) + x * 4;
        if (is_exact && seen[3] < least_cover)
            for (const auto& [beside, below] : {POINT{x - 1, y}, POINT{x + 1, y}, POINT{x, y - 1}, POINT{x, y + 1}})
                if (beside >= 0 && beside < picture.width() && below >= 0 && below < picture.height() &&
                    picture.row(below)[beside * 4 + 3] > seen[3])
                    seen = picture.row(below) + beside * 4;
        return seen;
    };
    DibDraft draft(picture.width(), picture.height(), 24);
    for (int y = 0; draft && y < picture.height(); y++) {
        uint8_t* to = draft.row(y);
        for (int x = 0; x < picture.width(); x++) {
            const uint8_t* from = seen(x, y);
            for (int i = 0; i < 3; i++)
                *to++ = static_cast<uint8_t>(is_on_white || !from[3] ? from[i] + 255 - from[3]
                                                                     : std::min(from[i] * 255 / from[3], 255));
        }
    }
    return draft.finish();
}

// Pixels between ink and nothing are one or the other: partly covered they would be a pale seam on a coloured ground.
// Greys made of dots have no such places.
static Dib with_hard_edges(const Dib& picture)
{
    const auto is_edge = [&](int x, int y) {
        constexpr int reach = 2;  // edges of turned drawings are that wide
        uint8_t least = 255, most = 0;
        for (int below = std::max(y - reach, 0); below <= std::min(y + reach, picture.height() - 1); below++)
            for (int beside = std::max(x - reach, 0); beside <= std::min(x + reach, picture.width() - 1); beside++) {
                const uint8_t cover = picture.row(below)[beside * 4 + 3];
                least = std::min(least, cover), most = std::max(most, cover);
            }
        return least < least_cover && most > 255 - least_cover;
    };
    DibDraft draft(picture.width(), picture.height(), 32);
    for (int y = 0; draft && y < picture.height(); y++)
        for (int x = 0; x < picture.width(); x++) {
            const uint8_t *from = picture.row(y) + x * 4, cover = from[3];
            const bool is_hardened = cover > 0 && cover < 255 && is_edge(x, y);
            for (int i = 0; i < 4; i++)
                draft.row(y)[x * 4 + i] = !is_hardened  ? from[i]
                                          : cover < 128 ? 0
                                                        : std::min(from[i] * 255 / cover, 255);
        }
    return draft.finish();
}

static bool is_black_on_white(const Dib& dib)
{
    const auto has = [&dib](uint32_t value) {
        return std::ranges::any_of(dib.colors(), [value](const RGBQUAD& color) { return rgb_value(color) == value; });
    };
    return dib.bits_per_pixel() == 1 && has(0) && has(0xFFFFFF);
}

// Black that covers as much as the greys are dark
static UniqueBitmap black_of(const Dib& greys)
{
    PixelBitmap black(greys.width(), greys.height());
    for (int y = 0; black.pixels && y < black.height; y++)
        std::transform(greys.row(y), greys.row(y) + black.width, &black.pixel(0, y),
                       [](uint8_t grey) { return (255u - grey) << 24; });
    return std::move(black.bitmap);
}

static UniqueBitmap bitmap_of(const Dib& picture)
{
    void* rows = nullptr;
    UniqueBitmap bitmap(CreateDIBSection(nullptr, picture.info(), DIB_RGB_COLORS, &rows, nullptr, 0));
    if (bitmap)
        std::copy(picture.rows(), picture.packed().data() + picture.packed().size(), static_cast<uint8_t*>(rows));
    return bitmap;
}

// A picture made ready for one size and look.
struct PreparedPicture {
    PictureLook look;
    SIZE pixels;                       // of the picture before it is turned
    SIZE paper = {};                   // its place there, in pixels of the printer
    Dib picture = {};                  // none = the picture itself, which must not own itself
    UniqueBitmap blended = {};         // instead of it, where something shines through on a screen
    UniqueRegion covered = {};         // of its place, elsewhere
    std::optional<COLORREF> ink = {};  // which fills that, without a picture
    DWORD operation = SRCCOPY;         // of the picture with what is there

    bool is_for(const PreparedPicture& other) const
    {
        const auto same = [](SIZE a, SIZE b) { return a.cx == b.cx && a.cy == b.cy; };
        return look == other.look && same(pixels, other.pixels) && same(paper, other.paper);
    }
};

struct KeptPictures {
    std::vector<PreparedPicture> looks;  // the last ones: on the work surface, in a preview, on paper
    std::vector<Dib> halves;             // each half as wide as the one before
    PictureLook look_of_halves;
};

// What of the picture is shown, as it covers the ground, in a size. Zooming starts from the smallest copy that has
// enough pixels.
static Dib shown_part(const Dib& dib, const PictureLook& look, SIZE pixels, KeptPictures& kept)
{
    constexpr int worthwhile = 500;
    const auto part = [&] { return look.part ? pic_crop_dib(dib, *look.part) : dib; };
    const auto rows = [&](const Dib& part) {
        return look.transparent          ? ColorRows::covering(part, look.transparent)
               : is_black_on_white(part) ? ColorRows(part, 8)
                                         : ColorRows(part);
    };
    SIZE size = shown_size(dib, look);
    if (pixels.cx >= size.cx && pixels.cy >= size.cy) {
        const Dib sharp = pic_resize_dib(part(), pixels.cx, pixels.cy, Scaling::exact);
        return look.transparent ? rows(sharp).all() : sharp;
    }
    size_t times = 0;
    for (; size.cx / 2 >= pixels.cx && size.cy / 2 >= pixels.cy && size.cx > worthwhile; times++)
        size = {size.cx / 2, size.cy / 2};
    if (!times)
        return pic_resize(rows(part()), pixels.cx, pixels.cy, Scaling::smooth);
    if (const PictureLook shown = {.transparent = look.transparent, .part = look.part};
        !(kept.look_of_halves == shown)) {
        kept.halves.clear();
        kept.look_of_halves = shown;
    }
    if (kept.halves.empty())
        kept.halves.push_back(pic_halve(rows(part())));
    const auto as_it_is = [](const Dib& half) { return ColorRows(half, half.bits_per_pixel()); };
    while (kept.halves.size() < times)
        kept.halves.push_back(pic_halve(as_it_is(kept.halves.back())));
    return pic_resize(as_it_is(kept.halves[times - 1]), pixels.cx, pixels.cy, Scaling::smooth);
}

static void prepare(PreparedPicture& prepared, const Dib& dib, KeptPictures& kept)
{
    PictureLook look = prepared.look;
    const SIZE pixels = prepared.pixels;
    const bool is_straight = look.angle % 90 == 0;
    const bool is_black_ink =
        !prepared.paper.cx && is_straight && look.transparent == RGB(255, 255, 255) && is_black_on_white(dib);
    if (is_black_ink)
        look.transparent = {};
    Dib shown = shown_part(dib, look, pixels, kept);
    if (!look.transparent && !is_straight)
        shown = ColorRows::covering(shown, {}).all();
    shown = turned(shown, look);
    if (is_black_ink && shown.bits_per_pixel() == 8) {
        prepared.blended = black_of(shown);
    } else if (!look.transparent && is_straight) {
        prepared.operation = is_black_ink ? SRCAND : SRCCOPY;
        if (!(shown == dib))
            prepared.picture = shown;
    } else if (!prepared.paper.cx) {
        prepared.blended = bitmap_of(shown);
    } else if (shown) {
        const bool is_drawing = dib.bits_per_pixel() == 1;
        if (is_drawing && !look.whole_ink)  // codes keep each line
            shown = with_hard_edges(shown);
        Cover cover = cover_of(shown, prepared.paper, look.whole_ink);
        prepared.covered = std::move(cover.region);
        if (cover.is_exact)
            prepared.ink = look.whole_ink ? RGB(0, 0, 0) : only_ink(shown);
        const bool is_as_stored = is_drawing && !look.angle && !look.mirrored && !look.part &&
                                  pixels.cx == dib.width() && pixels.cy == dib.height();
        if (!prepared.ink && !is_as_stored)  // with a bit a pixel
            prepared.picture = without_cover(shown, is_drawing, cover.is_exact);
    }
}

static const PreparedPicture& prepared(const Dib& dib, const PictureLook& look, SIZE place, bool on_screen)
{
    constexpr size_t most = 3;
    auto& memory = dib.kept_for_drawing();
    if (!memory)
        memory = std::make_shared<KeptPictures>();
    auto& kept = *static_cast<KeptPictures*>(memory.get());
    PreparedPicture wanted = {look, useful_size(shown_size(dib, look), dib.bits_per_pixel() == 1, look.angle, place)};
    if (!on_screen || look.whole_ink)
        wanted.paper = place;
    const auto found = std::ranges::find_if(kept.looks, [&](const PreparedPicture& p) { return p.is_for(wanted); });
    if (found != kept.looks.end())
        return *found;
    if (kept.looks.size() == most)
        kept.looks.erase(kept.looks.begin());
    prepare(wanted, dib, kept);
    return kept.looks.emplace_back(std::move(wanted));
}

static bool blend(HDC dc, HBITMAP bitmap, const RECT& place)
{
    const MemoryDc memory(dc, bitmap);
    BITMAP size;
    GetObjectA(bitmap, sizeof size, &size);
    return AlphaBlend(dc, place.left, place.top, width_of(place), height_of(place), memory, 0, 0, size.bmWidth,
                      size.bmHeight, {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
}

// The place on the device: clip regions know no logical units.
static RECT device_place(HDC dc, RECT place)
{
    LPtoDP(dc, reinterpret_cast<POINT*>(&place), 2);
    return place;
}

static bool draw(HDC dc, const Dib& dib, const RECT& place, const PictureLook& look)
{
    const RECT on_device = device_place(dc, place);
    const SIZE shown = shown_size(dib, look);
    if (!shown.cx || IsRectEmpty(&on_device))
        return false;
    const bool on_screen = GetDeviceCaps(dc, TECHNOLOGY) == DT_RASDISPLAY;
    const PreparedPicture& ready = prepared(dib, look, {width_of(on_device), height_of(on_device)}, on_screen);
    if (ready.blended)
        return blend(dc, ready.blended.get(), place);
    const SavedDc saved(dc);
    if (ready.covered) {
        OffsetRgn(ready.covered.get(), on_device.left, on_device.top);
        ExtSelectClipRgn(dc, ready.covered.get(), RGN_AND);
        OffsetRgn(ready.covered.get(), -on_device.left, -on_device.top);
    }
    if (!ready.ink)
        return copy(dc, ready.picture ? ready.picture : dib, place, ready.operation);
    fill_area(dc, place, *ready.ink);
    return true;
}

bool draw_picture(HDC dc, const Dib& dib, const RECT& place, PictureLook look)
{
    if (!look.transparent && dib.bits_per_pixel() == 1)
        look.transparent = RGB(255, 255, 255);
    return draw(dc, dib, place, look);
}

bool draw_dib_stretched(HDC dc, const Dib& dib, const RECT& place) { return draw(dc, dib, place, {}); }
