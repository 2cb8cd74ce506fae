#include "app/paste.h"

#include <algorithm>
#include <numeric>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/copying.h"
#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/caret_keys.h"
#include "canvas/element_clipboard.h"
#include "canvas/element_commands.h"
#include "canvas/go_on_typing.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/text_input.h"
#include "canvas/text_place.h"
#include "doc/document_operations.h"
#include "geometry/centring.h"
#include "geometry/label_shape.h"
#include "geometry/making_room.h"
#include "geometry/new_element_fit.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "geometry/text_box_layout.h"
#include "picture/picture_clipboard.h"
#include "picture_dialogs/picture_insert.h"
#include "strings_main.h"
#include "support/clipboard.h"
#include "support/foreign_text.h"
#include "support/measure.h"
#include "support/message.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "text_dialogs/textbox_dialog.h"

static std::vector<std::string> lines_of(const std::string& text)
{
    constexpr std::string_view line_end = "\r\n";
    std::vector<std::string> lines;
    for (size_t start = 0; start < text.size(); start += lines.back().size() + line_end.size())
        lines.push_back(text.substr(start, text.find(line_end, start) - start));
    for (std::string& line : lines)
        std::ranges::replace_if(
            line, [](char c) { return static_cast<unsigned char>(c) < ' '; }, ' ');
    return lines;
}

// Below the one before, as the typed one stands; others make room. False: there is none, the user was told, and the
// paste ends.
static bool add_line(const std::string& line, LabelPoint& place, const std::optional<Typing>& typing)
{
    const auto refuse = [&] { return ui_message(g_canvas.canvas, doc_no_room_for(text_new_element(line))), false; };
    const Scene scene = g_open.scene();
    ElementRecord text = text_new_element(line);
    geo_place_rotated(scene, text);
    geo_set_seen_place(scene, text, place);
    if (typing && typing->text.angle == text.angle)
        geo_put_back({scene.document, geo_view_to_read(scene.view, text)}, typing->place.hold, text);
    if (line.size() >= max_text_length || geo_get_overhang(scene, text).bottom > 0)
        return refuse();
    if (!doc_has_room_for())
        return false;
    if (!doc_fit_new_element(text))
        return false;
    const int end_above = std::exchange(place.y, geo_get_seen_box(scene, text).bottom);
    if (line.find_first_not_of(' ') == std::string::npos)
        return true;  // it only takes its room
    Elements& elements = g_open.document.elements();
    elements.push_back(std::move(text));
    const int added = static_cast<int>(elements.size()) - 1;
    if (typing && !geo_make_room_for_line(g_open.document, g_open.view, added, end_above)) {
        elements.pop_back();
        return refuse();
    }
    g_open.current_element = added;
    return true;
}

// Below what is typed there already
static LabelPoint place_at_caret(const Typing& typing)
{
    const RECT box = geo_get_seen_box(g_open.scene(), typing.text);
    return {box.left, typing.text.text.empty() ? box.top : box.bottom};
}

// What new lines have from left to right
static RECT room_for_lines()
{
    const Scene scene = g_open.scene();
    return geo_get_room_for_new(scene.document, geo_unit_view(scene.document, scene.view.orientation));
}

static SIZE size_as_text(const std::string& line)
{
    ElementRecord text = text_new_element(line);
    geo_place_rotated(g_open.scene(), text);
    const RECT box = geo_get_seen_box(g_open.scene(), text);
    return {width_of(box), height_of(box)};
}

// Longer than any line of the label: it needs a box, where it breaks.
static bool is_paragraph(const std::string& line) { return size_as_text(line).cx > width_of(room_for_lines()); }

// From there to the edge, as high as the text needs and the label has room. Lines below make room if they can.
static void paste_as_box(HWND owner, const std::string& text, const std::optional<Typing>& typing)
{
    RECT room = room_for_lines();
    constexpr int margin = 4;  // printers and knives are not exact
    InflateRect(&room, -margin, -margin);
    LabelPoint place = typing ? place_at_caret(*typing) : LabelPoint{room.left, room.top};
    if (room.right - place.x < width_of(room) / 2)
        place.x = room.left;
    ElementRecord box = text_new_box();
    box.set_box_text(text);
    box.box_width = room.right - place.x;
    box.box_height = height_of(room);
    if (const std::string missing = textbox_missing_words(box); !missing.empty()) {
        ui_message(owner, fill_in(txt::der_text_ist_laenger_als, {missing}), txt::textbox);
    } else {
        const std::vector<TextBoxLine> lines = textbox_lay_out(box);  // they may begin further down
        const int below_first = lines.back().place.y - lines.front().place.y,
                  height_dots = below_first + text_select_element_font(box).cell_height;
        box.box_height = std::min<int>(box.box_height, cut(height_dots / dots_per_unit) + 1);
    }
    if (!typing)
        place = canvas_free_place({box.box_width, box.box_height});
    box.move_to({place.x, std::min<int>(place.y, room.bottom - box.box_height)});
    geo_place_rotated(g_open.scene(), box);
    LabelChange change;
    if (!canvas_insert_element(std::move(box)))
        return;
    if (typing)
        geo_make_room_for_line(g_open.document, g_open.view, g_open.selection.front(), place.y);
    change.keep();
}

static void paste_lines(const std::vector<std::string>& lines, const std::optional<Typing>& typing)
{
    SIZE all = {};
    for (const std::string& line : lines) {
        const SIZE size = size_as_text(line);
        all = {std::max(all.cx, size.cx), all.cy + size.cy};
    }
    LabelPoint place = typing ? place_at_caret(*typing) : canvas_free_place(all);
    if (const RECT room = room_for_lines(); all.cx <= width_of(room))  // they stay one below the other
        place.x = std::min<int>(place.x, room.right - all.cx);
    LabelChange change;
    const size_t first = g_open.document.elements().size();
    for (const std::string& line : lines)
        if (!add_line(line, place, typing))
            break;
    Selection added(g_open.document.elements().size() - first);
    std::iota(added.begin(), added.end(), static_cast<int>(first));
    geo_leave_cut_corner(g_open.scene(), std::span(g_open.document.elements()).subspan(first));
    change.keep();
    if (!added.empty() && (typing || added.size() == 1))  // it goes on behind them
        canvas_place_caret(added.back(), static_cast<int>(g_open.document.elements().back().text.size()));
    else
        canvas_select(std::move(added));
}

// Beside a picture browsers offer its address and Word a blank.
static bool belongs_to_picture(const std::string& text)
{
    const bool is_address = text.find("://") != std::string::npos || text.starts_with("data:");
    return text.find_first_not_of(" \r\n") == std::string::npos || (is_address && text.find(' ') == std::string::npos);
}

// A line belongs to the text that is being typed. Where that has only just begun, elements come as they were.
static bool goes_to_caret(const std::vector<std::string>& lines, bool as_elements)
{
    const auto typing = canvas_present_typing();
    return typing && lines.size() == 1 && (!as_elements || !typing->text.text.empty());
}

static bool is_text_marked()
{
    return g_open.selection.size() == 1 && canvas_takes_letters(g_open.document.elements()[g_open.selection.front()]);
}

// The first line takes the place of the marked text, the others come below.
static void replace_marked_text(const std::vector<std::string>& lines)
{
    LabelChange change;
    if (!canvas_paste_line(lines.front()))
        return;
    if (lines.size() > 1)
        paste_lines({lines.begin() + 1, lines.end()}, canvas_present_typing());
    change.keep();
}

// Only the boxes of a form can be changed, as by typing: a click is not needed for the first.
static void paste_into_form(const std::vector<std::string>& lines)
{
    std::string words;
    for (const std::string& line : lines)
        words += (words.empty() ? "" : " ") + line;
    if (!canvas_edited_text())
        canvas_go_to_next_text(1);
    canvas_paste_line(words);
}

// Elements on their way to another format. The label that they come from is no longer open.
static bool wait_for_their_place()
{
    return g_canvas.tool.mode == ToolMode::put_clipboard_down && g_element_clipboard.label.cx != 0;
}

void app_paste_clipboard(HWND owner, Paste what)
{
    if (what == Paste::all && wait_for_their_place()) {
        g_document_events.leave_tool_mode();
        canvas_paste_as_new();
        return;
    }
    const int wanted = static_cast<int>(what);
    const bool wants_text = wanted & static_cast<int>(Paste::text),
               wants_picture = wanted & static_cast<int>(Paste::picture);
    const TextIntake intake(owner);
    std::string letters = wants_text ? read_clipboard_text(owner) : "";
    if (wants_picture && !letters.empty() && belongs_to_picture(letters) && pic_clipboard_picture(owner))
        letters.clear();
    const std::vector<std::string> lines = lines_of(letters);
    if (g_canvas.filling_in && !lines.empty())
        return paste_into_form(lines);
    const bool as_elements = what == Paste::all && app_has_elements_on_clipboard();
    if (!lines.empty() && !as_elements && g_open.document.elements().empty())  // else they look for a free place
        canvas_begin_first_text();
    if (!lines.empty() && !as_elements)
        canvas_go_on_in_dragged_text();
    const bool needs_box =
        !as_elements && letters.size() <= most_box_letters && std::ranges::any_of(lines, is_paragraph);
    if (!needs_box && goes_to_caret(lines, as_elements))
        return void(canvas_paste_line(lines[0]));
    if (!needs_box && !lines.empty() && !as_elements && is_text_marked())
        return replace_marked_text(lines);
    if (lines.empty() && !as_elements && wants_picture && pic_paste_clipboard_picture(owner))
        return;  // while the caret is there: it lies where the user has clicked
    const auto typing = canvas_typed_text() ? canvas_present_typing() : std::nullopt;
    g_document_events.leave_tool_mode();
    if (!doc_has_room_for())
        return;
    if (what == Paste::all && app_take_from_system_clipboard(owner)) {
        const bool has_begun = typing && typing->text.text.empty();
        canvas_paste_as_new(has_begun ? std::optional(place_at_caret(*typing)) : std::nullopt);
        return;
    }
    if (needs_box)
        paste_as_box(owner, letters, typing);
    else if (!lines.empty())
        paste_lines(lines, typing);
    else if (!wants_picture || !pic_paste_clipboard_picture(owner))  // elements whose files are gone leave one
        ui_message(g_canvas.canvas,
                   wants_text ? txt::kein_text_in_der_zwischenablage : txt::kein_bild_in_der_zwischenablage,
                   txt::bild_text_einfuegen);
}
