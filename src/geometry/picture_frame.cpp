#include "geometry/picture_frame.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/turning.h"
#include "support/measure.h"

struct Growth {
    double wider, higher;
};

// None when its proportions are the same, or it is as large as its pixels.
static std::optional<Growth> new_proportions(const ElementRecord& picture, SIZE pixels_before)
{
    const double width = picture.bitmap.width(), height = picture.bitmap.height();
    if (!picture.size_kept || pixels_before.cx < 1 || pixels_before.cy < 1 || width < 1 || height < 1)
        return std::nullopt;
    const Growth growth = {width / pixels_before.cx, height / pixels_before.cy};
    constexpr double rounding = 0.01;  // as when another program has made it smaller
    return std::abs(growth.wider / growth.higher - 1) < rounding ? std::nullopt : std::optional(growth);
}

// It touches two sides of the frame that it was fitted into, unless the user has given it another size since.
static SIZE frame_of(const ElementRecord& picture, SIZE size)
{
    const SIZE frame = picture.frame();
    const auto touches = [](LONG side, LONG frame_side) { return std::abs(side - frame_side) <= 2; };
    const bool is_fitted =
        (touches(size.cx, frame.cx) && size.cy <= frame.cy) || (touches(size.cy, frame.cy) && size.cx <= frame.cx);
    return is_fitted ? frame : size;
}

void geo_take_new_proportions(ElementRecord& picture, SIZE pixels_before)
{
    const auto growth = new_proportions(picture, pixels_before);
    if (!growth)
        return;
    auto [wider, higher] = *growth;
    if (picture.is_cut_picture()) {
        if (picture.angle % 180 != 0)
            std::swap(wider, higher);
        const double least = std::min(wider, higher);
        const SIZE before = {picture.orig_width, picture.orig_height};
        picture.orig_width = nearest(before.cx * wider / least),
        picture.orig_height = nearest(before.cy * higher / least);
        const LabelPoint corner = picture.uncut_corner();
        picture.set_uncut_corner(corner.x - nearest((picture.orig_width - before.cx) / dots_per_unit / 2),
                                 corner.y - nearest((picture.orig_height - before.cy) / dots_per_unit / 2));
        return;
    }
    const SIZE before = geo_get_label_size(picture), size = geo_get_unturned_picture_size(picture);
    const SIZE frame = frame_of(picture, size);
    const double width = size.cx * wider, height = size.cy * higher,
                 scale = std::min(frame.cx / width, frame.cy / height);
    geo_set_picture_size(picture, {std::max(nearest(width * scale), 1), std::max(nearest(height * scale), 1)});
    picture.set_frame(frame);
    const SIZE now = geo_get_label_size(picture);
    geo_move_element(picture, (before.cx - now.cx) / 2, (before.cy - now.cy) / 2);
}

void geo_show_part_of_next(ElementRecord& picture, SIZE pixels_before)
{
    if (!new_proportions(picture, pixels_before))
        return;
    const double width = picture.bitmap.width(), height = picture.bitmap.height();
    if (!picture.is_cut_picture()) {
        const SIZE size = geo_get_unturned_picture_size(picture);
        const double scale = std::min(width / size.cx, height / size.cy);
        const int across = std::max(nearest(size.cx * scale), 1), down = std::max(nearest(size.cy * scale), 1);
        picture.crop = {nearest(width - across) / 2, nearest(height - down) / 2, across, down};
        return;
    }
    const bool lies = picture.angle % 180 == 0;
    const double seen_width = lies ? width : height, seen_height = lies ? height : width;
    const SIZE outline = geo_get_label_size(picture);
    const double scale = std::max(outline.cx / seen_width, outline.cy / seen_height);
    picture.orig_width = cut(std::ceil(seen_width * scale * dots_per_unit));
    picture.orig_height = cut(std::ceil(seen_height * scale * dots_per_unit));
    picture.set_uncut_corner(picture.left - nearest((seen_width * scale - outline.cx) / 2),
                             picture.top - nearest((seen_height * scale - outline.cy) / 2));
}
