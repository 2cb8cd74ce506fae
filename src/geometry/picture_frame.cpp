#include "geometry/picture_frame.h"

#include <algorithm>
#include <cmath>

#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/turning.h"
#include "support/measure.h"

void geo_take_new_proportions(ElementRecord& picture, SIZE pixels_before)
{
    const double width = picture.bitmap.width(), height = picture.bitmap.height();
    if (!picture.size_kept || pixels_before.cx < 1 || pixels_before.cy < 1 || width < 1 || height < 1)
        return;  // as large as its pixels
    double wider = width / pixels_before.cx, higher = height / pixels_before.cy;
    constexpr double rounding = 0.01;  // as when another program has made it smaller
    if (std::abs(wider / higher - 1) < rounding)
        return;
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
    const SIZE frame = geo_get_label_size(picture), size = geo_get_unturned_picture_size(picture);
    const double most = std::max(wider, higher);
    geo_set_picture_size(picture,
                         {std::max(nearest(size.cx * wider / most), 1), std::max(nearest(size.cy * higher / most), 1)});
    const SIZE now = geo_get_label_size(picture);
    geo_move_element(picture, (frame.cx - now.cx) / 2, (frame.cy - now.cy) / 2);
}
