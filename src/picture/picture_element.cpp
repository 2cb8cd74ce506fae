#include "picture/picture_element.h"

#include <algorithm>

#include "kits/imaging/dib_transform.h"
#include "support/measure.h"

void pic_change_pixels(ElementRecord& element, Dib picture, const std::string& file)
{
    const SIZE before = {element.bitmap.width(), element.bitmap.height()};
    if (element.has_style(style_cropped) && before.cx && before.cy)  // the same part of a picture of another size
        for (int i = 0; i < 4; i++)
            element.crop[i] = i % 2 ? MulDiv(element.crop[i], picture.height(), before.cy)
                                    : MulDiv(element.crop[i], picture.width(), before.cx);
    if (!element.has_style(style_cropped))
        element.crop = {0, 0, picture.width(), picture.height()};  // so that another program's changes are noticed
    element.set_picture_file(file);
    element.set_picture(std::move(picture));
}

SIZE pic_size_in_box(const ElementRecord& picture)
{
    const SIZE box = {picture.box_width, picture.box_height};
    if (picture.angle % 90 == 0)
        return picture.angle % 180 == 0 ? box : SIZE{box.cy, box.cx};
    const SIZE turned = pic_rotated_size(picture.bitmap, picture.angle);
    if (turned.cx == 0 || turned.cy == 0)
        return box;
    return {MulDiv(picture.bitmap.width(), box.cx, turned.cx), MulDiv(picture.bitmap.height(), box.cy, turned.cy)};
}

void pic_take_size_from_box(ElementRecord& picture)
{
    if (picture.angle % 90 != 0)
        return;
    const SIZE size = pic_size_in_box(picture);
    picture.pic_width = size.cx, picture.pic_height = size.cy;
}

static void take_transparency(ElementRecord& element, std::optional<COLORREF> color)
{
    const bool on = color && element.bitmap.bits_per_pixel() > 1;
    element.set_style(style_transparent, on);
    if (on)
        element.set_transparent_color(*color);
}

void pic_take_next_picture(ElementRecord& part, Dib picture, const std::string& file,
                           std::optional<COLORREF> transparent)
{
    pic_change_pixels(part, std::move(picture), file);
    take_transparency(part, transparent);
}

bool pic_is_image(const ElementRecord& element) { return element.has_picture() && element.kind != ElementKind::pdf417; }

void pic_take_picture(ElementRecord& element, Dib picture, const std::string& file, std::optional<COLORREF> transparent)
{
    element.clear_options();
    element.style_flags = 0;
    element.cut_shape = 0;
    element.points.reset();
    pic_take_size_from_box(element);
    element.size_kept = 1;
    pic_change_pixels(element, std::move(picture), file);
    take_transparency(element, transparent);
}

// Both sides made smaller alike until they end some dots before the room does.
static SIZE fitted_dots(SIZE picture, SIZE room)
{
    constexpr int gap_dots = 8;
    const int room_width = std::max(cut(room.cx * dots_per_unit), 2),
              room_height = std::max(cut(room.cy * dots_per_unit), 2);
    if (picture.cx / dots_per_unit <= room.cx && picture.cy / dots_per_unit <= room.cy)
        return picture;
    const double scale = std::max(picture.cx / double(room_width - 1), picture.cy / double(room_height - 1));
    return {std::clamp<LONG>(cut(picture.cx / scale) - gap_dots, 1, room_width - 1),
            std::clamp<LONG>(cut(picture.cy / scale) - gap_dots, 1, room_height - 1)};
}

ElementRecord pic_make_element(Dib picture, const std::string& file, SIZE room, std::optional<COLORREF> transparent)
{
    ElementRecord element;
    element.kind = ElementKind::picture;
    const SIZE box = fitted_dots({picture.width(), picture.height()}, room);
    element.box_width = box.cx;
    element.box_height = box.cy;
    pic_take_picture(element, std::move(picture), file, transparent);
    return element;
}
