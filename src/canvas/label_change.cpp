#include "canvas/label_change.h"

#include <algorithm>
#include <utility>

#include "barcode/series.h"
#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/size_notices.h"
#include "canvas/turned_copies.h"
#include "canvas/view_aids.h"
#include "canvas/work_windows.h"
#include "doc/linked_elements.h"
#include "doc/saved_state.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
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

static void complete_texts(Document& document)
{
    const View units = geo_unit_view(document, document.orientation);
    Elements& elements = document.elements();
    for (int i = 0; i < std::ssize(elements); ++i) {
        if (elements[i].typed.empty() || elements[i].kind != ElementKind::text)
            continue;
        ElementRecord text = elements[i];
        text.text = text.whole_text();
        if (is_written_elsewhere(elements, elements[i], text.text))
            elements[i].typed.clear();
        else if (text.text != elements[i].text && view_settle_text({document, units}, i, document, text))
            elements[i] = std::move(text);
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
        g_canvas.caret_index = static_cast<int>(edited->text.size());
    const Document* begun = nullptr;
    if (step == last_step)
        undo_look_back([&](const Document& earlier) { begun = begun ? begun : &earlier; });
    const bool changes_copies = canvas_change_turned_copies(begun ? *begun : *in_step_, *in_step_, document);
    ser_follow_change(*in_step_, document);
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
