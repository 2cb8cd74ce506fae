#include "app/paste.h"

#include <algorithm>
#include <numeric>
#include <optional>
#include <string>
#include <vector>

#include "app/copying.h"
#include "canvas/canvas_state.h"
#include "canvas/element_clipboard.h"
#include "canvas/element_commands.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/text_input.h"
#include "doc/document_operations.h"
#include "geometry/element_box.h"
#include "geometry/label_shape.h"
#include "geometry/new_element_fit.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "picture_dialogs/picture_insert.h"
#include "strings_main.h"
#include "support/clipboard.h"
#include "support/foreign_text.h"
#include "support/message.h"
#include "text/new_text.h"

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

// Below the one before. False: there is no room for it, the user was told, and the paste ends.
static bool add_line(const std::string& line, LabelPoint& place)
{
    const Scene scene = g_open.scene();
    ElementRecord text = text_new_element(line);
    geo_place_rotated(scene, text);
    geo_set_seen_place(scene, text, place);
    if (line.size() >= max_text_length || geo_get_overhang(scene, text).bottom > 0) {
        ui_message(g_canvas.canvas, txt::passt_nicht_komplett_auf_die_11500);
        return false;
    }
    if (!doc_has_room_for())
        return false;
    if (!doc_fit_new_element(text))
        return false;
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    place.y = geo_get_exact_box({scene.document, units}, text).bottom;
    if (line.find_first_not_of(' ') == std::string::npos)
        return true;  // it only takes its room
    Elements& elements = g_open.document.elements();
    elements.push_back(std::move(text));
    g_open.current_element = static_cast<int>(elements.size()) - 1;
    return true;
}

// Below what is typed there already
static LabelPoint place_at_caret(const Typing& typing)
{
    const View units = geo_unit_view(g_open.document, g_open.view.orientation);
    const RECT box = geo_get_exact_box({g_open.document, units}, typing.text);
    return {box.left, typing.text.text.empty() ? box.top : box.bottom};
}

static void paste_lines(const std::vector<std::string>& lines, const std::optional<Typing>& typing)
{
    LabelPoint place = typing ? place_at_caret(*typing) : canvas_first_place();
    LabelChange change;
    const size_t first = g_open.document.elements().size();
    for (const std::string& line : lines)
        if (!add_line(line, place))
            break;
    Selection added(g_open.document.elements().size() - first);
    std::iota(added.begin(), added.end(), static_cast<int>(first));
    geo_leave_cut_corner(g_open.scene(), std::span(g_open.document.elements()).subspan(first));
    change.keep();
    if (typing && !added.empty())  // it goes on behind them
        canvas_place_caret(added.back(), static_cast<int>(g_open.document.elements().back().text.size()));
    else
        canvas_select(std::move(added));
}

// A line belongs to the text that is being typed. Where that has only just begun, elements come as they were.
static bool goes_to_caret(const std::vector<std::string>& lines, bool as_elements)
{
    const auto typing = canvas_present_typing();
    return typing && lines.size() == 1 && (!as_elements || !typing->text.text.empty());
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
    const std::vector<std::string> lines = lines_of(wants_text ? read_clipboard_text(owner) : "");
    const bool as_elements = what == Paste::all && app_has_elements_on_clipboard();
    if (!lines.empty() && !as_elements)
        canvas_begin_text_of_empty_label();
    if (goes_to_caret(lines, as_elements))
        return canvas_paste_at_caret(lines[0]);
    const auto typing = canvas_typed_text() ? canvas_present_typing() : std::nullopt;
    g_document_events.leave_tool_mode();
    if (!doc_has_room_for())
        return;
    if (what == Paste::all && app_take_from_system_clipboard(owner)) {
        canvas_paste_as_new();
        return;
    }
    if (!lines.empty())
        paste_lines(lines, typing);
    const bool has_picture = wants_picture && pic_paste_clipboard_picture(owner);
    if (lines.empty() && !has_picture)
        ui_message(g_canvas.canvas,
                   wants_text ? txt::kein_text_in_der_zwischenablage : txt::kein_bild_in_der_zwischenablage,
                   txt::bild_text_einfuegen);
}
