#include "database/broken_text.h"

#include <cmath>
#include <numbers>

#include "geometry/centring.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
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

// Lines may reach beyond the label or into others, which is told before printing. Joined, "nuts" and "no fish" would
// say something else.
void dbs_break_text(Document& label, int field, const std::string& value)
{
    const std::vector<std::string> texts = lines_of(value);
    const ElementRecord first = label.elements()[field];
    if (texts.size() < 2 || first.pair_index != 0)
        return;
    const View units = geo_unit_view(label);
    const double turn = first.angle * std::numbers::pi / 180;
    const int height = geo_get_element_size({label, units}, first).cy;
    label.elements()[field].text = texts[0];
    for (size_t i = 1; i < texts.size(); ++i) {
        ElementRecord line = first;
        line.text = texts[i];
        const double below = static_cast<double>(height) * static_cast<double>(i);
        line.left += std::lround(below * std::sin(turn));
        line.top += std::lround(below * std::cos(turn));
        geo_recentre_element(label, line);
        label.elements().push_back(std::move(line));
    }
}
