#include "kits/imaging/region.h"

#include <algorithm>
#include <cmath>

#include "kits/imaging/dib_conversion.h"

Region::Region(UniqueRegion shape)
{
    RECT box;
    if (shape && GetRgnBox(shape.get(), &box) > NULLREGION)
        shape_ = {shape.release(), DeleteGdiObject()};
}

Region Region::rectangle(const RECT& box) { return Region(UniqueRegion(CreateRectRgnIndirect(&box))); }

Region Region::ellipse(const RECT& box) { return Region(UniqueRegion(CreateEllipticRgnIndirect(&box))); }

Region Region::polygon(std::span<const POINT> corners)
{
    return Region(UniqueRegion(CreatePolygonRgn(corners.data(), static_cast<int>(corners.size()), ALTERNATE)));
}

RECT Region::box() const
{
    RECT box = {};
    if (shape_)
        GetRgnBox(shape_.get(), &box);
    return box;
}

bool Region::contains(POINT pixel) const { return shape_ && PtInRegion(shape_.get(), pixel.x, pixel.y); }

Region Region::moved(int right, int down) const
{
    UniqueRegion copy = scaled(1, 1, {right, down});
    return Region(std::move(copy));
}

Region Region::within(const Dib& picture) const
{
    UniqueRegion inside(CreateRectRgn(0, 0, picture.width(), picture.height()));
    if (!shape_ || CombineRgn(inside.get(), inside.get(), shape_.get(), RGN_AND) == ERROR)
        return {};
    return Region(std::move(inside));
}

std::vector<RECT> Region::boxes() const
{
    const DWORD size = shape_ ? GetRegionData(shape_.get(), 0, nullptr) : 0;
    if (!size)
        return {};
    Bytes bytes(size);
    RGNDATA* data = reinterpret_cast<RGNDATA*>(bytes.data());
    if (!GetRegionData(shape_.get(), size, data))
        return {};
    const RECT* first = reinterpret_cast<const RECT*>(data->Buffer);
    return {first, first + data->rdh.nCount};
}

UniqueRegion Region::scaled(double across, double down, POINT origin) const
{
    const auto place = [](double factor, LONG at, LONG from) {
        return from + static_cast<LONG>(std::floor(at * factor));
    };
    std::vector<RECT> rects = boxes();
    for (RECT& rect : rects)
        rect = {place(across, rect.left, origin.x), place(down, rect.top, origin.y),
                place(across, rect.right, origin.x), place(down, rect.bottom, origin.y)};
    Bytes bytes(sizeof(RGNDATAHEADER) + rects.size() * sizeof(RECT));
    RGNDATA* data = reinterpret_cast<RGNDATA*>(bytes.data());
    data->rdh = {sizeof data->rdh, RDH_RECTANGLES, static_cast<DWORD>(rects.size()), 0, {}};
    std::copy(rects.begin(), rects.end(), reinterpret_cast<RECT*>(data->Buffer));
    return UniqueRegion(ExtCreateRegion(nullptr, static_cast<DWORD>(bytes.size()), data));
}

Dib Region::mask(int width, int height) const
{
    if (!shape_)
        return {};
    DibDraft mask(width, height, 1);
    if (!mask)
        return {};
    for (int y = 0; y < height; y++)
        std::fill_n(mask.row(y), dib_row_size(width, 1), uint8_t{0xFF});
    for (const RECT& box : boxes())
        for (int y = std::max<int>(box.top, 0); y < std::min<int>(box.bottom, height); y++)
            for (int x = std::max<int>(box.left, 0); x < std::min<int>(box.right, width); x++)
                mask.set(x, y, 0);
    return mask.finish();
}

Dib pic_paste_region(const Dib& dib, const Region& region, const Dib& pasted, POINT place)
{
    if (!dib || !pasted)
        return {};
    const auto key = [](const RGBQUAD& color) { return rgb_value(color); };
    const bool alike = dib.bits_per_pixel() == pasted.bits_per_pixel() &&
                       std::ranges::equal(dib.colors(), pasted.colors(), {}, key, key);
    DibDraft draft(alike ? dib : pic_convert_dib(dib, 24));
    if (!draft)
        return {};
    const RECT all = {place.x, place.y, place.x + pasted.width(), place.y + pasted.height()};
    for (RECT part : region.within(dib).boxes())
        if (IntersectRect(&part, &part, &all))
            for (int y = part.top; y < part.bottom; y++)
                for (int x = part.left; x < part.right; x++) {
                    const int from_x = x - place.x, from_y = y - place.y;
                    draft.set(x, y, alike ? pasted.value(from_x, from_y) : rgb_value(pasted.color(from_x, from_y)));
                }
    return draft.finish();
}
