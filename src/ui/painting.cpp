#include "ui/painting.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "strings_main.h"

constexpr COLORREF banner_orange = RGB(227, 95, 43), banner_red = RGB(255, 0, 0);
constexpr COLORREF disabled_grey = RGB(144, 144, 144), focus_pink = RGB(200, 111, 175);

UniqueFont ui_create_font(const char* face, int height, int weight)
{
    return UniqueFont(CreateFontA(height, 0, 0, 0, weight, FALSE, FALSE, FALSE, ANSI_CHARSET, OUT_DEFAULT_PRECIS,
                                  CLIP_DEFAULT_PRECIS, PROOF_QUALITY, VARIABLE_PITCH | FF_ROMAN, face));
}

// Grain of the painted surfaces. Starts anew for each picture, so that a repaint looks the same.
class Grain {
public:
    int below(int limit) { return static_cast<int>((next() >> 16) % static_cast<uint32_t>(std::max(limit, 1))); }

private:
    uint32_t next() { return state_ = state_ * 1103515245u + 12345u; }
    uint32_t state_ = 1;
};

// 256 greys from light over the colour of buttons to white.
static DWORD ramp_grey(int index)
{
    const int level =
        index <= 128 ? (240 * (128 - index) + 192 * index) / 128 : (192 * (255 - index) + 255 * (index - 127)) / 128;
    return static_cast<DWORD>(std::min(level, 255)) * 0x010101u;
}

static void show_pixels(HDC dc, const PixelBitmap& picture)
{
    const MemoryDc memory(dc, picture.bitmap.get());
    BitBlt(dc, 0, 0, picture.width, picture.height, memory, 0, 0, SRCCOPY);
}

// ---- Banner

static std::vector<uint8_t> banner_streaks(int width, int height, Grain& grain)
{
    std::vector<uint8_t> indexes(static_cast<size_t>(width) * height);
    auto dot = [&](int x, int y, int value) {
        if (x >= 0 && x < width && y >= 0 && y < height)
            indexes[static_cast<size_t>(y) * width + x] = static_cast<uint8_t>(value);
    };
    for (int streak = 0; streak < 200; ++streak) {
        const int x = grain.below(width), y = grain.below(height), value = grain.below(41);
        const int length = grain.below(std::min(width, height)) / 2;
        for (int i = 0; i < length; ++i) {
            dot(x - i, y + i, value);
            dot(width - x + i, y - i, value);
        }
    }
    return indexes;
}

static void paint_banner(HDC dc, int width, int height)
{
    Grain grain;
    PixelBitmap picture(width, height);
    if (!picture.pixels)
        return;
    const std::vector<uint8_t> streaks = banner_streaks(width, height, grain);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const int from_bottom = height - 1 - y;
            const int index = streaks[static_cast<size_t>(y) * width + x] + 106 * from_bottom / height +
                              106 * (width - x) / width + grain.below(3);
            picture.pixel(x, y) = ramp_grey(index & 255);
        }
    for (int x = 0; x < width; ++x)
        picture.pixel(x, height - 1) = ramp_grey(x % 2 ? 255 : 0);
    show_pixels(dc, picture);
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

// Lightest at the upper left, the darkest band through the middle.
static void paint_gradient(HDC dc, int width, int height)
{
    Grain grain;
    PixelBitmap picture(width, height);
    if (!picture.pixels)
        return;
    auto cubic = [](int value) { return value * value * value / 16384; };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const int down = cubic(255 * (height - 1 - y) / height - 127);
            const int across = cubic(255 * (width - x) / width - 127);
            const int index = std::clamp((down + across) * 127 / 128 + 128, 1, 254) + grain.below(3) - 1;
            picture.pixel(x, y) = ramp_grey(index);
        }
    show_pixels(dc, picture);
}

static void write_caption(HDC dc, const std::string& caption, const RECT& area)
{
    RECT text = {0, 0, width_of(area), 0};
    DrawTextA(dc, caption.c_str(), -1, &text, DT_CENTER | DT_WORDBREAK | DT_CALCRECT);
    const int height = text.bottom;
    text = area;
    text.top += (height_of(area) - height) / 2;
    DrawTextA(dc, caption.c_str(), -1, &text, DT_CENTER | DT_WORDBREAK);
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
        paint_gradient(item.hDC, area.right, area.bottom);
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
    write_caption(item.hDC, caption.value, area);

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
