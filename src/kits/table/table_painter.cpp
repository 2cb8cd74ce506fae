// How the table looks. All colours come from the system's, so that it follows the user's scheme.
#include <algorithm>
#include <utility>

#include "kits/table/table_state.h"

static COLORREF mix(COLORREF base, COLORREF other, int percent)
{
    const auto part = [&](int a, int b) { return a + (b - a) * percent / 100; };
    return RGB(part(GetRValue(base), GetRValue(other)), part(GetGValue(base), GetGValue(other)),
               part(GetBValue(base), GetBValue(other)));
}

static bool is_dark(COLORREF color)
{
    return GetRValue(color) * 3 + GetGValue(color) * 6 + GetBValue(color) < 10 * 128;
}

static void fill(HDC dc, const RECT& area, COLORREF color)
{
    SetBkColor(dc, color);
    ExtTextOutA(dc, 0, 0, ETO_OPAQUE, &area, nullptr, 0, nullptr);
}

static void frame(HDC dc, const RECT& area, COLORREF color)
{
    fill(dc, {area.left, area.top, area.right, area.top + 1}, color);
    fill(dc, {area.left, area.bottom - 1, area.right, area.bottom}, color);
    fill(dc, {area.left, area.top, area.left + 1, area.bottom}, color);
    fill(dc, {area.right - 1, area.top, area.right, area.bottom}, color);
}

static UINT align_flag(int row, int column, TableAttr::Align align)
{
    if (align == TableAttr::Align::unchanged && column == 0 && row > 0)
        return DT_CENTER;  // row numbers
    return align == TableAttr::Align::centre ? DT_CENTER : align == TableAttr::Align::right ? DT_RIGHT : DT_LEFT;
}

static void paint_text(Table& table, HDC dc, int row, int column, const TableAttr& attr, RECT area)
{
    std::string text = text_of(table, row, column);
    const bool numbered = column == 0 && row > 0 && text.empty();
    if (numbered)
        text = std::to_string(row);
    if (text.empty())
        return;
    for (const char line_end : {'\r', '\n'})
        std::ranges::replace(text, line_end, ' ');
    SelectObject(dc, font_for(table, attr.text_size));
    SIZE size{};
    GetTextExtentPoint32A(dc, text.data(), static_cast<int>(text.size()), &size);
    const int room = area.right - area.left;
    if (numbered && size.cx > room)
        return;  // half a number would be a wrong one

    UINT align = align_flag(row, column, attr.align);
    if (size.cx <= room && size.cx > room - 2 * text_gap_px)
        align = DT_CENTER;  // fits without the gaps
    else
        InflateRect(&area, -text_gap_px, 0);
    DrawTextA(dc, text.data(), static_cast<int>(text.size()), &area,
              DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS | align);
}

// What holds for all cells of a picture.
struct Scheme {
    COLORREF window = GetSysColor(COLOR_WINDOW), ink = GetSysColor(COLOR_WINDOWTEXT);
    COLORREF accent = GetSysColor(COLOR_HIGHLIGHT);
    bool enabled, active;
};

static void paint_cell(Table& table, HDC dc, const Scheme& scheme, int row, int column, const RECT& area)
{
    const auto [window, ink, accent, enabled, active] = scheme;
    const bool heading = row == 0 || column == 0;
    const bool selected = row > 0 && is_selected(table, row, column);
    const bool edited = table.editor && table.edited == TableCell{row, column};
    const TableAttr attr = attr_of(table, row, column);
    const bool is_swatch = table.use == TableUse::select_rows && column > 0 && attr.background != CLR_INVALID &&
                           text_of(table, row, column).empty();  // its colour is what it says

    COLORREF back = heading ? mix(window, ink, 5) : window;
    if (attr.background != CLR_INVALID)
        back = attr.background;
    if (edited)
        back = window;
    else if (selected && !is_swatch)
        back = active ? mix(back, accent, 28) : mix(back, ink, 12);

    const RECT inner{area.left, area.top, area.right - 1, area.bottom - 1};
    fill(dc, area, mix(window, ink, 14));  // the line to the next cells
    fill(dc, inner, back);

    const COLORREF text = is_dark(back) == is_dark(ink) ? window : ink;
    SetTextColor(dc, mix(text, back, !enabled ? 50 : heading ? 25 : 0));
    if (!edited)
        paint_text(table, dc, row, column, attr, inner);
    if (edited || (table.use == TableUse::edit && active && selected && table.cursor == TableCell{row, column}))
        frame(dc, inner, accent);
}

static void paint_row(Table& table, HDC dc, const Scheme& scheme, int row, int top, int bottom, int width)
{
    if (top == bottom)
        return;
    int left = table.widths_px[0] - table.left_px;
    for (int column = 1; column <= table.last_column() && left < width; column++) {
        const int right = left + column_width(table, column);
        if (right > left && right > table.widths_px[0])
            paint_cell(table, dc, scheme, row, column, {left, top, right, bottom});
        left = right;
    }
    if (table.widths_px[0] > 0)  // last, over columns that are scrolled away
        paint_cell(table, dc, scheme, row, 0, {0, top, table.widths_px[0], bottom});
}

void paint_table(Table& table, HDC dc)
{
    RECT client;
    GetClientRect(table.window, &client);
    fill(dc, client, GetSysColor(COLOR_WINDOW));
    SetBkMode(dc, TRANSPARENT);
    const Scheme scheme{.enabled = IsWindowEnabled(table.window) != 0,
                        .active = table.editor || GetFocus() == table.window};
    int top = 0, bottom = row_height(table, 0);
    paint_row(table, dc, scheme, 0, top, bottom, client.right);
    for (int row = table.top_row; row <= table.last_row() && bottom < client.bottom; row++) {
        top = std::exchange(bottom, bottom + row_height(table, row));
        if (table.use == TableUse::show && row == table.last_row())
            bottom = std::max<int>(bottom, client.bottom + 1);  // a strip is filled, its last line lies outside
        paint_row(table, dc, scheme, row, top, bottom, client.right);
    }
}
