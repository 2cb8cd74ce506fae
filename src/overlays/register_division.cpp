#include "overlays/register_division.h"

#include <algorithm>
#include <span>
#include <string_view>

#include "doc/help_lines.h"
#include "formats/product.h"
#include "geometry/orientation.h"
#include "overlays/sheet_rules.h"
#include "support/gdi.h"
#include "support/measure.h"

// What the user has chosen for another sheet
static constexpr CoverSheet usual[] = {
    {5, 5, 57.5, 7, 160, 10, 10, {}, {TabEntries::none, TabEntries::per_tab, 160, TabEntries::begins, 20}},
    {6, 6, 46.2, 56.2, 160, 10, 12, {}, {TabEntries::none, TabEntries::per_tab, 160, TabEntries::begins, 28}},
    {10, 10, 29, 5, 160, 10, 7, {}, {TabEntries::none, TabEntries::per_tab, 160, TabEntries::begins, 20}},
    {12, 12, 23.1, 5, 160, 10, 7, {}, {TabEntries::none, TabEntries::per_tab, 160, TabEntries::begins, 24}},
    {15, 15, 18.5, 28.5, 160, 10, 12, {}, {TabEntries::none, TabEntries::per_tab, 160, TabEntries::begins, 24}},
    {20, 20, 13.9, 23.9, 160, 10, 12, {}, {TabEntries::none, TabEntries::per_tab, 160, TabEntries::begins, 20}},
    {24, 24, 11.5, 21.5, 160, 10, 12, {}, {TabEntries::none, TabEntries::per_tab, 160, TabEntries::begins, 20}},
    {31, 31, 8.9, 18.9, 160, 10, 12, {}, {TabEntries::none, TabEntries::per_tab, 160, TabEntries::begins, 18}},
};

using Names = std::span<const std::string_view>;

static Names names_of(TabEntries::Kind entries)
{
    static constexpr std::string_view plain[] = {"A", "B",  "CD", "E", "F", "G",   "H",  "IJ",  "K", "L",
                                                 "M", "NO", "PQ", "R", "S", "Sch", "St", "T-V", "W", "X-Z"};
    static constexpr std::string_view international[] = {"A", "B", "C", "D", "E",  "F", "G", "H", "IJ",  "K",
                                                         "L", "M", "N", "O", "PQ", "R", "S", "T", "U-W", "X-Z"};
    static constexpr std::string_view full[] = {"A", "B", "C",  "D", "E", "F",   "G",  "H", "IJ", "K", "L", "M",
                                                "N", "O", "PQ", "R", "S", "SCH", "ST", "T", "U",  "V", "W", "X-Z"};
    static constexpr std::string_view apart[] = {"A", "B", "C",   "D", "E", "F",   "G",  "H", "I,J", "K", "L", "M",
                                                 "N", "O", "P,Q", "R", "S", "SCH", "ST", "T", "U",   "V", "W", "X,Y,Z"};
    static constexpr std::string_view year[] = {"Dez.", "Nov.", "Okt.",  "Sept.", "Aug.",  "Juli",
                                                "Juni", "Mai",  "April", "März",  "Febr.", "Jan."};
    switch (entries) {
    case TabEntries::letters:
        return plain;
    case TabEntries::letters_international:
        return international;
    case TabEntries::letters_full:
        return full;
    case TabEntries::letters_apart:
        return apart;
    case TabEntries::months:
        return year;
    default:
        return {};
    }
}

static TabEntries::Kind chosen_entries(const RegisterDivision& division)
{
    if (division.numbers)
        return TabEntries::numbers;
    if (!division.letters)
        return TabEntries::none;
    if (division.tabs == 12)
        return TabEntries::months;
    if (division.tabs == 24)
        return TabEntries::letters_full;
    return division.style ? TabEntries::letters_international : TabEntries::letters;
}

bool ovl_has_register_layout(const FormatCode& code) { return fmt_product(code).cover_sheet != nullptr; }

static CoverSheet layout_of(const FormatCode& code, const RegisterDivision& division)
{
    if (const CoverSheet* product = fmt_product(code).cover_sheet)
        return *product;
    const auto known = std::ranges::find(usual, division.tabs, &CoverSheet::tabs);
    CoverSheet layout = known == std::end(usual) ? usual[0] : *known;
    layout.entries.kind = chosen_entries(division);
    return layout;
}

// ---- Marks

static std::string entry_text(TabEntries::Kind entries, int number)
{
    if (entries == TabEntries::numbers)
        return std::to_string(number);
    if (entries == TabEntries::digits_and_bars)
        return std::to_string(number % 10);
    const Names names = names_of(entries);
    return number <= static_cast<int>(names.size()) ? std::string(names[number - 1]) : "";
}

static void add_row(std::vector<RegisterMark>& marks, const CoverSheet& layout, int row, int first_number,
                    double height_mm)
{
    const double top = row * layout.distance, line = top + layout.first_line;
    const auto add = [&](RegisterMark::Kind kind, double from, double to, double y, double height) {
        marks.push_back({kind, from, to, y, y + height, "", 0});
    };
    const bool has_line = line <= height_mm;
    if (has_line)
        add(RegisterMark::line, layout.from, layout.to, line, 0);
    if (has_line && layout.entries.kind == TabEntries::digits_and_bars)
        add(RegisterMark::bar, layout.from, layout.from - 8.1, line + 1.8, 2.1);

    const WritingFields& fields = layout.fields;
    const int field_count = std::min(fields.count, layout.last_number - first_number + 1);
    for (int i = 0; i < field_count; ++i)
        if (fields.height > 0)
            add(RegisterMark::box, fields.from, fields.to, top + layout.inset + i * fields.distance, fields.height);
        else if (has_line)
            add(RegisterMark::line, fields.from, fields.to, line + i * fields.distance, 0);

    const TabEntries& entries = layout.entries;
    const int entry_count = entries.per == TabEntries::per_line ? field_count : first_number <= layout.last_number;
    for (int i = 0; i < entry_count && entries.kind != TabEntries::none; ++i) {
        const double y = top + layout.inset + i * fields.distance;
        const int number = entries.per == TabEntries::per_line ? first_number + i : row + 1;
        const std::string text = entry_text(entries.kind, number);
        const auto kind = entries.side == TabEntries::ends ? RegisterMark::text_before : RegisterMark::text_after;
        if (y <= height_mm && !text.empty())
            marks.push_back({kind, entries.across, entries.across, y, y, text, entries.font});
    }
}

std::vector<RegisterMark> ovl_register_marks(const FormatCode& code, const RegisterDivision& division, double height_mm)
{
    std::vector<RegisterMark> marks;
    if (division.tabs < 0 && !ovl_has_register_layout(code))
        return marks;
    const CoverSheet layout = layout_of(code, division);
    int number = 1;
    for (int row = 0; row < layout.tabs && number <= layout.last_number + layout.fields.count; ++row) {
        add_row(marks, layout, row, number, height_mm);
        number += layout.fields.count;
    }
    return marks;
}

// ---- Drawing

static void draw_text(HDC dc, const View& view, const RegisterMark& mark, POINT place)
{
    LOGFONTA shape = {};
    shape.lfHeight = std::min(-cut(mark.font / view.zoom), -1);
    shape.lfEscapement = shape.lfOrientation = geo_add_orientation(view, 0) * 10;
    lstrcpyA(shape.lfFaceName, "Arial");
    const UniqueFont font(CreateFontIndirectA(&shape));
    const Selected selected(dc, font.get());
    SetTextAlign(dc, TA_TOP | (mark.kind == RegisterMark::text_before ? TA_RIGHT : TA_LEFT));
    TextOutA(dc, place.x, place.y, mark.text.c_str(), static_cast<int>(mark.text.size()));
}

static void draw_mark(HDC dc, const View& view, const RegisterMark& mark, const RECT& place)
{
    if (mark.kind == RegisterMark::text_after || mark.kind == RegisterMark::text_before)
        return draw_text(dc, view, mark, {place.left, place.top});
    if (mark.kind == RegisterMark::line) {
        MoveToEx(dc, place.left, place.top, nullptr);
        LineTo(dc, place.right, place.bottom);
        return;
    }
    const UniquePen grey(CreatePen(PS_SOLID, view_guide_px(view), RGB(192, 192, 192)));
    const bool is_bar = mark.kind == RegisterMark::bar;
    const Selected pen(dc, is_bar ? GetStockObject(BLACK_PEN) : grey.get()),
        brush(dc, GetStockObject(is_bar ? BLACK_BRUSH : NULL_BRUSH));
    Rectangle(dc, std::min(place.left, place.right), std::min(place.top, place.bottom),
              std::max(place.left, place.right), std::max(place.top, place.bottom));
}

void ovl_draw_register_division(HDC dc, const Scene& scene)
{
    const Document& document = scene.document;
    const SheetFormat& format = document.format;
    const View& view = scene.view;
    if (format.label_count() != 1 || (view.target != View::screen && !document.division.printed))
        return;
    const SavedDc saved(dc);
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, 0);
    const UniquePen black(CreatePen(PS_SOLID, view_guide_px(view), 0));
    const Selected pen(dc, black.get());
    const double right = format.surface_margin_x / 2 + format.label_width, top = format.surface_margin_y / 2;
    const auto shown = [&](double across, double down) {
        return geo_orient_point(
            view, {cut(mm_to_units(right - across) / view.zoom), cut(mm_to_units(top + down) / view.zoom)});
    };
    for (const RegisterMark& mark : ovl_register_marks(format.code, document.division, format.label_height)) {
        const POINT first = shown(mark.from, mark.top), last = shown(mark.to, mark.bottom);
        draw_mark(dc, view, mark, {first.x, first.y, last.x, last.y});
    }
}
