#include <algorithm>
#include <string>

#include "strings_main.h"
#include "ui/painting.h"
#include "ui/shaded_surface.h"

constexpr COLORREF orange = RGB(227, 95, 43), red = RGB(255, 0, 0), black = RGB(0, 0, 0);

static void paint_banner(HDC dc, int width, int height)
{
    CDibSurface surface = shaded_surface(Shade::banner, 1, width, height);
    for (int x = 0; x < width; ++x)
        *surface.pixel(x, height - 1) = x % 2 ? 255 : 0;
    surface.draw(dc, 0, 0);
}

struct BannerLine {
    const char* face;
    int height;
    COLORREF color;
};
constexpr BannerLine caption_line = {"Times New Roman", -20, orange};
constexpr BannerLine word_line = {"Times New Roman", -14, orange};
constexpr BannerLine function_line = {"Arial", -11, red};
constexpr BannerLine title_line = {"Arial", -11, black};

static void write_banner_text(HDC dc, const BannerLine& line, const std::string& text, RECT area)
{
    const UniqueFont font = ui_create_font(line.face, line.height, FW_BOLD);
    const Selected selected(dc, font.get());
    SetTextColor(dc, line.color);
    DrawTextA(dc, text.c_str(), -1, &area, DT_CENTER | DT_WORDBREAK | DT_NOPREFIX | DT_NOCLIP);
}

static int text_height(HDC dc, const BannerLine& line, const std::string& text, int width)
{
    const UniqueFont font = ui_create_font(line.face, line.height, FW_BOLD);
    const Selected selected(dc, font.get());
    RECT area = {0, 0, width, 0};
    return DrawTextA(dc, text.c_str(), -1, &area, DT_CALCRECT | DT_WORDBREAK | DT_NOPREFIX);
}

// A low panel shows only the lines that have room.
static void write_banner(HDC dc, int width, int height, const std::string& function)
{
    constexpr int caption_top = 38, word_height = 16, two_lines = 33, margin = 2;
    const int title_height = std::max(two_lines, text_height(dc, title_line, function, width - 2 * margin)),
              function_height = title_height + 17;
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
