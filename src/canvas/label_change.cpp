#include "canvas/label_change.h"

#include <algorithm>
#include <utility>

#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/size_notices.h"
#include "canvas/turned_copies.h"
#include "canvas/view_aids.h"
#include "canvas/whole_series.h"
#include "canvas/work_windows.h"
#include "doc/linked_elements.h"
#include "doc/saved_state.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/making_room.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/series_following.h"
#include "support/gdi.h"

// ---- Help lines

static bool hangs_otherwise(const Scene& scene, const ElementRecord& before, const ElementRecord& element)
{
    const RECT old_box = geo_get_box_on_circle(scene, before), box = geo_get_box_on_circle(scene, element);
    return before.help_line != element.help_line || before.help_line_align != element.help_line_align ||
           width_of(old_box) != width_of(box) || height_of(old_box) != height_of(box);
}

// What has only been moved stays where the user has put it, as does what has no room at its line.
static void put_on_help_lines(const Document& before, Document& document)
{
    if (document.help_lines != before.help_lines)
        return view_align_all_elements(document);
    const Elements& old = before.elements();
    const View units = geo_unit_view(document, document.orientation);
    const Scene scene = {document, units};
    Elements& elements = document.elements();
    for (size_t i = 0; i < std::min(old.size(), elements.size()); ++i) {
        ElementRecord& element = elements[i];
        if (element.help_line_align & on_help_line && std::ranges::find(old, element) == old.end() &&
            hangs_otherwise(scene, old[i], element))
            view_hang_on_help_line(scene, element, element);
    }
}

// ---- Texts that had no room for all their letters

// What the user has then written into another line. The end of a single word may stand there by chance.
static bool is_written_elsewhere(const Elements& label, const ElementRecord& text, const std::string& whole)
{
    const size_t end = text.text.size(), rest = whole.find_first_not_of(' ', end);
    if (!whole.starts_with(text.text) || rest == std::string::npos)
        return false;
    const bool is_end_of_word = rest == end && text.text.back() != ' ' && whole.find(' ', rest) == std::string::npos;
    return !is_end_of_word && std::ranges::any_of(label, [&](const ElementRecord& other) {
        return other.text.starts_with(whole.substr(rest));
    });
}

// The first one, which then keeps those below it. What the user has written elsewhere need not come.
static void add_line_without_room(Document& document, const View& units, int above)
{
    const ElementRecord& text = document.elements()[above];
    const std::string whole = text.whole_text(), lines = text.lines_without_room();
    const size_t end = std::min(lines.find('\n', 1), lines.size());
    const auto is_there = [&](const ElementRecord& other) { return other.text.starts_with(lines.substr(1, end - 1)); };
    const std::string without = whole.substr(0, whole.size() - lines.size());
    if (std::ranges::any_of(document.elements(), is_there))
        return document.elements()[above].set_whole_text(without + lines.substr(end));
    ElementRecord line = text;
    line.text = lines.substr(1, end - 1);
    line.set_whole_text(line.text + lines.substr(end));
    line.origin = line.edition = 0;
    if (!view_settle_text({document, units}, above, document, line))
        return;
    const View view = geo_view_to_read(units, text);
    const RECT box = geo_get_exact_box({document, view}, text);
    const POINT down = geo_label_direction(view, {0, height_of(box)});
    geo_move_element(line, down.x, down.y);
    Document longer = document;
    longer.elements()[above].set_whole_text(without);
    longer.elements().push_back(line);
    const int added = static_cast<int>(longer.elements().size()) - 1;
    if (geo_lies_on_label({document, units}, line) && geo_make_room_for_line(longer, view, added, box.bottom))
        document.elements() = std::move(longer.elements());
}

static void complete_texts(Document& document)
{
    const View units = geo_unit_view(document, document.orientation);
    Elements& elements = document.elements();
    for (int i = 0; i < std::ssize(elements); ++i) {
        if (elements[i].typed.empty() || elements[i].kind != ElementKind::text)
            continue;
        ElementRecord text = elements[i];
        const std::string whole = text.whole_text(), lines = text.lines_without_room();
        text.text = whole.substr(0, whole.size() - lines.size());
        if (is_written_elsewhere(elements, elements[i], text.text)) {
            elements[i].set_whole_text(elements[i].text + lines);
        } else if (text.text != elements[i].text && view_settle_text({document, units}, i, document, text)) {
            text.set_whole_text(text.text + lines);
            elements[i] = std::move(text);
        }
        if (!lines.empty() && !elements.back().has_only_begun())  // else the user may write them there
            add_line_without_room(document, units, i);
    }
}

// As soon as they have it: in smaller letters, at another place or on a larger label
static void complete_texts_of_sheet(Document& document)
{
    if (document.current_part >= 0)
        return complete_texts(document);
    const int current = document.current_label;
    for (document.current_label = 0; document.current_label < std::ssize(document.labels); ++document.current_label)
        complete_texts(document);
    document.current_label = current;
}

// ---- A change

static bool is_other_picture(const ElementRecord& before, const ElementRecord& now)
{
    const bool has_file = now.is_picture() && now.kind != ElementKind::pdf417;  // it may have changed since
    return has_file && before.bitmap != now.bitmap;
}

static bool differs(const Document& before, const Document& now)
{
    const Document old = undo_state_of(before);
    Document state = undo_state_of(now);
    state.zoom_percent = old.zoom_percent;  // which belongs to the view
    return old != state || !std::ranges::equal(old.elements(), state.elements(), std::not_fn(is_other_picture));
}

LabelChange::LabelChange()
    : before_(std::make_shared<const Document>(g_open.document)),
      in_step_before_(in_step_),
      was_modified_(g_open.modified),
      gathering_(std::in_place)
{
    if (!in_step_)
        in_step_ = before_;
}

bool LabelChange::finish(Step step)
{
    Document& document = g_open.document;
    doc_set_origins(document.elements());
    put_on_help_lines(*in_step_, document);
    const ElementRecord* edited = canvas_edited_text();
    const bool is_at_end = edited && g_canvas.caret_index == std::ssize(edited->text);
    complete_texts_of_sheet(document);
    if (is_at_end)
        g_canvas.caret_index = static_cast<int>(canvas_edited_text()->text.size());
    const Document* begun = nullptr;
    if (step == last_step)
        undo_look_back([&](const Document& earlier) { begun = begun ? begun : &earlier; });
    const bool changes_copies = canvas_change_turned_copies(begun ? *begun : *in_step_, *in_step_, document);
    ser_follow_change(*in_step_, document);
    if (!in_step_before_ && !canvas_settle_new_colors(*before_, document))
        document = *before_;
    const int part = document.current_part;
    document = geo_settled_sheet(std::move(document));
    document.current_part = part;
    in_step_ = in_step_before_ ? std::make_shared<const Document>(document) : nullptr;

    gathering_.reset();
    const bool has_changed = differs(*before_, document);
    if (has_changed && step == own_step)
        undo_take_step(*before_, view_);
    doc_set_modified(has_changed ? !doc_is_as_saved() : was_modified_);
    if (has_changed)
        doc_keep_last_change();
    const int count = static_cast<int>(document.elements().size());
    std::erase_if(g_open.selection, [=](int index) { return index >= count; });
    return changes_copies;
}

void LabelChange::keep(Step step)
{
    finish(step);
    g_canvas.at_edge = 0;
    doc_show_again();
    if (!in_step_)
        canvas_tell_odd_sizes(*before_);
}

static void CALLBACK show_pause(HWND canvas, UINT, UINT_PTR timer, DWORD)
{
    KillTimer(canvas, timer);
    if (GetFocus() == canvas)  // else a font's name or size may just be written
        doc_show_again();
}

void LabelChange::keep_letter(Step step, const RECT& area)
{
    const bool changes_copies = finish(step);
    if (step == own_step)
        return doc_show_again();
    RECT whole;
    GetClientRect(g_canvas.canvas, &whole);
    canvas_repaint_area(changes_copies ? whole : area);
    constexpr UINT pause_ms = 500;  // in the typing: the overview of the sheet and the status bar follow then
    SetTimer(g_canvas.canvas, 1, pause_ms, show_pause);
}

LabelChange::~LabelChange()
{
    if (!gathering_)
        return;
    in_step_ = in_step_before_;
    doc_set_modified(was_modified_);
    if (g_open.document == *before_)
        return;
    g_open.document = *before_;
    const int count = static_cast<int>(g_open.document.elements().size());
    std::erase_if(g_open.selection, [=](int index) { return index >= count; });
    doc_show_again();
}
