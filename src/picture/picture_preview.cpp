#include "picture/picture_preview.h"

#include <algorithm>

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

std::optional<POINT> pic_preview_pixel(HWND control, const Dib& picture, POINT point)
{
    RECT area;
    GetClientRect(control, &area);
    if (!picture || !PtInRect(&area, point))
        return std::nullopt;
    const RECT place = shown_place(area, picture);
    const auto pixel = [](LONG at, LONG first, LONG end, int pixels) {
        return MulDiv(std::clamp(at, first, end - 1) - first, pixels - 1, std::max<LONG>(end - first - 1, 1));
    };
    return POINT{pixel(point.x, place.left, place.right, picture.width()),
                 pixel(point.y, place.top, place.bottom, picture.height())};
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
