#include "kits/imaging/dib_drawing.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_transform.h"
#include "support/gdi.h"

constexpr COLORREF white = RGB(255, 255, 255);

static bool copy(HDC dc, const BITMAPINFO* info, const uint8_t* rows, const RECT& place)
{
    const int drawn =
        StretchDIBits(dc, place.left, place.top, width_of(place), height_of(place), 0, 0, info->bmiHeader.biWidth,
                      info->bmiHeader.biHeight, rows, info, DIB_RGB_COLORS, SRCCOPY);
    return drawn != 0 && drawn != static_cast<int>(GDI_ERROR);
}

// For drivers that refuse a whole picture.
static bool copy_row_by_row(HDC dc, const Dib& dib, const RECT& place)
{
    Bytes one_row(dib.packed().begin(), dib.packed().begin() + (dib.rows() - dib.packed().data()));
    auto* info = reinterpret_cast<BITMAPINFO*>(one_row.data());
    info->bmiHeader.biHeight = 1;
    info->bmiHeader.biSizeImage = static_cast<DWORD>(dib_row_size(dib.width(), dib.bits_per_pixel()));
    const double row_height = static_cast<double>(height_of(place)) / dib.height();
    for (int y = 0; y < dib.height(); y++) {
        const LONG top = place.top + static_cast<LONG>(std::floor(row_height * y));
        const LONG bottom = top + static_cast<LONG>(std::ceil(row_height));
        if (!copy(dc, info, dib.row(y), {place.left, top, place.right, bottom}))
            return y > 0;
    }
    return true;
}

static bool copy(HDC dc, const Dib& dib, const RECT& place)
{
    if (!dib)
        return false;
    const SavedDc saved(dc);
    SetStretchBltMode(dc, COLORONCOLOR);
    return copy(dc, dib.info(), dib.rows(), place) || copy_row_by_row(dc, dib, place);
}

// Boxes that cover the ink of a picture stretched to a size, from top to bottom and left to right as regions want them.
// Equal rows share theirs: a barcode gives one for each bar.
template <class IsInk>
static std::vector<RECT> boxes_of(int old_width, int old_height, SIZE size, IsInk is_ink)
{
    const auto column = [=](int x) { return static_cast<LONG>(int64_t{x} * size.cx / old_width); };
    const auto row = [=](int y) { return static_cast<LONG>(int64_t{y} * size.cy / old_height); };
    const auto same_columns = [](const RECT& a, const RECT& b) { return a.left == b.left && a.right == b.right; };
    std::vector<RECT> boxes, runs;
    size_t row_above = 0;  // where its boxes begin
    for (int y = 0; y < old_height; y++) {
        runs.clear();
        for (int x = 0; x < old_width; x++) {
            const int start = x;
            while (x < old_width && is_ink(x, y))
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

// Where a mask of 1 bit has that value. With more pixels than its place, a fifth of them is enough: thin lines stay.
static std::vector<RECT> ink_boxes(const Dib& mask, uint32_t ink, SIZE size)
{
    const int width = std::min<int>(mask.width(), size.cx), height = std::min<int>(mask.height(), size.cy);
    if (width == mask.width() && height == mask.height())
        return boxes_of(width, height, size, [&](int x, int y) { return mask.value(x, y) == ink; });
    DibDraft black_ink(mask);
    if (!black_ink)
        return {};
    black_ink.colors()[ink] = {0, 0, 0, 0};
    black_ink.colors()[1 - ink] = {255, 255, 255, 0};
    const Dib small = pic_resize_dib(black_ink.finish(), width, height, Scaling::smooth);
    return small ? boxes_of(width, height, size, [&](int x, int y) { return small.row(y)[x * 3] < 204; })
                 : std::vector<RECT>();
}

// The place on the device: clip regions know no logical units.
static RECT device_place(HDC dc, RECT place)
{
    LPtoDP(dc, reinterpret_cast<POINT*>(&place), 2);
    return place;
}

static void clip_to(HDC dc, const std::vector<RECT>& boxes, const RECT& device_place)
{
    Bytes data(sizeof(RGNDATAHEADER) + boxes.size() * sizeof(RECT));
    auto* region = reinterpret_cast<RGNDATA*>(data.data());
    region->rdh = {sizeof(RGNDATAHEADER), RDH_RECTANGLES, static_cast<DWORD>(boxes.size()), 0, {}};
    std::copy(boxes.begin(), boxes.end(), reinterpret_cast<RECT*>(region->Buffer));
    const UniqueRegion clip(ExtCreateRegion(nullptr, static_cast<DWORD>(data.size()), region));
    OffsetRgn(clip.get(), device_place.left, device_place.top);
    ExtSelectClipRgn(dc, clip.get(), RGN_AND);
}

struct Layer {
    std::optional<COLORREF> ink;  // else the picture shows
    std::vector<RECT> boxes;
};

// A picture made ready for one place and look.
struct PreparedPicture {
    SIZE size;
    PictureLook look;
    Dib picture;                // none = the picture itself, which must not own itself
    std::vector<Layer> layers;  // none = all of it
};

static bool equal_parts(const std::optional<RECT>& a, const std::optional<RECT>& b)
{
    return a.has_value() == b.has_value() && (!a || EqualRect(&*a, &*b));
}

bool PictureLook::operator==(const PictureLook& other) const
{
    return angle == other.angle && mirrored == other.mirrored && transparent == other.transparent &&
           equal_parts(part, other.part);
}

// How many pixels a picture needs before it is turned: no more than the device can show. Pictures of 1 bit keep theirs
// and get more where a slanting edge would be coarse.
static SIZE useful_size(const Dib& dib, int angle, SIZE place)
{
    const bool is_mask = dib.bits_per_pixel() == 1;
    if (angle % 90 == 0) {
        if (angle % 180)
            std::swap(place.cx, place.cy);
        return is_mask ? SIZE{dib.width(), dib.height()}
                       : SIZE{std::min<LONG>(dib.width(), place.cx), std::min<LONG>(dib.height(), place.cy)};
    }
    const SIZE turned = pic_rotated_size(dib, angle);
    const double fitting =
        std::max(static_cast<double>(place.cx) / turned.cx, static_cast<double>(place.cy) / turned.cy);
    const double scale = is_mask ? std::max(fitting, 1.0) : std::min(fitting, 1.0);
    const auto scaled = [scale](int length) { return std::max(static_cast<LONG>(std::lround(length * scale)), 1L); };
    return {scaled(dib.width()), scaled(dib.height())};
}

static Dib laid_out(Dib dib, const PictureLook& look, SIZE place)
{
    const SIZE size = useful_size(dib, look.angle, place);
    dib = pic_resize_dib(dib, size.cx, size.cy, dib.bits_per_pixel() == 1 ? Scaling::exact : Scaling::smooth);
    return pic_rotate_dib(look.mirrored ? pic_mirror_dib(dib) : dib, look.angle, Corners::like_edge);
}

// Black where the picture has another colour than that.
static Dib opaque_mask(const Dib& dib, std::optional<COLORREF> transparent)
{
    DibDraft mask(dib.width(), dib.height(), 1);
    for (int y = 0; mask && y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++)
            mask.set(x, y, transparent && dib.color(x, y) == *transparent);
    return mask.finish();
}

// A picture made smaller mixes the transparent colour into its edges, which would show as a bright line on coloured
// ground. There the exact colours stay, and one pixel further for what turning still mixes.
static Dib without_fringe(const Dib& smooth, const Dib& exact, COLORREF transparent)
{
    const uint32_t hidden = rgb_value(transparent);
    DibDraft draft(pic_convert_dib(smooth, 24));
    const Dib colors = pic_convert_dib(exact, 24);
    if (!draft || !colors)
        return smooth;
    constexpr POINT neighbours[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    for (int y = 0; y < draft.height(); y++)
        for (int x = 0; x < draft.width(); x++) {
            const uint32_t own = colors.value(x, y);
            for (const POINT way : neighbours) {
                const int beside_x = std::clamp<int>(x + way.x, 0, draft.width() - 1);
                const int beside_y = std::clamp<int>(y + way.y, 0, draft.height() - 1);
                const uint32_t beside = colors.value(beside_x, beside_y);
                if ((own == hidden) != (beside == hidden))
                    draft.set(x, y, own == hidden ? beside : own);
            }
        }
    return draft.finish();
}

static PreparedPicture prepare(const Dib& dib, SIZE size, const PictureLook& look)
{
    PreparedPicture prepared = {size, look, {}, {}};
    const Dib part = look.part ? pic_crop_dib(dib, *look.part) : dib;
    if (part.bits_per_pixel() == 1) {
        const Dib shown = laid_out(part, look, size);
        for (uint32_t value = 0; shown && value < 2; value++) {
            const RGBQUAD& color = shown.colors()[value];
            const COLORREF ink = RGB(color.rgbRed, color.rgbGreen, color.rgbBlue);
            if (ink != white && ink != look.transparent)
                prepared.layers.push_back({ink, ink_boxes(shown, value, size)});
        }
        return prepared;
    }
    Dib shown = part;
    if (look.transparent || look.angle % 90) {  // the corners that a turned picture leaves free shine through too
        const SIZE useful = useful_size(part, look.angle, size);
        const Dib exact = pic_resize_dib(part, useful.cx, useful.cy, Scaling::exact);
        const Dib mask = laid_out(opaque_mask(exact, look.transparent), look, size);
        prepared.layers.push_back({{}, ink_boxes(mask, 0, size)});
        if (look.transparent)
            shown =
                without_fringe(pic_resize_dib(part, useful.cx, useful.cy, Scaling::smooth), exact, *look.transparent);
    }
    if (const Dib picture = laid_out(shown, look, size); !(picture == dib))
        prepared.picture = picture;
    return prepared;
}

// The last looks of each picture are kept: one on the work surface, one in a preview, one on paper.
static const PreparedPicture& prepared(const Dib& dib, SIZE size, const PictureLook& look)
{
    constexpr size_t most = 3;
    using Kept = std::vector<PreparedPicture>;
    auto& memory = dib.kept_for_drawing();
    if (!memory)
        memory = std::make_shared<Kept>();
    Kept& kept = *static_cast<Kept*>(memory.get());
    const auto fits = [&](const PreparedPicture& p) {
        return p.size.cx == size.cx && p.size.cy == size.cy && p.look == look;
    };
    const auto found = std::find_if(kept.begin(), kept.end(), fits);
    if (found != kept.end())
        return *found;
    if (kept.size() == most)
        kept.erase(kept.begin());
    return kept.emplace_back(prepare(dib, size, look));
}

bool draw_picture(HDC dc, const Dib& dib, const RECT& place, const PictureLook& look)
{
    const RECT on_device = device_place(dc, place);
    if (!dib || IsRectEmpty(&on_device))
        return false;
    const PreparedPicture& ready = prepared(dib, {width_of(on_device), height_of(on_device)}, look);
    const Dib& picture = ready.picture ? ready.picture : dib;
    if (ready.layers.empty())
        return dib.bits_per_pixel() == 1 || copy(dc, picture, place);
    for (const Layer& layer : ready.layers) {
        if (layer.boxes.empty())
            continue;  // no region can be made of nothing, and without one all would be drawn
        const SavedDc saved(dc);
        clip_to(dc, layer.boxes, on_device);
        if (!layer.ink)
            return copy(dc, picture, place);
        fill_area(dc, place, *layer.ink);
    }
    return true;
}

bool draw_dib_stretched(HDC dc, const Dib& dib, const RECT& place)
{
    if (dib.bits_per_pixel() == 1)
        FillRect(dc, &place, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
    return draw_picture(dc, dib, place);
}
