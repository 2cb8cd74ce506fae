#include "geometry/text_box_layout.h"

#include <algorithm>
#include <numeric>

#include "support/measure.h"

constexpr int room_at_line_end = 5;  // dots
constexpr int letters_in_tab = 8;

// How many lines have room, at least one. A line counts when its letters stand in the box: only what hangs below them,
// a fifth of a line, may pass the edge. Half a line would neither be readable nor look right on paper.
static size_t line_room(int box_height, int line_height)
{
    return std::max((box_height + line_height / 5) / line_height, 1);
}

struct Break {
    size_t length;  // of the line, with the blank at which it breaks
    size_t next;    // where the following line begins
    bool ends_paragraph;
};

static int advance_of(char character, int position, const FontMetrics& font)
{
    const int tab = font.width('x') * letters_in_tab;
    return character == '\t' && tab > 0 ? tab - position % tab : font.width(character);
}

static size_t after_line_end(std::string_view text, size_t position)  // one CR and one LF
{
    position += position < text.size() && text[position] == '\r';
    position += position < text.size() && text[position] == '\n';
    return position;
}

static bool is_blank_space(char character) { return character == ' ' || character == '\t'; }

static Break find_break(std::string_view text, const FontMetrics& font, int width, int layout)
{
    size_t after_blank = 0;
    int used = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const char character = text[i];
        if (character == '\r' || character == '\n')
            return {i, after_line_end(text, i), true};
        used += advance_of(character, used, font);
        const bool is_blank = is_blank_space(character);
        if (used > width && (layout & box_wraps) && !is_blank) {
            const size_t length = after_blank ? after_blank : std::max<size_t>(i, 1);
            return {length, length, false};
        }
        if (is_blank)
            after_blank = i + 1;
    }
    return {text.size(), text.size(), true};
}

// Widens the blanks of a line until it fills the width. Less than half a line, before a long word, would be torn apart.
static void justify(TextBoxLine& line, int width)
{
    const int natural = std::accumulate(line.advances.begin(), line.advances.end(), 0);
    const int blanks = static_cast<int>(std::ranges::count(line.text, ' '));
    if (blanks == 0 || line.text.size() <= 2 || natural * 2 <= width)
        return;
    int blank = 0, given = 0;
    for (size_t i = 0; i < line.text.size(); ++i) {
        if (line.text[i] != ' ')
            continue;
        const int share = (width - natural) * ++blank / blanks;
        line.advances[i] += share - given;
        given = share;
    }
}

static TextBoxLine set_line(std::string_view text, const FontMetrics& font, int width, int layout)
{
    while (!text.empty() && is_blank_space(text.back()))
        text.remove_suffix(1);  // a blank at the end is not seen and shall not move the line
    TextBoxLine line = {text, {}};
    int used = 0;
    for (const char character : text)
        used += line.advances.emplace_back(advance_of(character, used, font));
    if (layout & box_justified)
        justify(line, width);
    else if (layout & box_centre)
        line.place.x = (width - used) / 2;
    else if (layout & box_right)
        line.place.x = width - used;
    return line;
}

std::vector<TextBoxLine> textbox_lay_out(std::string_view text, const FontMetrics& font, SIZE box, int layout)
{
    std::vector<TextBoxLine> lines;
    const int leading = (layout & box_has_leading) ? font.external_leading : 0;
    const int line_height = std::max(font.cell_height + leading, 1), width = box.cx - room_at_line_end;
    const size_t room = (layout & box_single_line) ? 1 : line_room(box.cy, line_height);
    text = text.substr(0, text.find('\0'));
    while (!text.empty() && lines.size() < room) {
        const Break end = find_break(text, font, width, layout);
        const int line_layout = end.ends_paragraph ? layout & ~box_justified : layout;
        lines.push_back(set_line(text.substr(0, end.length), font, width, line_layout));
        text.remove_prefix(end.next);
    }

    const int free_height = std::max<int>(box.cy - static_cast<int>(lines.size()) * line_height, 0);
    int top = (layout & box_middle) ? free_height / 2 : (layout & box_bottom) ? free_height : 0;
    for (TextBoxLine& line : lines) {
        line.place.y = top;
        top += line_height;
    }
    return lines;
}

std::vector<TextBoxLine> textbox_lay_out(const ElementRecord& box)
{
    const SIZE dots = {cut(box.box_width * dots_per_unit), cut(box.box_height * dots_per_unit)};
    return textbox_lay_out(box.box_text(), text_select_element_font(box), dots, box.box_layout());
}

std::string_view textbox_missing_text(const ElementRecord& box)
{
    std::string_view text = box.box_text();
    if (const auto lines = textbox_lay_out(box); !lines.empty())
        text.remove_prefix(lines.back().text.data() + lines.back().text.size() - text.data());
    const size_t first = text.find_first_not_of(" \t\r\n"), last = text.find_last_not_of(" \t\r\n");
    return first == std::string_view::npos ? std::string_view() : text.substr(first, last + 1 - first);
}

std::string textbox_missing_words(const ElementRecord& box)
{
    constexpr size_t most_letters = 40;
    const std::string_view text = textbox_missing_text(box), line = text.substr(0, text.find_first_of("\r\n"));
    if (line.size() <= most_letters)
        return std::string(line);
    const size_t blank = line.rfind(' ', most_letters);
    return std::string(line.substr(0, blank == std::string_view::npos ? most_letters : blank)) + " ...";
}
