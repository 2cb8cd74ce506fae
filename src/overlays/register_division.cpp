#include "overlays/register_division.h"

#include <algorithm>
#include <span>
#include <string_view>

#include "geometry/orientation.h"
#include "overlays/sheet_rules.h"
#include "support/gdi.h"
#include "support/measure.h"

// Millimetres. Distances across are counted from the right edge, where the tabs of the binder are.
enum Entries { none, numbers, letters, letters_international, letters_full, letters_apart, months };
enum LabelledBy { per_tab, per_line };
enum LabelSide { begins, ends };  // there

struct WritingFields {  // lines, or boxes when they have a height
    int count = 0;      // in each row
    double distance = 0, from = 0, to = 0, height = 0;
};
struct TabLabels {
    Entries entries = none;
    LabelledBy by = per_tab;
    double across = 0;
    LabelSide side = begins;
    int font = 0;  // height in label units
};
struct RegisterLayout {
    std::string_view codes;  // see ovl_is_one_of
    int tabs, last_number;
    double distance, first;  // of the lines between the rows
    double from, to;
    double inset;  // of labels and boxes below the top of their row
    WritingFields fields = {};
    TabLabels labels = {};
};

static constexpr RegisterLayout products[] = {
    {"BF", 12, 24, 24.1, 4.9, 181, 10, 7, {2, 11.1, 138, 10, 10}, {numbers, per_tab, 181, begins, 24}},
    {"B1", 10, 20, 30, 3, 167, 0, 4, {2, 15, 110, 0}, {numbers, per_tab, 4, begins, 18}},
    {"BC Bo", 10, 30, 29, 4.7, 181, 10, 7, {3, 9.1, 138, 10, 7.9}, {numbers, per_tab, 181, begins, 20}},
    {"Bz BT", 5, 35, 57.5, 6.1, 181, 10, 9, {7, 7.8, 138, 10, 6.1}, {numbers, per_tab, 181, begins, 20}},
    {"Bd", 5, 20, 55.5, 14, 181, 10, 16, {4, 13.7, 138, 10, 11.5}, {letters, per_line, 140, ends, 16}},
    {"BI", 5, 20, 55.5, 14, 181, 10, 16, {4, 13.7, 138, 10, 11.5}, {numbers, per_line, 140, ends, 16}},
    {"By", 6, 20, 58.6, 3.5, 179, 0, 5, {4, 15, 132, 0}, {numbers, per_tab, 139, ends, 20}},
    {"BH", 6, 20, 58.6, 3.7, 179, 0, 5, {4, 15, 132, 0}, {numbers, per_line, 139, ends, 20}},
    {"Bx", 6, 20, 58.4, 3.5, 179, 0, 0, {4, 15, 132, 0}},
    {"BK", 7, 31, 47.4, 3, 179, 0, 4, {5, 9.4, 132, 0}, {numbers, per_line, 139, ends, 18}},
    {"Bf", 6, 24, 49, 1, 179, 0, 3, {4, 12, 132, 0}, {letters_apart, per_line, 140, ends, 20}},
    {"Be", 20, 20, 14.9, 14.2, 127, 0, 7, {}, {letters_apart, per_tab, 117, ends, 20}},
    {"Bb Bc", 5, 20, 58.4, 4, 179, 0, 5, {4, 15, 132, 0}, {letters, per_line, 139, ends, 20}},
    {"Bg", 5, 20, 58.6, 3.7, 179, 0, 0, {4, 15, 132, 0}},
    {"Bm Bl", 11, 30, 28.5, 8.7, 179, 0, 0, {3, 9.7, 132, 0}},
    {"BB", 11, 30, 29, 3.7, 179, 0, 5, {3, 9.8, 132, 0}, {numbers, per_tab, 179, begins, 16}},
    {"BE", 13, 24, 24.5, 3.7, 179, 0, 5, {2, 12, 132, 0}, {numbers, per_tab, 179, begins, 22}},
    {"Bu", 16, 30, 19, 9.7, 179, 0, 0, {2, 9.3, 132, 0}},
    {"Br", 13, 24, 23.9, 7.5, 179, 0, 0, {2, 12, 132, 0}},
    {"Bs", 13, 26, 25, 5.5, 179, 0, 0, {2, 12, 132, 0}},
    {"Bi", 5, 5, 50, 48, 108, 8, 0},
    {"Bp", 10, 10, 30, 25, 108, 8, 0},
    {"Bv", 19, 19, 14.8, 23.8, 134, 10, 0},
    {"Bj Bn", 9, 9, 30, 30, 136, 1, 0},
    {"Bw", 19, 19, 14.8, 23.8, 147, 12, 0},
    {"Bq", 11, 11, 25, 26, 135, 0, 0},
    {"BA", 10, 10, 30, 29.1, 127, 0, 20, {}, {numbers, per_tab, 120, ends, 28}},
    {"BD", 12, 12, 25, 26, 127, 0, 17, {}, {numbers, per_tab, 120, ends, 28}},
    {"BJ", 31, 31, 9.7, 9.8, 127, 0, 3, {}, {numbers, per_tab, 121.5, ends, 20}},
    {"BG", 20, 20, 14.9, 14.2, 127, 0, 7, {}, {numbers, per_tab, 121.5, ends, 20}},
    {"Ba B0", 20, 20, 14.9, 14.2, 127, 0, 7, {}, {letters, per_tab, 117, ends, 20}},
    {"Bk", 10, 30, 29.9, 1, 192, 5, 14, {3, 9.9, 191, 19}, {numbers, per_tab, 10, ends, 28}},
    {"Bh", 6, 30, 49, 1, 194, 4, 24, {5, 9.9, 191, 17}, {numbers, per_tab, 9, ends, 28}},
    {"Bt", 14, 14, 13.2, 16, 135, 10, 0},
    {"BU BV", 20, 20, 10.5, 10.5, 145, 10, 3, {}, {letters, per_tab, 134, ends, 20}},
    {"BW", 12, 12, 16.5, 16.8, 145, 10, 7, {}, {months, per_tab, 133, ends, 16}},
    {"BX", 5, 12, 43.1, 3, 179, 0, 6, {3, 14, 131, 0}, {months, per_line, 137, ends, 12}},
    {"BY", 6, 20, 35, 3, 179, 0, 4.2, {4, 8.9, 131, 0}, {letters, per_line, 137, ends, 18}},
};

// What the user has chosen for another sheet
static constexpr RegisterLayout usual[] = {
    {"", 5, 5, 57.5, 7, 160, 10, 10, {}, {none, per_tab, 160, begins, 20}},
    {"", 6, 6, 46.2, 56.2, 160, 10, 12, {}, {none, per_tab, 160, begins, 28}},
    {"", 10, 10, 29, 5, 160, 10, 7, {}, {none, per_tab, 160, begins, 20}},
    {"", 12, 12, 23.1, 5, 160, 10, 7, {}, {none, per_tab, 160, begins, 24}},
    {"", 15, 15, 18.5, 28.5, 160, 10, 12, {}, {none, per_tab, 160, begins, 24}},
    {"", 20, 20, 13.9, 23.9, 160, 10, 12, {}, {none, per_tab, 160, begins, 20}},
    {"", 24, 24, 11.5, 21.5, 160, 10, 12, {}, {none, per_tab, 160, begins, 20}},
    {"", 31, 31, 8.9, 18.9, 160, 10, 12, {}, {none, per_tab, 160, begins, 18}},
};
static constexpr std::string_view product_with_bars = "B1";

using Names = std::span<const std::string_view>;

static Names names_of(Entries entries)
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
    case letters:
        return plain;
    case letters_international:
        return international;
    case letters_full:
        return full;
    case letters_apart:
        return apart;
    case months:
        return year;
    default:
        return {};
    }
}

static const RegisterLayout* product_of(const FormatCode& code)
{
    const auto product =
        std::ranges::find_if(products, [&](const auto& layout) { return ovl_is_one_of(code, layout.codes); });
    return product == std::end(products) ? nullptr : product;
}

static Entries chosen_entries(const RegisterDivision& division)
{
    if (division.numbers)
        return numbers;
    if (!division.letters)
        return none;
    if (division.tabs == 12)
        return months;
    if (division.tabs == 24)
        return letters_full;
    return division.style ? letters_international : letters;
}

bool ovl_has_register_layout(const FormatCode& code) { return product_of(code) != nullptr; }

static RegisterLayout layout_of(const FormatCode& code, const RegisterDivision& division)
{
    if (const RegisterLayout* product = product_of(code))
        return *product;
    const auto known = std::ranges::find(usual, division.tabs, &RegisterLayout::tabs);
    RegisterLayout layout = known == std::end(usual) ? usual[0] : *known;
    layout.labels.entries = chosen_entries(division);
    return layout;
}

// ---- Marks

static std::string label_text(const RegisterLayout& layout, int number)
{
    if (layout.labels.entries == numbers)
        return layout.codes == product_with_bars && number == 10 ? "0" : std::to_string(number);
    const Names names = names_of(layout.labels.entries);
    return number <= static_cast<int>(names.size()) ? std::string(names[number - 1]) : "";
}

static void add_row(std::vector<RegisterMark>& marks, const RegisterLayout& layout, int row, int first_number,
                    double height_mm)
{
    const double top = row * layout.distance, line = top + layout.first;
    const auto add = [&](RegisterMark::Kind kind, double from, double to, double y, double height) {
        marks.push_back({kind, from, to, y, y + height, "", 0});
    };
    const bool has_line = line <= height_mm;
    if (has_line)
        add(RegisterMark::line, layout.from, layout.to, line, 0);
    if (has_line && layout.codes == product_with_bars)
        add(RegisterMark::bar, layout.from, layout.from - 8.1, line + 1.8, 2.1);

    const WritingFields& fields = layout.fields;
    const int field_count = std::min(fields.count, layout.last_number - first_number + 1);
    for (int i = 0; i < field_count; ++i)
        if (fields.height > 0)
            add(RegisterMark::box, fields.from, fields.to, top + layout.inset + i * fields.distance, fields.height);
        else if (has_line)
            add(RegisterMark::line, fields.from, fields.to, line + i * fields.distance, 0);

    const TabLabels& labels = layout.labels;
    const int label_count = labels.by == per_line ? field_count : first_number <= layout.last_number;
    for (int i = 0; i < label_count && labels.entries != none; ++i) {
        const double y = top + layout.inset + i * fields.distance;
        const std::string text = label_text(layout, labels.by == per_line ? first_number + i : row + 1);
        const auto kind = labels.side == ends ? RegisterMark::text_before : RegisterMark::text_after;
        if (y <= height_mm && !text.empty())
            marks.push_back({kind, labels.across, labels.across, y, y, text, labels.font});
    }
}

std::vector<RegisterMark> ovl_register_marks(const FormatCode& code, const RegisterDivision& division, double height_mm)
{
    std::vector<RegisterMark> marks;
    if (division.tabs < 0 && !product_of(code))
        return marks;
    const RegisterLayout layout = layout_of(code, division);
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
    const UniquePen grey(CreatePen(PS_SOLID, view.target == View::printer ? 2 : 1, RGB(192, 192, 192)));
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
    SelectObject(dc, GetStockObject(BLACK_PEN));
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
