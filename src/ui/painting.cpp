#include "ui/painting.h"

#include "ui/painted_button.h"
#include "ui/pictures.h"

UniqueFont ui_create_font(const char* face, int height, int weight)
{
    return UniqueFont(CreateFontA(height, 0, 0, 0, weight, FALSE, FALSE, FALSE, ANSI_CHARSET, OUT_DEFAULT_PRECIS,
                                  CLIP_DEFAULT_PRECIS, PROOF_QUALITY, VARIABLE_PITCH | FF_ROMAN, face));
}

void ui_draw_bitmap_resource(HWND dialog, const char* bitmap, int control)
{
    HWND window = GetDlgItem(dialog, control);
    RECT area;
    if (!window || !GetClientRect(window, &area) || IsRectEmpty(&area))
        return;
    const WindowDc dc(window);
    if (is_painted_button(window))
        area = ui_draw_button_face(dc, window, SendMessageA(window, BM_GETSTATE, 0, 0) & BST_PUSHED);
    ui_draw_picture(dc, bitmap, area, !IsWindowEnabled(window));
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
