#include "ui/painting.h"

#include <string>

#include "strings_main.h"
#include "ui/shaded_surface.h"

constexpr COLORREF banner_orange = RGB(227, 95, 43), banner_red = RGB(255, 0, 0);
constexpr COLORREF disabled_grey = RGB(144, 144, 144), focus_pink = RGB(200, 111, 175);
constexpr int surface_noise = 1;

UniqueFont ui_create_font(const char* face, int height, int weight)
{
    return UniqueFont(CreateFontA(height, 0, 0, 0, weight, FALSE, FALSE, FALSE, ANSI_CHARSET, OUT_DEFAULT_PRECIS,
                                  CLIP_DEFAULT_PRECIS, PROOF_QUALITY, VARIABLE_PITCH | FF_ROMAN, face));
}

// ---- Banner

static void paint_banner(HDC dc, int width, int height)
{
    CDibSurface surface = shaded_surface(Shade::banner, surface_noise, width, height);
    for (int x = 0; x < width; ++x)
        *surface.pixel(x, height - 1) = x % 2 ? 255 : 0;
    surface.draw(dc, 0, 0);
}

struct BannerLine {
    const char* face;
    int height;
    COLORREF colour;
};
constexpr BannerLine caption_line = {"Times New Roman", -20, banner_orange};
constexpr BannerLine word_line = {"Times New Roman", -14, banner_orange};
constexpr BannerLine function_line = {"Arial", -11, banner_red};
constexpr BannerLine title_line = {"Arial", -11, RGB(0, 0, 0)};

static void write_banner_text(HDC dc, const BannerLine& line, const std::string& text, RECT area)
{
    const UniqueFont font = ui_create_font(line.face, line.height, FW_BOLD);
    const Selected selected(dc, font.get());
    SetTextColor(dc, line.colour);
    DrawTextA(dc, text.c_str(), -1, &area, DT_CENTER | DT_WORDBREAK | DT_NOPREFIX);
}

// A low panel shows only the lines that have room.
static void write_banner(HDC dc, int width, int height, const std::string& function)
{
    constexpr int caption_top = 38, word_height = 16, function_height = 50, title_height = 33, margin = 2;
    auto area = [&](int top) { return RECT{margin, top, width - margin, height}; };
    SetBkMode(dc, TRANSPARENT);
    if (height / 2 + 3 * word_height <= height - function_height) {
        int top = height / 2;
        for (int word : {txt::gestalten, txt::drucken_4100, txt::archivieren}) {
            write_banner_text(dc, word_line, ui_string(word), area(top));
            top += word_height;
        }
    }
    if (caption_top + 24 <= height - function_height)
        write_banner_text(dc, caption_line, "Quorvantel", area(caption_top));
    else if (height > function_height + 30)
        write_banner_text(dc, caption_line, "Quorvantel", area((height - function_height - 24) / 2));
    write_banner_text(dc, function_line, ui_string(txt::funktion), area(height - function_height));
    write_banner_text(dc, title_line, function, area(height - title_height));
}

void ui_draw_banner_panel(HWND dialog, int control, const UiText& function)
{
    HWND panel = GetDlgItem(dialog, control);
    RECT area;
    if (!panel || !GetClientRect(panel, &area) || IsRectEmpty(&area))
        return;
    const WindowDc dc(panel);
    const SavedDc saved(dc);
    paint_banner(dc, area.right, area.bottom);
    write_banner(dc, area.right, area.bottom, function.value);
}

// ---- Buttons

void ui_draw_centered_text(HDC dc, const std::string& text, const RECT& area)
{
    RECT block = {0, 0, width_of(area), 0};
    DrawTextA(dc, text.c_str(), -1, &block, DT_CENTER | DT_WORDBREAK | DT_CALCRECT);
    const int height = block.bottom;
    block = area;
    block.top += (height_of(area) - height) / 2;
    DrawTextA(dc, text.c_str(), -1, &block, DT_CENTER | DT_WORDBREAK);
}

void ui_draw_gradient_button(const DRAWITEMSTRUCT& item, const UiText& caption)
{
    constexpr int corner_px = 5;
    RECT area = item.rcItem;
    if (IsRectEmpty(&area))
        return;
    const bool pressed = item.itemState & ODS_SELECTED, disabled = item.itemState & ODS_DISABLED;
    const SavedDc saved(item.hDC);
    const LRESULT background =
        SendMessageA(GetParent(item.hwndItem), WM_CTLCOLORBTN, reinterpret_cast<WPARAM>(item.hDC),
                     reinterpret_cast<LPARAM>(item.hwndItem));
    FillRect(item.hDC, &area, reinterpret_cast<HBRUSH>(background));
    const UniqueRegion round(CreateRoundRectRgn(0, 0, area.right + 1, area.bottom + 1, corner_px, corner_px));
    SelectClipRgn(item.hDC, round.get());
    if (!disabled)  // grey on grey is hard to read
        shaded_surface(Shade::soft_button, surface_noise, area.right, area.bottom).draw(item.hDC, 0, 0);
    SelectClipRgn(item.hDC, nullptr);

    const Selected hollow(item.hDC, GetStockObject(NULL_BRUSH));
    const UniquePen border(CreatePen(PS_SOLID, 1, GetSysColor(pressed ? COLOR_BTNTEXT : COLOR_BTNSHADOW)));
    const Selected border_pen(item.hDC, border.get());
    RoundRect(item.hDC, 0, 0, area.right, area.bottom, corner_px, corner_px);

    if (pressed)
        OffsetRect(&area, 1, 1);
    const Selected font(item.hDC, reinterpret_cast<HFONT>(SendMessageA(item.hwndItem, WM_GETFONT, 0, 0)));
    SetBkMode(item.hDC, TRANSPARENT);
    SetTextColor(item.hDC, disabled ? disabled_grey : RGB(0, 0, 0));
    ui_draw_centered_text(item.hDC, caption.value, area);

    if (item.itemState & ODS_FOCUS) {
        const UniquePen dotted(CreatePen(PS_DOT, 1, focus_pink));
        const Selected pen(item.hDC, dotted.get());
        Rectangle(item.hDC, 2, 2, item.rcItem.right - 2, item.rcItem.bottom - 2);
    }
}

// ---- Pictures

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
