#include "kits/imaging/dib_drawing.h"

#include <algorithm>
#include <cmath>
#include <list>
#include <span>
#include <tuple>
#include <vector>

#include "kits/imaging/dib_remap.h"
#include "kits/imaging/dib_rows.h"
#include "kits/imaging/dib_transform.h"
#include "kits/imaging/kept.h"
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
        const SIZE form = look.form.value_or(SIZE{});
        return std::tuple(look.angle, look.mirrored, look.transparent, look.whole_ink, part.left, part.top, part.right,
                          part.bottom, form.cx, form.cy);
    };
    return as_tuple(*this) == as_tuple(other);
}

static RECT shown_part(const Dib& dib, const PictureLook& look)
{
    const RECT whole = {0, 0, dib.width(), dib.height()};
    RECT part = whole;
    if (look.part)
        IntersectRect(&part, &whole, &*look.part);
    return part;
}

static SIZE size_of(const RECT& area) { return {width_of(area), height_of(area)}; }

static SIZE scaled(SIZE size, double scale)
{
    const auto length = [scale](LONG old) { return std::max(static_cast<LONG>(std::lround(old * scale)), 1L); };
    return {length(size.cx), length(size.cy)};
}

// The pixels of what is shown, with more of them along the side that it was stretched to
static SIZE stretched_size(const Dib& dib, const PictureLook& look)
{
    const SIZE own = size_of(shown_part(dib, look)), form = look.form.value_or(own);
    return scaled(form, std::max(double{1} * own.cx / form.cx, double{1} * own.cy / form.cy));
}

// How many pixels a picture of that size needs: no more than the device can show. Turned by a free angle it is the
// turned picture that has them, and drawings get more where a slanting edge would be coarse.
static SIZE useful_size(SIZE own, bool is_drawing, int angle, SIZE place)
{
    constexpr double most_pixels = 4e6;
    if (angle % 90 == 0)
        return angle % 180 ? SIZE{std::min(own.cx, place.cy), std::min(own.cy, place.cx)}
                           : SIZE{std::min(own.cx, place.cx), std::min(own.cy, place.cy)};
    const SIZE turned = pic_rotated_size(own, angle);
    const double most = is_drawing ? std::max(std::sqrt(most_pixels / own.cx / own.cy), 1.0) : 1;
    const double scale = std::min(std::max(double{1} * place.cx / turned.cx, double{1} * place.cy / turned.cy), most);
    return scaled(turned, scale);
}

constexpr int least_cover = 51;  // thin lines stay

// Boxes that cover what there is of a picture stretched to a size, from top to bottom. Equal rows share theirs: a
// barcode gives one for each bar.
static std::vector<RECT> boxes_of(const Dib& picture, SIZE size)
{
    const int width = picture.width(), height = picture.height();
    const auto column = [&](int x) { return static_cast<LONG>(int64_t{x} * size.cx / width); };
    const auto line = [&](int y) { return static_cast<LONG>(int64_t{y} * size.cy / height); };
    const auto same_columns = [](const RECT& a, const RECT& b) { return a.left == b.left && a.right == b.right; };
    std::vector<RECT> boxes, runs;
    size_t row_above = 0;  // where its boxes begin
    for (int y = 0; y < height; y++) {
        runs.clear();
        const uint8_t* row = picture.row(y);
        for (int x = 0; x < width; x++) {
            const int start = x;
            while (x < width && row[x * 4 + 3] >= least_cover)
                x++;
            if (x > start)
                runs.push_back({column(start), line(y), column(x), line(y + 1)});
        }
        const auto above = boxes.begin() + row_above;
        if (std::equal(above, boxes.end(), runs.begin(), runs.end(), same_columns)) {
            std::for_each(above, boxes.end(), [&](RECT& box) { box.bottom = line(y + 1); });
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

// For paper: on white, where greys made of black and white stay greys. Printers may round the picture otherwise than
// its region: what that leaves out has the colour of what lies beside it.
static Dib without_cover(const Dib& picture, bool has_region)
{
    const auto seen = [&](int x, int y) {
        constexpr int farthest = 2;
        const uint8_t* const own = picture.row(y) + x * 4;
        for (int reach = 1; has_region && own[3] < least_cover && reach <= farthest; reach++)
            for (int below = std::max(y - reach, 0); below <= std::min(y + reach, picture.height() - 1); below++)
                for (int beside = std::max(x - reach, 0); beside <= std::min(x + reach, picture.width() - 1); beside++)
                    if (const uint8_t* other = picture.row(below) + beside * 4; other[3] >= least_cover)
                        return other;
        return own;
    };
    DibDraft draft(picture.width(), picture.height(), 24);
    for (int y = 0; draft && y < picture.height(); y++) {
        uint8_t* to = draft.row(y);
        for (int x = 0; x < picture.width(); x++) {
            const uint8_t* from = seen(x, y);
            for (int i = 0; i < 3; i++)
                *to++ = static_cast<uint8_t>(from[i] + 255 - from[3]);
        }
    }
    return draft.finish();
}

static RECT covered_part(const Dib& picture)
{
    RECT part = {picture.width(), picture.height(), 0, 0};
    for (int y = 0; y < picture.height(); y++)
        for (int x = 0; x < picture.width(); x++)
            if (picture.row(y)[x * 4 + 3] >= least_cover)
                part = {std::min<LONG>(part.left, x), std::min<LONG>(part.top, y), std::max<LONG>(part.right, x + 1),
                        y + 1};
    return part;
}

constexpr size_t most_boxes = 20000;  // that drivers bear in a region

static bool has_greys_of_dots(const Dib& picture)
{
    constexpr size_t few = 8;
    size_t covered = 0, greys = 0;
    for (int y = 0; y < picture.height(); y++)
        for (int x = 0; x < picture.width(); x++) {
            const uint8_t cover = picture.row(y)[x * 4 + 3];
            covered += cover > 0;
            greys += cover > 0 && cover < 255;
        }
    return greys > covered / few;
}

static bool covers_all(const Dib& picture)
{
    for (int y = 0; y < picture.height(); y++)
        for (int x = 0; x < picture.width(); x++)
            if (picture.row(y)[x * 4 + 3] < 255)
                return false;
    return true;
}

// Pixels between ink and nothing are one or the other: partly covered they would be a pale seam on a coloured ground.
// Greys made of dots have no such places.
static Dib with_hard_edges(const Dib& picture)
{
    const auto is_edge = [&](int x, int y) {
        constexpr int reach = 2;  // edges of turned drawings are that wide
        const int margin = std::min({x, y, picture.width() - 1 - x, picture.height() - 1 - y});
        uint8_t least = margin < reach ? 0 : 255, most = 0;  // beside the picture lies nothing
        for (int below = std::max(y - reach, 0); below <= std::min(y + reach, picture.height() - 1); below++)
            for (int beside = std::max(x - reach, 0); beside <= std::min(x + reach, picture.width() - 1); beside++) {
                const uint8_t cover = picture.row(below)[beside * 4 + 3];
                least = std::min(least, cover), most = std::max(most, cover);
            }
        return least < least_cover && most > 255 - least_cover;
    };
    DibDraft draft(picture);
    for (int y = 0; draft && y < picture.height(); y++) {
        uint8_t* pixel = draft.row(y);
        for (int x = 0; x < picture.width(); x++, pixel += 4)
            if (const uint8_t cover = pixel[3]; cover > 0 && cover < 255 && is_edge(x, y))
                for (int i = 0; i < 4; i++)
                    pixel[i] = static_cast<uint8_t>(cover < 128 ? 0 : std::min(pixel[i] * 255 / cover, 255));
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

// What a picture is made ready for.
struct Wanted {
    PictureLook look = {};
    SIZE pixels = {};  // none: a copy to make others of
    SIZE paper = {};   // its place there, in pixels of the printer
    RECT part = {};    // of the pixels, when it is turned by a free angle
    int halved = 0;    // the copy, so often

    bool operator==(const Wanted& other) const
    {
        const auto numbers = [](const Wanted& w) {
            return std::tuple(w.pixels.cx, w.pixels.cy, w.paper.cx, w.paper.cy, w.part.left, w.part.top, w.halved);
        };
        return numbers(*this) == numbers(other) && look == other.look;
    }
};

struct PreparedPicture {
    Dib picture = {};                  // none = the picture itself, which must not own itself
    bool is_blended = false;           // something shines through on a screen
    UniqueRegion covered = {};         // of its place, elsewhere
    std::optional<RECT> part = {};     // of its place, that the picture fills; none: all
    std::optional<COLORREF> ink = {};  // which fills that, without a picture
    bool is_dotted = false;            // too much shines through for such a region
    DWORD operation = SRCCOPY;         // of the picture with what is there
};

static PreparedPicture prepare(const Dib& dib, Wanted wanted);

static const PreparedPicture& prepared(const Dib& dib, const Wanted& wanted)
{
    struct KeptPicture {
        Wanted made_for;
        Kept<PreparedPicture> ready;
    };
    using KeptPictures = std::list<KeptPicture>;
    auto& memory = dib.kept_for_drawing();
    if (!memory)
        memory = std::make_shared<KeptPictures>();
    auto& kept = *static_cast<KeptPictures*>(memory.get());
    kept.remove_if([](const KeptPicture& picture) { return picture.ready.is_gone(); });
    auto found = std::ranges::find(kept, wanted, &KeptPicture::made_for);
    if (found == kept.end()) {
        PreparedPicture ready = prepare(dib, wanted);
        size_t bytes = sizeof(KeptPicture) + sizeof ready + (ready.picture ? ready.picture.packed().size() : 0);
        if (ready.covered)  // Windows gives a program 10,000 of them, however small
            bytes += std::max<size_t>(GetRegionData(ready.covered.get(), 0, nullptr), most_kept_bytes / 4000);
        kept.push_front({wanted, Kept(std::move(ready), bytes)});
        found = kept.begin();
    }
    return *found->ready.use();
}

static bool has_holes(const Dib& dib, const PictureLook& look)
{
    return look.transparent || dib.bits_per_pixel() == 32;
}

// What is shown of the picture, halved so often
static ColorRows halved(const Dib& dib, const PictureLook& look, int times)
{
    if (times) {
        const Dib half = prepared(dib, {.look = look, .halved = times}).picture;
        return ColorRows(half, half.bits_per_pixel());
    }
    const Dib part = look.part ? prepared(dib, {.look = {.part = look.part}}).picture : dib;
    return has_holes(dib, look)      ? ColorRows::covering(part, look.transparent)
           : is_black_on_white(part) ? ColorRows(part, 8)
                                     : ColorRows(part);
}

// Zooming starts from the smallest copy that has enough pixels.
static Dib made_smaller(const Dib& dib, const PictureLook& look, SIZE pixels, const RECT& part)
{
    int times = 0;
    for (SIZE size = size_of(shown_part(dib, look)); size.cx / 2 >= pixels.cx && size.cy / 2 >= pixels.cy; times++)
        size = {size.cx / 2, size.cy / 2};
    const ColorRows rows = halved(dib, {.transparent = look.transparent, .part = look.part}, times);
    return pic_resize_part(rows, pixels, part, Scaling::smooth);
}

static Dib straight(const Dib& dib, const PictureLook& look, SIZE pixels)
{
    const SIZE own = size_of(shown_part(dib, look));
    if (pixels.cx < own.cx || pixels.cy < own.cy)
        return made_smaller(dib, look, pixels, {0, 0, pixels.cx, pixels.cy});
    const Dib part = look.part ? pic_crop_dib(dib, *look.part) : dib;
    return has_holes(dib, look) ? ColorRows::covering(part, look.transparent).all() : part;
}

// Turned by a free angle and stretched to a size, of which only a part is wanted
static Dib turned(const Dib& dib, const PictureLook& look, SIZE size, const RECT& part)
{
    const RECT shown = shown_part(dib, look);
    const SIZE own = size_of(shown), form = stretched_size(dib, look), whole = pic_rotated_size(form, look.angle);
    const double scale = std::max(double{1} * size.cx / whole.cx, double{1} * size.cy / whole.cy);
    const SIZE pixels = scaled(form, scale);
    const TurnedPlace place(pixels, look.angle, look.mirrored, size);
    const RECT source = place.source(part);
    if (IsRectEmpty(&source))
        return place.show({}, part);
    if (pixels.cx < own.cx || pixels.cy < own.cy) {
        const Dib seen = made_smaller(dib, look, pixels, source);
        return place.show(has_holes(dib, look) ? seen : ColorRows::covering(seen, {}).all(), part);
    }
    const Dib seen = remapped(dib, width_of(source), height_of(source), [&](int x, int y) {
        return POINT{shown.left + static_cast<LONG>(int64_t{source.left + x} * own.cx / pixels.cx),
                     shown.top + static_cast<LONG>(int64_t{source.top + y} * own.cy / pixels.cy)};
    });
    return place.show(ColorRows::covering(seen, look.transparent).all(), part);
}

static PreparedPicture prepare(const Dib& dib, Wanted wanted)
{
    PreparedPicture ready;
    PictureLook& look = wanted.look;
    if (!wanted.pixels.cx) {
        ready.picture = wanted.halved ? pic_halve(halved(dib, look, wanted.halved - 1)) : pic_crop_dib(dib, *look.part);
        return ready;
    }
    const bool is_straight = look.angle % 90 == 0;
    const bool is_black_ink =
        !wanted.paper.cx && is_straight && look.transparent == RGB(255, 255, 255) && is_black_on_white(dib);
    if (is_black_ink)
        look.transparent = {};
    Dib shown = is_straight ? straight(dib, look, wanted.pixels) : turned(dib, look, wanted.pixels, wanted.part);
    if (is_straight)
        shown = pic_rotate_dib(look.mirrored ? pic_mirror_dib(shown) : shown, look.angle);
    const bool is_black_with_greys = is_black_ink && shown.bits_per_pixel() == 8;
    if (!has_holes(dib, look) && is_straight && !is_black_with_greys) {
        ready.operation = is_black_ink ? SRCAND : SRCCOPY;
        if (!(shown == dib))
            ready.picture = shown;
    } else if (!wanted.paper.cx) {
        ready.picture = shown;
        ready.is_blended = shown.bits_per_pixel() != 32 || !covers_all(shown);
    } else if (shown) {
        ready.is_dotted = !look.whole_ink && has_greys_of_dots(shown);  // codes keep each line
        if (!look.whole_ink && !ready.is_dotted)
            shown = with_hard_edges(shown);
        const std::vector<RECT> boxes = ready.is_dotted ? std::vector<RECT>() : boxes_of(shown, wanted.paper);
        ready.is_dotted |= !look.whole_ink && boxes.size() > most_boxes;
        if (!ready.is_dotted) {
            ready.covered = region_of(boxes);
            ready.ink = look.whole_ink ? RGB(0, 0, 0) : only_ink(shown);
        }
        const bool is_as_stored = dib.bits_per_pixel() == 1 && look == PictureLook{.transparent = RGB(255, 255, 255)} &&
                                  wanted.pixels.cx == dib.width() && wanted.pixels.cy == dib.height();
        if (!ready.ink && !is_as_stored)  // with a bit a pixel
            ready.picture = without_cover(shown, !ready.is_dotted);
        if (ready.picture && !ready.is_dotted && !boxes.empty()) {  // drivers that cut the rest off move what they draw
            ready.picture = pic_crop_dib(ready.picture, covered_part(shown));
            GetRgnBox(ready.covered.get(), &ready.part.emplace());
        }
    }
    return ready;
}

// Lays on the ground what a picture of 32 bits covers, or black as much as greys are dark. It goes in strips: new
// memory for all of it takes longer than the drawing.
static bool blend(HDC dc, const Dib& picture, const RECT& place)
{
    constexpr int most_rows = 64;
    PixelBitmap strip(picture.width(), std::min(most_rows, picture.height()));
    if (!strip.pixels)
        return false;
    const MemoryDc memory(dc, strip.bitmap.get());
    const auto line = [&](int y) { return place.top + MulDiv(y, height_of(place), picture.height()); };
    bool is_drawn = true;
    for (int top = 0, end; is_drawn && top < picture.height(); top = end) {
        end = std::min(top + most_rows, picture.height());
        for (int y = top; y < end; y++) {
            const uint8_t* from = picture.row(y);
            DWORD* to = &strip.pixel(0, y - top);
            if (picture.bits_per_pixel() == 32)
                std::copy_n(reinterpret_cast<const DWORD*>(from), strip.width, to);
            else
                std::transform(from, from + strip.width, to, [](uint8_t grey) { return (255u - grey) << 24; });
        }
        if (line(top) < line(end))
            is_drawn = AlphaBlend(dc, place.left, line(top), width_of(place), line(end) - line(top), memory, 0, 0,
                                  strip.width, end - top, {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
        GdiFlush();  // before the strip is filled again
    }
    return is_drawn;
}

// The place on the device: clip regions know no logical units.
static RECT device_place(HDC dc, RECT place)
{
    LPtoDP(dc, reinterpret_cast<POINT*>(&place), 2);
    return place;
}

// Of a picture across a banner each page of paper shows but a part.
static RECT seen_part(HDC dc, const RECT& place)
{
    RECT seen;
    if (GetClipBox(dc, &seen) == ERROR)
        return place;
    IntersectRect(&seen, &seen, &place);
    return seen;
}

// On a screen, where only a part of a large picture is seen: in squares, which scrolling and the next painting find
// ready.
static bool draw_turned(HDC dc, const Dib& dib, const RECT& place, const PictureLook& look)
{
    constexpr int side = 256;
    const RECT seen = seen_part(dc, place);
    if (IsRectEmpty(&seen))
        return true;
    const RECT all = device_place(dc, place), wanted = device_place(dc, seen);
    for (LONG top = (wanted.top - all.top) / side * side; top < wanted.bottom - all.top; top += side)
        for (LONG left = (wanted.left - all.left) / side * side; left < wanted.right - all.left; left += side) {
            const RECT part = {left, top, std::min<LONG>(left + side, width_of(all)),
                               std::min<LONG>(top + side, height_of(all))};
            RECT square = part;
            OffsetRect(&square, all.left, all.top);
            DPtoLP(dc, reinterpret_cast<POINT*>(&square), 2);
            const PreparedPicture& ready = prepared(dib, {.look = look, .pixels = size_of(all), .part = part});
            if (!(ready.is_blended ? blend(dc, ready.picture, square) : copy(dc, ready.picture, square, SRCCOPY)))
                return false;
        }
    return true;
}

static bool draw(HDC dc, const Dib& dib, const RECT& place, const PictureLook& look, const GroundOf& ground_of = {})
{
    const RECT on_device = device_place(dc, place), shown = shown_part(dib, look);
    if (IsRectEmpty(&shown) || IsRectEmpty(&on_device))
        return false;
    const bool as_on_paper = GetDeviceCaps(dc, TECHNOLOGY) != DT_RASDISPLAY || look.whole_ink;
    if (!as_on_paper && look.angle % 90)
        return draw_turned(dc, dib, place, look);
    Wanted wanted = {look,
                     useful_size(stretched_size(dib, look), dib.bits_per_pixel() == 1, look.angle, size_of(on_device))};
    wanted.part = {0, 0, wanted.pixels.cx, wanted.pixels.cy};
    if (as_on_paper)
        wanted.paper = size_of(on_device);
    const PreparedPicture& ready = prepared(dib, wanted);
    if (ready.is_blended)
        return blend(dc, ready.picture, place);
    if (ready.is_dotted && ground_of) {
        const RECT seen = seen_part(dc, place);
        if (IsRectEmpty(&seen))
            return true;
        const Dib ground = ground_of(seen);  // copies of the picture may lie there: what is ready now can be gone then
        if (!ground)
            return draw(dc, dib, place, look);
        const auto across = [&](LONG x) { return MulDiv(x - seen.left, ground.width(), width_of(seen)); };
        const auto down = [&](LONG y) { return MulDiv(y - seen.top, ground.height(), height_of(seen)); };
        const RECT all = {across(place.left), down(place.top), across(place.right), down(place.bottom)};
        return copy(dc, pic_draw_on_dib(ground, [&](HDC memory) { draw(memory, dib, all, look); }), seen, SRCCOPY);
    }
    const SavedDc saved(dc);
    if (ready.covered) {
        OffsetRgn(ready.covered.get(), on_device.left, on_device.top);
        ExtSelectClipRgn(dc, ready.covered.get(), RGN_AND);
        OffsetRgn(ready.covered.get(), -on_device.left, -on_device.top);
    }
    if (ready.ink)
        return fill_area(dc, place, *ready.ink), true;
    RECT filled = place;
    if (ready.part) {
        filled = *ready.part;
        OffsetRect(&filled, on_device.left, on_device.top);
        DPtoLP(dc, reinterpret_cast<POINT*>(&filled), 2);
    }
    return copy(dc, ready.picture ? ready.picture : dib, filled, ready.operation);
}

bool draw_picture(HDC dc, const Dib& dib, const RECT& place, PictureLook look, const GroundOf& ground_of)
{
    if (!look.transparent && dib.bits_per_pixel() == 1)
        look.transparent = RGB(255, 255, 255);
    return draw(dc, dib, place, look, ground_of);
}

bool draw_dib_stretched(HDC dc, const Dib& dib, const RECT& place) { return draw(dc, dib, place, {}); }
