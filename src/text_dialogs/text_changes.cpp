#include "text_dialogs/text_changes.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <set>
#include <tuple>

#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/text_place.h"
#include "canvas/turned_copies.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/making_room.h"
#include "geometry/new_element_fit.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"
#include "support/settings.h"
#include "text/arc_text.h"
#include "text/new_text.h"
#include "text/text_metrics.h"

bool text_lists_only_truetype() { return ini_read_int("TRUETYPEFONTS", "ONLY") != 0; }

std::set<std::string> text_listed_fonts() { return text_installed_fonts(text_lists_only_truetype()); }

void text_tell_missing_font(HWND owner, const std::string& face)
{
    ui_error(owner, fill_in(txt::schriftart_ist_nicht_installiert, {face}));
}

int text_largest_points() { return g_open.document.format.is_banner() ? 750 : 400; }

// Indices of the elements to change; empty when only new texts are meant
static std::vector<int> target_indices()
{
    const Elements& elements = g_open.document.elements();
    std::vector<int> indices;
    for (const int index : g_open.selection)
        if (elements[index].has_font())
            indices.push_back(index);
    const int current = g_open.current_element;
    if (g_open.selection.empty() && g_canvas.caret_shown && current < static_cast<int>(elements.size()))
        indices.push_back(current);
    return indices;
}

std::vector<ElementRecord> text_targets()
{
    std::vector<ElementRecord> targets;
    for (const int index : target_indices())
        targets.push_back(g_open.document.elements()[index]);
    if (targets.empty())
        targets.push_back(text_new_element(""));
    return targets;
}

// Lines below each other that had to move back from the edge go on beginning at one place, that of the longest.
static void keep_common_start(const Document& before, Document& changed, const std::vector<int>& texts)
{
    const View units = geo_unit_view(changed, g_open.view.orientation);
    const auto start = [&](const Document& document, int text) {
        return geo_get_element_view_box({document, units}, document.elements()[text]).left;
    };
    const Document placed = changed;
    for (const int line : texts) {
        ElementRecord& text = changed.elements()[line];
        LONG way = 0;
        for (const int other : texts)
            if (start(before, other) == start(before, line) &&
                geo_get_overhang({placed, units}, placed.elements()[other]).right >= 0)
                way = std::min(way, start(placed, other) - start(placed, line));
        const POINT on_label = geo_label_direction(units, {way, 0});
        if (!text.has_state(state_centred) && text.help_line_align == 0)
            geo_move_element(text, on_label.x, on_label.y);
    }
}

// Whoever tries several fonts and sizes ends with each text where the last of them alone would have put it. So all
// places follow from those that the user has given.
struct TriedLetters {
    Elements placed;      // by the user
    Elements letters;     // the same with the new letters, before anything makes room for them
    std::set<int> begun;  // those that start again where they were begun
    std::optional<TextStays> asked;
    Elements shown;
};
static TriedLetters tried;

// Gives the text that has no room.
static std::optional<int> settle_letters(const Scene& placed, Document& document, const std::vector<int>& texts,
                                         TextStays stays)
{
    const auto has_room = [&](int text) {
        const TextStays how = tried.begun.contains(text) ? TextStays::as_placed : stays;
        return view_settle_text(placed, text, document, document.elements()[text], how);
    };
    if (const auto refused = std::ranges::find_if_not(texts, has_room); refused != texts.end())
        return *refused;
    keep_common_start(placed.document, document, texts);
    geo_keep_lines_apart(placed.document, document, placed.view);
    return std::nullopt;
}

bool text_change_targets(HWND owner, const TextChange& change, std::optional<TextStays> stays)
{
    const std::vector<int> indices = target_indices();
    if (indices.empty()) {
        ElementRecord new_text = text_new_element("");
        change(new_text);
        text_take_look_of(new_text);
        return true;
    }
    const Elements& elements = g_open.document.elements();
    if (stays != tried.asked || elements != tried.shown)
        tried = {elements, elements, {}, stays, elements};
    Document placed = g_open.document, changed = g_open.document;
    placed.elements() = tried.placed;
    Elements letters = tried.letters;
    const int first = indices.front();
    if (const auto begun = canvas_place_begun(letters[first]);
        begun && !stays && indices.size() == 1 && letters[first] == tried.placed[first]) {
        letters[first].move_to(*begun);  // smaller letters may have room there
        tried.begun.insert(first);
    }
    for (const int index : indices)
        change(letters[index]);
    changed.elements() = letters;
    std::vector<int> texts;
    for (int i = 0; i < static_cast<int>(letters.size()); ++i)
        if (letters[i] != tried.placed[i])
            texts.push_back(i);
    if (const auto refused =
            settle_letters({placed, g_open.view}, changed, texts, stays.value_or(TextStays::as_held))) {
        ui_error(owner, doc_no_room_for(letters[*refused]));
        return false;
    }
    canvas_change_turned_copies(placed, placed, changed);  // they, too, from where the user has put them
    change_label([&](Document& document) { document = std::move(changed); });
    for (const int i : texts)  // smaller ones may have brought back letters without room
        letters[i].text = g_open.document.elements()[i].text;
    tried.letters = std::move(letters);
    tried.shown = g_open.document.elements();
    const auto font = [](const ElementRecord& text) {
        return std::tuple(text.face_name, text.letter_height(), text.font_weight());
    };
    if (text_common(font))  // what is typed next, maybe on the next label, goes on like them
        text_take_font_of(g_open.document.elements()[indices[0]]);
    return true;
}

static double text_width(const ElementRecord& element)  // label units
{
    double dots = 0;
    for (const int advance : text_char_advances(element))
        dots += advance;
    return dots / dots_per_unit;
}

static void move_along_text(ElementRecord& element, double distance)
{
    const double angle = element.angle * std::numbers::pi / 180;
    element.left = element.left + std::lround(std::cos(angle) * distance);
    element.top = element.top - std::lround(std::sin(angle) * distance);
}

static void keep_arc_end(const ElementRecord& before, ElementRecord& text)
{
    const double end = 2 * text_arc_middle(before) - before.angle;
    text_set_arc_middle(text, end - (text_arc_middle(text) - text.angle));
}

void text_replace(ElementRecord& element, const std::string& text, TextAnchor anchor)
{
    const ElementRecord before = element;
    element.text = text.substr(0, max_text_length);
    if (anchor == TextAnchor::start)
        return;
    if (element.is_arc_text())
        return anchor == TextAnchor::middle ? text_keep_arc_middle(before, element) : keep_arc_end(before, element);
    const double shorter = text_width(before) - text_width(element);
    move_along_text(element, anchor == TextAnchor::middle ? shorter / 2 : shorter);
}

bool text_replace_selected(HWND owner, const std::string& text, TextAnchor anchor)
{
    const Selection all = g_open.selection;
    g_open.selection = {all.front()};
    const bool done = text_change_targets(
        owner,
        [&](ElementRecord& element) {
            if (const auto begun = canvas_place_begun(element); begun && anchor == TextAnchor::start)
                element.move_to(*begun);
            text_replace(element, text, anchor);
        },
        anchor == TextAnchor::middle && canvas_find_hold(all.front()).anchor != TextAnchor::end ? TextStays::as_held
                                                                                                : TextStays::as_placed);
    g_open.selection = all;
    return done;
}

void text_justify(std::vector<ElementRecord*> texts)
{
    std::erase_if(texts, [](const ElementRecord* text) { return !text->is_plain_text() || text->arc_amount != 0; });
    if (texts.size() < 2)
        return;
    const ElementRecord widest =
        **std::ranges::max_element(texts, std::less<>(), [](const ElementRecord* text) { return text_width(*text); });
    const double width = text_width(widest);
    const bool is_level = widest.angle == 0 || widest.angle == 180;
    for (ElementRecord* text : texts) {
        (is_level ? text->left : text->top) = is_level ? widest.left : widest.top;
        const int gaps = static_cast<int>(text->text.size()) - 1;
        const double missing = width - text_width(*text);
        if (gaps < 1 || missing <= 0)
            continue;
        text->set_spacing(text->spacing() + cut(missing * dots_per_unit / gaps));
        const double rest = (width - text_width(*text)) * dots_per_unit;  // less than a dot for each gap
        text->set_first_spacing(text->first_spacing() + rounded(rest));
    }
}
