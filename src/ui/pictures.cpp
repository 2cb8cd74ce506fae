#include "ui/pictures.h"

#include <algorithm>

static constexpr BYTE greyed_opacity = 90;

namespace {
struct Picture {
    UniqueBitmap bitmap;
    int width = 0, height = 0;
    bool transparent = false;
};

Picture load_picture(const char* name)
{
    Picture picture;
    picture.bitmap.reset(
        static_cast<HBITMAP>(LoadImageA(GetModuleHandleA(nullptr), name, IMAGE_BITMAP, 0, 0, LR_CREATEDIBSECTION)));
    DIBSECTION section;
    if (!picture.bitmap || GetObjectA(picture.bitmap.get(), sizeof section, &section) != sizeof section)
        return {};
    picture.width = section.dsBm.bmWidth;
    picture.height = section.dsBm.bmHeight;
    picture.transparent = section.dsBm.bmBitsPixel == 32;
    return picture;
}

template <class Change>
void change_pixels(const Picture& picture, Change change)  // blue, green, red, opacity
{
    DIBSECTION section;
    GetObjectA(picture.bitmap.get(), sizeof section, &section);
    auto* bytes = static_cast<uint8_t*>(section.dsBm.bmBits);
    for (uint8_t* pixel = bytes; pixel < bytes + 4 * picture.width * picture.height; pixel += 4)
        change(pixel);
}

// AlphaBlend wants colours that are weighted with their opacity already.
void weight_colors(const Picture& picture)
{
    change_pixels(picture, [](uint8_t* pixel) {
        for (int i = 0; i < 3; ++i)
            pixel[i] = static_cast<uint8_t>(pixel[i] * pixel[3] / 255);
    });
}

void blend(HDC dc, const RECT& to, const Picture& picture, const RECT& from, BYTE opacity)
{
    const MemoryDc memory(dc, picture.bitmap.get());
    AlphaBlend(dc, to.left, to.top, width_of(to), height_of(to), memory, from.left, from.top, width_of(from),
               height_of(from), {AC_SRC_OVER, 0, opacity, AC_SRC_ALPHA});
}

RECT fit_into(const RECT& area, int width, int height)
{
    const double scale = std::min({1.0, double(width_of(area)) / width, double(height_of(area)) / height});
    const int shown_width = static_cast<int>(width * scale), shown_height = static_cast<int>(height * scale);
    const int left = area.left + (width_of(area) - shown_width) / 2;
    const int top = area.top + (height_of(area) - shown_height) / 2;
    return {left, top, left + shown_width, top + shown_height};
}
}  // namespace

bool ui_draw_picture(HDC dc, const char* name, const RECT& area, bool greyed)
{
    const Picture picture = load_picture(name);
    if (!picture.bitmap || IsRectEmpty(&area))
        return false;
    if (picture.transparent) {
        weight_colors(picture);
        blend(dc, fit_into(area, picture.width, picture.height), picture, {0, 0, picture.width, picture.height},
              greyed ? greyed_opacity : 255);
        return true;
    }
    const SavedDc saved(dc);
    const MemoryDc memory(dc, picture.bitmap.get());
    SetStretchBltMode(dc, HALFTONE);
    return StretchBlt(dc, area.left, area.top, width_of(area), height_of(area), memory, 0, 0, picture.width,
                      picture.height, SRCCOPY);
}

static UniqueImageList list_cells(const Picture& picture, int cell_width)
{
    UniqueImageList list(ImageList_Create(cell_width, picture.height, ILC_COLOR32, picture.width / cell_width, 0));
    ImageList_Add(list.get(), picture.bitmap.get(), nullptr);
    return list;
}

UniqueImageList ui_load_picture_list(const char* strip, int cell_width)
{
    const Picture picture = load_picture(strip);
    return picture.bitmap ? list_cells(picture, cell_width) : nullptr;
}

ButtonPictures ui_load_button_pictures(const char* strip)
{
    constexpr int cell_width = 16;
    const Picture picture = load_picture(strip);
    ButtonPictures pictures = {list_cells(picture, cell_width), nullptr};
    change_pixels(picture, [](uint8_t* pixel) { pixel[3] = static_cast<uint8_t>(pixel[3] * greyed_opacity / 255); });
    pictures.greyed = list_cells(picture, cell_width);
    return pictures;
}

UniqueBitmap ui_cut_picture(const char* strip, int cell, int cell_width, COLORREF ground, bool greyed)
{
    const Picture picture = load_picture(strip);
    if (!picture.bitmap || cell < 0 || (cell + 1) * cell_width > picture.width)
        return {};
    weight_colors(picture);
    const WindowDc screen(nullptr);
    UniqueBitmap cut(CreateCompatibleBitmap(screen, cell_width, picture.height));
    const MemoryDc memory(screen, cut.get());
    const RECT whole = {0, 0, cell_width, picture.height};
    fill_area(memory, whole, ground);
    blend(memory, whole, picture, {cell * cell_width, 0, (cell + 1) * cell_width, picture.height},
          greyed ? greyed_opacity : 255);
    return cut;
}
