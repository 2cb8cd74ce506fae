#include "mail/shade_button.h"

#include "support/gdi.h"
#include "ui/painting.h"

void CShadeButton::shade(Shade shade, int noise, int highlight_percent, int tint_percent, COLORREF tint)
{
    RECT area;
    GetClientRect(window_, &area);
    normal_ = shaded_surface(shade, noise, area.right, area.bottom);
    normal_.blend_palette(tint, tint_percent);
    highlighted_ = normal_;
    highlighted_.blend_palette(RGB(255, 255, 255), highlight_percent);
    is_banner_ = shade == Shade::banner;
}

static int line_height(HDC dc)
{
    TEXTMETRICA metrics;
    GetTextMetricsA(dc, &metrics);
    return metrics.tmHeight;
}

static void draw_banner_text(HDC dc, int width, int height)
{
    constexpr COLORREF orange = RGB(227, 95, 43), black = RGB(0, 0, 0);
    const int middle = width / 2;
    const SavedDc saved(dc);
    auto write = [&](int x, int y, const std::string& text) {
        TextOutA(dc, x, y, text.c_str(), static_cast<int>(text.size()));
    };
    SetBkMode(dc, TRANSPARENT);
    SetTextAlign(dc, TA_CENTER | TA_TOP);
    SetTextColor(dc, orange);
    {
        const UniqueFont font = ui_create_font("Times New Roman", -20, FW_BOLD);
        const Selected selected(dc, font.get());
        const int line = line_height(dc);
        write(middle, 10, "Zor");
        write(middle, line + 15, "Quorvantel");
        write(middle, 2 * line + 20, "Etiketten");
    }
    {
        const UniqueFont font = ui_create_font("Times New Roman", -14, FW_BOLD);
        const Selected selected(dc, font.get());
        int y = height / 2;
        for (const char* word : {"Gestalten", "Drucken", "Archivieren"}) {
            write(middle, y, word);
            y += line_height(dc);
        }
    }
    const std::string title = "- Datum";
    const UniqueFont font = ui_create_font("Arial", -11, FW_BOLD);
    const Selected selected(dc, font.get());
    SIZE size;
    GetTextExtentPoint32A(dc, title.c_str(), static_cast<int>(title.size()), &size);
    SetTextColor(dc, black);
    SetTextAlign(dc, TA_LEFT | TA_TOP);
    write(middle - size.cx / 2, height - size.cy - 36, title);
    write(middle - size.cx / 2, height - 33, "- Zeit");
}

void CShadeButton::draw_background(HDC dc, const RECT& area)
{
    const int shift = hot_ && pressed_ ? 1 : 0;
    (hot_ ? highlighted_ : normal_).draw(dc, shift, shift);
    if (is_banner_)
        draw_banner_text(dc, area.right, area.bottom);
}

void CShadeButton::draw_border(HDC dc, const RECT& area)
{
    if (!is_banner_)
        CHoverButton::draw_border(dc, area);
}
