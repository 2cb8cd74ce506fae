#include "database/broken_text.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "geometry/centring.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/run_together.h"
#include "geometry/widest_appearance.h"
#include "print/misfits.h"
#include "support/measure.h"
#include "support/text.h"

static std::vector<std::string> lines_of(const std::string& value)  // at least one
{
    if (value.find_first_of("\r\n") == std::string::npos)
        return {value};
    std::vector<std::string> lines;
    for (size_t start = 0; start <= value.size();) {
        const size_t end = std::min(value.find_first_of("\r\n", start), value.size());
        if (const std::string line = trimmed(value.substr(start, end - start)); !line.empty())
            lines.push_back(line);
        start = end + 1;
    }
    return lines.empty() ? std::vector{std::string()} : lines;
}

std::string dbs_on_one_line(const std::string& value)
{
    std::string text;
    for (const std::string& line : lines_of(value))
        text += (text.empty() ? "" : " ") + line;
    return text;
}

static ElementRecord line_below(const Document& label, ElementRecord line, size_t lines, const std::string& text)
{
    const double turn = line.angle * std::numbers::pi / 180;
    const double below = static_cast<double>(lines) * geo_get_element_size({label, geo_unit_view(label)}, line).cy;
    line.text = text;
    line.left += std::lround(below * std::sin(turn));
    line.top += std::lround(below * std::cos(turn));
    geo_recentre_element(label, line);
    return line;
}

static bool is_cut_off(const Document& label, const ElementRecord& line)
{
    return prt_find_missing(label, {line}, {}, 0) > 0;
}

// As if the field were level
static RECT printed_box(const Document& label, const ElementRecord& field, const ElementRecord& element)
{
    const RECT box =
        geo_get_exact_box({label, geo_unit_view(label)}, geo_get_printed_appearance(label, label.elements(), element));
    return field.runs_upright() ? geo_as_if_level(box) : box;
}

// What already lies at the beginning of the field, as a frame or a background, leaves room for more lines.
static std::vector<RECT> find_obstacles(const Document& label, const ElementRecord& field)
{
    const RECT beginning = printed_box(label, field, line_below(label, field, 0, "M"));
    std::vector<RECT> boxes;
    for (const ElementRecord& element : label.elements())
        boxes.push_back(printed_box(label, field, element));
    std::erase_if(boxes, [&](const RECT& box) { return geo_run_together(beginning, box); });
    return boxes;
}

// Addresses, on the web and of e-mail, have a point between letters or digits and stay whole.
static bool is_address(std::string_view word)
{
    for (size_t i = 1; i + 1 < word.size(); ++i)
        if (word[i] == '.' && IsCharAlphaNumericA(word[i - 1]) && IsCharAlphaNumericA(word[i + 1]))
            return true;
    return false;
}

// Where a line may end next: before a blank, or behind a hyphen between letters. Numbers and dates have others.
static size_t next_break(std::string_view text, size_t last)
{
    for (size_t i = last + 1; i < text.size(); ++i) {
        if (text[i] == ' ')
            return i;
        const size_t word = text.rfind(' ', i) + 1;  // 0: the first one
        if (text[i] == '-' && i + 1 < text.size() && IsCharAlphaA(text[i - 1]) && IsCharAlphaA(text[i + 1]) &&
            !is_address(text.substr(word, text.find(' ', i) - word)))
            return i + 1;
    }
    return text.size();
}

// Breaks texts so far before the edge. Empty when a word is too long or the lines have no room.
static std::vector<std::string> fitted_lines(const Document& label, const ElementRecord& field,
                                             const std::vector<std::string>& texts, int margin)
{
    const double turn = field.angle * std::numbers::pi / 180;
    const auto comes_near_edge = [&](ElementRecord line) {
        line.left += std::lround(margin * std::cos(turn));
        line.top -= std::lround(margin * std::sin(turn));
        return is_cut_off(label, line);
    };
    const std::vector<RECT> obstacles = find_obstacles(label, field);
    std::vector<std::string> lines;
    const auto has_room = [&](const std::string& text) {
        const ElementRecord line = line_below(label, field, lines.size(), text);
        const RECT box = printed_box(label, field, line);
        const auto shared = lines.empty() ? SharedHeight::as_laid : SharedHeight::for_more_lines;
        return std::ranges::none_of(obstacles,
                                    [&](const RECT& other) { return geo_run_together(box, other, shared); }) &&
               !comes_near_edge(line);
    };
    for (std::string rest : texts)
        while (!rest.empty()) {
            size_t fitting = 0;
            for (size_t end = 0; end < rest.size() && end == fitting;) {
                end = next_break(rest, end);
                if (has_room(rest.substr(0, end)))
                    fitting = end;
            }
            if (fitting == 0)
                return {};
            lines.push_back(trimmed(rest.substr(0, fitting)));
            rest = trimmed(rest.substr(fitting));
        }
    return lines;
}

// Lines of a cell may reach beyond the label or into others, which is told before printing. Joined, "nuts" and "no
// fish" would say something else.
void dbs_break_text(Document& label, int field, const std::string& value)
{
    const ElementRecord first = label.elements()[field];
    if (first.pair_index != 0)
        return;
    std::vector<std::string> texts = lines_of(value);
    bool is_cut = false;
    for (size_t i = 0; i < texts.size(); ++i)
        is_cut |= is_cut_off(label, line_below(label, first, i, texts[i]));
    // Of office printers, for labels that lie at the edge of the paper
    constexpr int printer_margin = static_cast<int>(mm_to_units(4.5));
    if (is_cut && first.arc_amount == 0 && !geo_is_special_field(label, first))
        for (const int margin : {printer_margin, 0})
            if (const auto fitted = fitted_lines(label, first, texts, margin); !fitted.empty()) {
                texts = fitted;
                break;
            }
    label.elements()[field].text = texts[0];
    for (size_t i = 1; i < texts.size(); ++i)
        label.elements().push_back(line_below(label, first, i, texts[i]));
}
