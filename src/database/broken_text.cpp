#include "database/broken_text.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/run_together.h"
#include "geometry/widest_appearance.h"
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
        text += (text.empty() ? "" : " / ") + line;  // "no fish" must not become "nuts no fish"
    return text;
}

// Right ends stay, whatever their length.
static ElementRecord as_shown(const Scene& scene, const ElementRecord& element)
{
    return geo_get_printed_appearance(scene.document, scene.document.elements(), element);
}

// What lies below a line as a whole, such as a frame or a picture, leaves it its room.
static bool runs_into_others(const Scene& scene, const ElementRecord& field, const ElementRecord& line)
{
    const RECT box = geo_get_exact_box(scene, as_shown(scene, line));
    const auto is_in_the_way = [&](const ElementRecord& other) {
        const RECT taken = geo_get_exact_box(scene, as_shown(scene, other));
        RECT both;
        return &other != &field && geo_run_together(box, taken) &&
               !(UnionRect(&both, &box, &taken) && EqualRect(&both, &taken));
    };
    return std::ranges::any_of(scene.document.elements(), is_in_the_way);
}

// Lines may reach beyond the label or into others where the text on one line does: there still more would be missing.
void dbs_break_text(Document& label, int field, const std::string& value)
{
    const std::vector<std::string> texts = lines_of(value);
    const ElementRecord& first = label.elements()[field];
    if (texts.size() < 2 || first.pair_index != 0)
        return;
    const View units = geo_unit_view(label);
    const Scene scene = {label, units};
    const double turn = first.angle * std::numbers::pi / 180;
    const int height = geo_get_element_size(scene, first).cy;
    ElementRecord on_one_line = first;
    geo_recentre_element(label, on_one_line);
    const ElementRecord on_one_line_shown = as_shown(scene, on_one_line);
    const bool fits_on_one_line =
        geo_lies_on_label(scene, on_one_line_shown) && !runs_into_others(scene, first, on_one_line);
    Elements lines;
    for (size_t i = 1; i < texts.size(); ++i) {
        ElementRecord& line = lines.emplace_back(first);
        line.text = texts[i];
        const double below = static_cast<double>(height) * static_cast<double>(i);
        line.left += std::lround(below * std::sin(turn));
        line.top += std::lround(below * std::cos(turn));
        geo_recentre_element(label, line);
        if (!geo_stays_on_label(scene, on_one_line_shown, as_shown(scene, line)) ||
            (fits_on_one_line && runs_into_others(scene, first, line)))
            return;
    }
    label.elements()[field].text = texts[0];
    std::ranges::move(lines, std::back_inserter(label.elements()));
}
