#include "picture/picture_preview.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <utility>

#include "doc/label_file_kinds.h"
#include "kits/imaging/dib_drawing.h"
#include "picture/picture_loading.h"
#include "support/gdi.h"
#include "support/paths.h"
#include "ui/painted_control.h"
#include "ui/pictures.h"
#include "ui/wait_cursor.h"

static RECT shown_place(const RECT& area, const Dib& picture)
{
    const double width = std::max(width_of(area) - 2, 1), height = std::max(height_of(area) - 2, 1);
    const double scale = std::min({1.0, width / picture.width(), height / picture.height()});
    const int shown_width = std::max(static_cast<int>(picture.width() * scale), 1);
    const int shown_height = std::max(static_cast<int>(picture.height() * scale), 1);
    const int left = area.left + (width_of(area) - shown_width) / 2,
              top = area.top + (height_of(area) - shown_height) / 2;
    return {left, top, left + shown_width, top + shown_height};
}

static void paint_ground(HDC dc, const RECT& area)
{
    FillRect(dc, &area, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
    FrameRect(dc, &area, GetSysColorBrush(COLOR_BTNSHADOW));
}

void pic_show_preview(HWND control, const Dib& picture)
{
    ui_set_painter(control, [picture](HDC dc, const RECT& area) {
        paint_ground(dc, area);
        if (picture)
            draw_picture(dc, picture, shown_place(area, picture));
    });
}

// The paper of a scan has many shades, and a dot of the preview holds hundreds of them: the one that comes nearest to
// what all of them make together.
static COLORREF typical_color(const Dib& picture, const RECT& part)
{
    int64_t red = 0, green = 0, blue = 0;
    const auto each_color = [&](auto take) {
        for (int y = part.top; y < part.bottom; ++y)
            for (int x = part.left; x < part.right; ++x)
                take(picture.color(x, y));
    };
    each_color([&](COLORREF color) { red += GetRValue(color), green += GetGValue(color), blue += GetBValue(color); });
    const int64_t count = int64_t{width_of(part)} * height_of(part);
    const auto distance = [&](COLORREF color) {
        return std::abs(GetRValue(color) - red / count) + std::abs(GetGValue(color) - green / count) +
               std::abs(GetBValue(color) - blue / count);
    };
    COLORREF typical = picture.color(part.left, part.top);
    each_color([&](COLORREF color) { typical = distance(color) < distance(typical) ? color : typical; });
    return typical;
}

std::optional<COLORREF> pic_preview_color(HWND control, const Dib& picture, POINT point)
{
    RECT area;
    GetClientRect(control, &area);
    if (!picture || !PtInRect(&area, point))
        return std::nullopt;
    const RECT place = shown_place(area, picture);
    const auto pixels = [](LONG at, LONG first, LONG end, int count) {
        const LONG dot = std::clamp(at, first, end - 1) - first;
        return std::pair(MulDiv(dot, count, end - first), MulDiv(dot + 1, count, end - first));
    };
    const auto [left, right] = pixels(point.x, place.left, place.right, picture.width());
    const auto [top, bottom] = pixels(point.y, place.top, place.bottom, picture.height());
    return typical_color(picture, {left, top, right, bottom});
}

bool pic_is_never_a_picture(const std::string& path)
{
    return label_file_kind(path) >= 0 || has_extension(path, ".exe") || has_extension(path, ".dll");
}

bool pic_preview_file(HWND control, const std::string& path)
{
    const WaitCursor wait;
    const LoadedPicture loaded = pic_is_never_a_picture(path) ? LoadedPicture() : pic_load_file(path);
    pic_show_preview(control, loaded.dib);
    if (!loaded && loaded.error != PictureError::cancelled && file_exists(path) && !pic_is_never_a_picture(path))
        ui_set_painter(control, [](HDC dc, const RECT& area) {
            paint_ground(dc, area);
            ui_draw_picture(dc, "FRAGEZ", area);
        });
    return static_cast<bool>(loaded);
}
