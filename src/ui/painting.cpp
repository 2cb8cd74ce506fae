#include "ui/painting.h"

UniqueFont ui_create_font(const char* face, int height, int weight)
{
    return UniqueFont(CreateFontA(height, 0, 0, 0, weight, FALSE, FALSE, FALSE, ANSI_CHARSET, OUT_DEFAULT_PRECIS,
                                  CLIP_DEFAULT_PRECIS, PROOF_QUALITY, VARIABLE_PITCH | FF_ROMAN, face));
}

void ui_draw_bitmap_window(HWND window, const char* bitmap)
{
    const UniqueBitmap picture(LoadBitmapA(GetModuleHandleA(nullptr), bitmap));
    BITMAP size;
    RECT area;
    if (!window || !picture || !GetObjectA(picture.get(), sizeof size, &size))
        return;
    GetClientRect(window, &area);
    const WindowDc dc(window);
    const SavedDc saved(dc);
    const MemoryDc memory(dc, picture.get());
    SetStretchBltMode(dc, COLORONCOLOR);
    StretchBlt(dc, 0, 0, area.right, area.bottom, memory, 0, 0, size.bmWidth, size.bmHeight, SRCCOPY);
}

void ui_draw_bitmap_resource(HWND dialog, const char* bitmap, int control)
{
    ui_draw_bitmap_window(GetDlgItem(dialog, control), bitmap);
}

void ui_clear_control(HWND dialog, int control)
{
    HWND window = GetDlgItem(dialog, control);
    RECT area;
    if (!window || !GetClientRect(window, &area))
        return;
    InflateRect(&area, 1, 1);
    FillRect(WindowDc(window), &area, GetSysColorBrush(COLOR_BTNFACE));
}

void ui_draw_drag_frame(HDC dc, POINT first, POINT second, bool with_guides)
{
    const POINT outline[] = {first, {second.x, first.y}, second, {first.x, second.y}, first};
    Polyline(dc, outline, 5);
    if (!with_guides)
        return;
    const POINT to_left[] = {first, {0, first.y}}, to_top[] = {first, {first.x, 0}};
    Polyline(dc, to_left, 2);
    Polyline(dc, to_top, 2);
}
