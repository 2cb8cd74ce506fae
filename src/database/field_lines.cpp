#include "database/field_lines.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <optional>
#include <string_view>
#include <utility>

#include "database/field_layout.h"
#include "doc/document_operations.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "print/misfits.h"
#include "support/measure.h"
#include "support/text.h"
#include "text/text_look.h"

static bool is_field(const ElementRecord& element) { return element.kind == ElementKind::db_field; }

std::vector<int> FieldLine::elements() const
{
    std::vector<int> all = texts_before;
    std::ranges::transform(words, std::back_inserter(all), &Word::element);
    return all;
}

static void append(std::string& line, const std::string& word, bool is_apart)
{
    const auto is_letter = [](char c) { return IsCharAlphaNumericA(c) || c == '€'; };
    const std::string_view ends_word = ",;.:!?)";
    const auto ends = [ends_word](char c) { return ends_word.find(c) != std::string_view::npos; };
    if (!line.empty() && !word.empty() && !line.ends_with(' ') && !word.starts_with(' ') && !ends(word[0]) &&
        line.back() != '(' &&
        (is_apart || word[0] == '(' || ends(line.back()) || (is_letter(line.back()) && is_letter(word[0]))))
        line += ' ';
    line += word;
}

std::string FieldLine::text(const Elements& design) const
{
    std::string line;
    for (const int text : texts_before)
        append(line, design[text].text, false);
    for (const auto& [word, is_apart] : words)
        append(line, is_field(design[word]) ? doc_designed_name(design[word]) : design[word].text, is_apart);
    return line;
}

// ---- Finding them

static bool can_join(const Document& design, const ElementRecord& element)
{
    if (element.arc_amount != 0)
        return false;
    if (element.kind == ElementKind::text)
        return !element.has_only_begun() && !element.has_second_text();
    return is_field(element) && element.pair_index == 0 && element.alignment() != field_right &&
           !doc_designed_name(element).empty() && !geo_is_special_field(design, element);
}

namespace {
struct PlacedLine {
    POINT start, end;
    double length, height;
};
struct Follower {
    int element = -1;
    double gap = 0;
};
}  // namespace

static PlacedLine placed_line(const Scene& scene, const ElementRecord& text)
{
    const auto [start, end, below_start, below_end] = geo_get_text_outline(scene, text);
    const double outline = std::hypot(end.x - start.x, end.y - start.y),
                 length = std::min<double>(geo_get_element_size(scene, text).cx, outline);  // to its last letter
    const double part = outline > 0 ? length / outline : 0;
    return {start,
            {start.x + rounded(part * (end.x - start.x)), start.y + rounded(part * (end.y - start.y))},
            length,
            std::hypot(below_start.x - start.x, below_start.y - start.y)};
}

// From the end of the one to the start of the other, in heights of the line. Nothing: they are not beside each other.
// Words that were joined stay so when others have pushed them aside.
static std::optional<double> gap_between(const Scene& scene, const ElementRecord& first, const ElementRecord& second)
{
    const auto [start, end, length, height] = placed_line(scene, first);
    const PlacedLine next = placed_line(scene, second);
    if (first.angle != second.angle || length == 0 || height == 0)
        return std::nullopt;
    const POINT way = {next.start.x - end.x, next.start.y - end.y}, along = {end.x - start.x, end.y - start.y};
    const double ahead = (double(way.x) * along.x + double(way.y) * along.y) / length,
                 aside = (double(way.x) * along.y - double(way.y) * along.x) / length,
                 lower = (next.height - height) / 2 - aside, smaller = std::min(height, next.height);
    const bool were_joined = first.has_state(state_joined) && second.has_state(state_joined);
    constexpr double one_size = 1.5;  // a large number is no word of the small line beside it
    if (!were_joined && std::max(height, next.height) > one_size * smaller)
        return std::nullopt;
    const double reach = were_joined ? 4 : is_field(first) ? 1 : 2;
    const bool begins_later = ahead + length > (is_field(first) && ahead < -height ? height : 0);  // dropped on it
    const bool is_behind = begins_later && (is_field(first) || ahead > -height) && ahead < reach * smaller &&
                           2 * std::abs(lower) < std::max(height, next.height);
    return is_behind ? std::optional(ahead / height) : std::nullopt;
}

static bool look_alike(const ElementRecord& a, const ElementRecord& b)
{
    return text_in_look_of(a, {}) == text_in_look_of(b, {});
}

enum class Words { all, joined };

static std::vector<Follower> find_followers(const Document& design, Words words)
{
    const Elements& elements = design.elements();
    const Scene scene = {design, geo_unit_view(design)};
    std::vector<int> joinable;
    for (int i = 0; i < std::ssize(elements); ++i)
        if (can_join(design, elements[i]) && (words == Words::all || elements[i].has_state(state_joined)))
            joinable.push_back(i);
    std::vector<Follower> followers(elements.size());
    for (const int first : joinable)
        for (const int second : joinable)
            if (const auto gap = first == second ? std::nullopt : gap_between(scene, elements[first], elements[second]);
                gap && (followers[first].element < 0 || *gap < followers[first].gap))
                followers[first] = {second, *gap};
    return followers;
}

// Between the beginning of the one and the end of the other, and where that is on the label; both doubled
static LabelPoint middle_off_label(const Scene& scene, const ElementRecord& first, const ElementRecord& last)
{
    const POINT start = placed_line(scene, first).start, end = placed_line(scene, last).end;
    const LabelPoint off = {scene.view.label_width_px - int(start.x + end.x),
                            scene.view.label_height_px - int(start.y + end.y)};
    return first.runs_upright() ? LabelPoint{0, off.y} : LabelPoint{off.x, 0};
}

// By chance, if others begin where it does or it fills the label.
static bool is_centred(const Document& design, const std::vector<int>& line)
{
    constexpr int unseen = 3;
    const Elements& elements = design.elements();
    const ElementRecord& first = elements[line.front()];
    const Scene scene = {design, geo_unit_view(design)};
    const LabelPoint off = middle_off_label(scene, first, elements[line.back()]);
    const auto begins_there = [&](const ElementRecord& other) {
        const int apart = first.runs_upright() ? other.top - first.top : other.left - first.left;
        return &other != &first && other.is_text() && other.angle == first.angle && std::abs(apart) <= unseen;
    };
    const POINT start = placed_line(scene, first).start;
    const LONG margin = first.runs_upright() ? std::min(start.y, scene.view.label_height_px - start.y)
                                             : std::min(start.x, scene.view.label_width_px - start.x);
    return first.angle % 90 == 0 && std::max(std::abs(off.x), std::abs(off.y)) <= 2 * unseen &&
           margin > mm_to_units(2) && std::ranges::none_of(elements, begins_there);
}

static std::vector<FieldLine> find_lines(const Document& design, Words words)
{
    const Elements& elements = design.elements();
    const std::vector<Follower> followers = find_followers(design, words);
    std::vector<FieldLine> lines;
    const auto add_words_from = [&](int word) {
        lines.emplace_back();
        bool is_apart = false;
        for (size_t left = elements.size(); word >= 0 && left > 0; --left) {
            if (lines.back().words.empty() && !is_field(elements[word]))
                lines.back().texts_before.push_back(word);
            else
                lines.back().words.push_back({word, is_apart});
            constexpr double blank = 0.15;
            is_apart = followers[word].gap > blank;
            word = followers[word].element;
        }
    };
    for (int start = 0; start < std::ssize(elements); ++start)
        if (!std::ranges::count(followers, start, &Follower::element))
            add_words_from(start);
    std::erase_if(lines, [](const FieldLine& line) { return line.words.empty() || line.elements().size() < 2; });
    for (FieldLine& line : lines)
        line.is_centred = is_centred(design, line.elements());
    return lines;
}

std::vector<FieldLine> dbs_find_open_lines(const Document& design, const TableRows& table)
{
    std::vector<FieldLine> lines = find_lines(design, Words::all);
    std::erase_if(lines, [&](const FieldLine& line) {
        const int column = design.elements()[line.words[0].element].db_table;
        const bool can_be_empty = std::ranges::any_of(table.records, [&](const std::vector<std::string>& record) {
            return column >= 0 && column < std::ssize(record) && trimmed(record[column]).empty();
        });
        return (line.words.size() == 1 && !can_be_empty && !line.is_centred) ||
               std::ranges::all_of(line.elements(), [&](int index) {
                   return design.elements()[index].has_state(state_joined | state_stands_alone);
               });
    });
    return lines;
}

// The user has dropped them by hand: right behind a text or a little over it, or a little lower.
void dbs_lay_in_line(Document& design, const FieldLine& line)
{
    const Scene scene = {design, geo_unit_view(design)};
    const std::vector<int> all = line.elements();
    const ElementRecord& first = design.elements()[all[0]];
    const auto [start, end, length, height] = placed_line(scene, first);
    const double right = (end.x - start.x) / length, down = (end.y - start.y) / length;
    double way = 0;
    if (!line.texts_before.empty()) {
        const ElementRecord &text = design.elements()[line.texts_before.back()],
                            &field = design.elements()[line.words[0].element];
        const bool is_bracket = trimmed(text.text).ends_with('(');
        const double blank = is_bracket ? 0 : 0.25, more = blank - gap_between(scene, text, field).value_or(blank);
        way = (is_bracket ? more : std::max(more, 0.)) * placed_line(scene, text).height;
    }
    for (const int index : all) {
        ElementRecord& element = design.elements()[index];
        const POINT place = placed_line(scene, element).start;
        const double lower = element.letter_height() == first.letter_height()
                                 ? (place.y - start.y) * right - (place.x - start.x) * down
                                 : 0,
                     along = std::ranges::count(line.texts_before, index) ? 0 : way;
        geo_move_element(element, rounded(along * right + lower * down), rounded(along * down - lower * right));
    }
}

static void centre_on_label(Document& design, const std::vector<int>& line)
{
    Elements& elements = design.elements();
    const LabelPoint off =
        middle_off_label({design, geo_unit_view(design)}, elements[line.front()], elements[line.back()]);
    for (const int word : line)
        geo_move_element(elements[word], off.x / 2, off.y / 2);
}

bool dbs_centre_fields(Document& design, const std::vector<int>& elements)
{
    std::vector<int> alone = elements;
    for (const FieldLine& line : dbs_find_joined_lines(design)) {
        const std::vector<int> all = line.elements();
        if (std::erase_if(alone, [&](int index) { return std::ranges::count(all, index) > 0; }) > 0)
            centre_on_label(design, all);
    }
    return dbs_align(design, alone, field_centred) || alone.size() < elements.size();
}

// Two fields alone become a pair, which can be centred as one. It would begin at one height.
void dbs_settle_line(Document& design, const FieldLine& line, bool joined)
{
    const std::vector<int> all = line.elements();
    const bool is_centred = line.is_centred || std::ranges::any_of(all, [&](int index) {
                                const ElementRecord& word = design.elements()[index];
                                return is_field(word) && word.alignment() == field_centred;
                            });
    const auto height = [&](int index) { return design.elements()[index].letter_height(); };
    if (joined && all.size() == 2 && line.texts_before.empty() && height(all[0]) == height(all[1]) &&
        dbs_pair_fields(design, all)) {
        if (is_centred)
            dbs_align(design, all, field_centred);
        return;
    }
    if (joined) {
        dbs_align(design, all, field_left);
        dbs_lay_in_line(design, line);
        if (is_centred)
            centre_on_label(design, all);
    }
    for (const int index : all)
        if (ElementRecord& word = design.elements()[index]; joined || !word.has_state(state_joined)) {
            word.set_state(state_stands_alone, !joined);
            word.set_state(state_joined, joined);
        }
}

// ---- Joining their words

std::vector<FieldLine> dbs_find_joined_lines(const Document& design)
{
    const auto is_joined = [](const ElementRecord& element) { return element.has_state(state_joined); };
    const bool has_any = std::ranges::any_of(design.elements(), is_joined);  // for each of thousands of records
    return has_any ? find_lines(design, Words::joined) : std::vector<FieldLine>();
}

static bool is_empty_field(const ElementRecord& word) { return is_field(word) && trimmed(word.text).empty(); }

// Brackets go together, when all that they hold is empty. Nothing: the text opens or closes none.
static std::optional<bool> holds_nothing(const Elements& elements, const std::vector<int>& line, size_t text)
{
    const auto has = [&](size_t i, char bracket) {
        return !is_field(elements[line[i]]) && elements[line[i]].text.find(bracket) != std::string::npos;
    };
    if (has(text, '(') == has(text, ')'))
        return std::nullopt;
    const int step = has(text, '(') ? 1 : -1;
    bool is_empty = true;
    for (size_t i = text + step; i < line.size(); i += step) {
        if (has(i, step > 0 ? ')' : '('))
            return is_empty;
        is_empty = is_empty && (!is_field(elements[line[i]]) || is_empty_field(elements[line[i]]));
    }
    return std::nullopt;
}

static void leave_out_texts_beside_empty_fields(Elements& elements, const std::vector<int>& line)
{
    const auto is_empty = [&](auto field, auto end) {
        field = std::find_if(field, end, [&](int index) { return is_field(elements[index]); });
        return field != end && is_empty_field(elements[*field]);
    };
    std::vector<int> left_out;
    for (auto text = line.begin(); text != line.end(); ++text) {
        const bool is_beside_empty = is_empty(text, line.end()) || (!trimmed(elements[*text].text).ends_with(':') &&
                                                                    is_empty(std::reverse_iterator(text), line.rend()));
        if (!is_field(elements[*text]) && holds_nothing(elements, line, text - line.begin()).value_or(is_beside_empty))
            left_out.push_back(*text);
    }
    for (const int text : left_out)
        elements[text].text.clear();
}

// Along the line: what is larger keeps its height there.
static void move_behind(Document& label, ElementRecord& word, POINT end)
{
    const double turn = word.angle * std::numbers::pi / 180;
    const POINT start = placed_line({label, geo_unit_view(label)}, word).start;
    const double way = (end.x - start.x) * std::cos(turn) - (end.y - start.y) * std::sin(turn);
    geo_move_element(word, rounded(way * std::cos(turn)), rounded(-way * std::sin(turn)));
}

// What has no room behind the others does so at the beginning of the next line.
static void put_in_next_line(Document& label, const ElementRecord& first, ElementRecord& word)
{
    const auto is_cut_off = [&](const ElementRecord& text) { return prt_find_missing(label, {text}, {}, 0) > 0; };
    if (!is_cut_off(word))
        return;
    const double height = placed_line({label, geo_unit_view(label)}, first).height,
                 turn = word.angle * std::numbers::pi / 180;
    ElementRecord below = word;
    below.text = trimmed(below.text);
    below.move_to({first.left + rounded(height * std::sin(turn)), first.top + rounded(height * std::cos(turn))});
    if (!is_cut_off(below))
        word = below;
}

// A comma belongs to the word before it, which may have become bold alone.
static bool is_mark(const std::string& text) { return text.find_first_not_of(" ,;.:") == std::string::npos; }

static void centre_shown_words(Document& label, std::vector<int> line)
{
    Elements& elements = label.elements();
    std::erase_if(line, [&](int word) { return elements[word].text.empty(); });
    if (line.size() == 1) {  // with all its lines, if it has to be broken
        elements[line[0]].set_state(state_centred, true);
        elements[line[0]].set_state(state_centred_vertically, elements[line[0]].runs_upright());
    } else if (!line.empty()) {
        centre_on_label(label, line);
    }
}

void dbs_join_words(Document& label, const FieldLine& line)
{
    Elements& elements = label.elements();
    leave_out_texts_beside_empty_fields(elements, line.elements());
    std::vector<int> runs;  // the first word of each look takes those behind it
    std::string joined;
    for (const auto& [word, is_apart] : line.words) {
        const size_t length = joined.size();
        const std::string text = std::exchange(elements[word].text, {});
        append(joined, text, is_apart);
        if (runs.empty() || (!is_mark(text) && !look_alike(elements[runs.back()], elements[word])))
            runs.push_back(word);
        elements[runs.back()].text += joined.substr(length);
    }
    for (size_t i = 1; i < runs.size(); ++i) {
        const ElementRecord& before = elements[runs[i - 1]];
        const PlacedLine place = placed_line({label, geo_unit_view(label)}, before);
        move_behind(label, elements[runs[i]], before.text.empty() ? place.start : place.end);
        put_in_next_line(label, elements[runs[0]], elements[runs[i]]);
    }
    if (line.is_centred)
        centre_shown_words(label, line.elements());
}
