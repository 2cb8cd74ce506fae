#include "canvas/keyboard.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/caret_keys.h"
#include "canvas/double_click.h"
#include "canvas/element_commands.h"
#include "canvas/selecting.h"
#include "canvas/sheet_overview.h"
#include "canvas/text_input.h"
#include "canvas/text_place.h"
#include "canvas/work_windows.h"
#include "geometry/element_box.h"
#include "geometry/overhang.h"
#include "geometry/selection.h"
#include "ui/command_numbers.h"
#include "ui/help.h"
#include "ui/main_window.h"

static void move_selection(int right, int down)
{
    if (g_canvas.gesture)
        MessageBeep(0);
    else
        canvas_nudge_selection(right, down);
}

// Home and End turn an arc text by a degree.
static void turn_arc_text(int degrees)
{
    if (g_canvas.tool.is_armed() || g_open.selection.size() != 1)
        return;
    Document turned = g_open.document;
    ElementRecord& text = turned.elements()[g_open.selection.front()];
    if (text.kind != ElementKind::text || text.arc_amount == 0)
        return;
    const ElementRecord before = text;
    text.angle = (text.angle + degrees + 360) % 360;
    geo_bring_onto_label(g_open.scene(), before, text);  // letters on a large circle go far when that turns
    canvas_change_by_key(std::move(turned));
}

// The caret goes there, also in a text that is selected; a bent one turns.
static void go_to_end_of_text(WPARAM key)
{
    canvas_start_text_edit();
    if (!canvas_caret_key(key))
        turn_arc_text(key == VK_HOME ? 1 : -1);
}

// The text with the caret stays selected: without a mouse there is no other way to single it out.
static void select_by_key()
{
    if (g_canvas.caret_shown)
        canvas_select({g_open.current_element});
    ui_run_command(command_select);
}

// The pointer may have left what is selected since, and so changed the tool.
static bool is_selecting()
{
    return g_canvas.tool.mode == ToolMode::select || (!g_canvas.tool.is_armed() && !g_open.selection.empty());
}

static void type_by_key()  // in the text that is selected, the last of several
{
    const Elements& elements = g_open.document.elements();
    const auto is_text = [&](int index) { return canvas_takes_letters(elements[index]); };
    Selection texts = g_open.selection;
    std::erase_if(texts, std::not_fn(is_text));
    const auto has_letters = [&](int index) { return elements[index].has_font() || elements[index].is_barcode(); };
    if (texts.empty() && std::ranges::any_of(g_open.selection, has_letters))
        return canvas_open_selected();  // such as a number: what is meant for it would go into another text
    if (!texts.empty())
        canvas_select({texts.back()});
    canvas_start_text_edit();
    if (!canvas_caret_key(VK_END)) {
        ui_run_command(command_type);
        canvas_type_character('\t');  // it brings the caret
    }
}

static bool is_single_text_selected()
{
    return g_open.selection.size() == 1 &&
           g_open.document.elements()[g_open.selection.front()].kind == ElementKind::text;
}

// Pictures are moved a step for each press on discs, where a step counts.
static bool moves_once()
{
    const Elements& elements = g_open.document.elements();
    return g_open.view.shape_code == shape_ring &&
           std::ranges::any_of(g_open.selection, [&](int index) { return elements[index].is_picture(); });
}

void canvas_select_next(int step)
{
    const Scene scene = g_open.scene();
    const auto place_of = [&](int index) {
        const RECT box = geo_get_exact_box(scene, scene.document.elements()[index]);
        return std::pair(box.top, box.left);
    };
    Selection all = canvas_all_elements();
    if (all.empty())
        return;
    std::ranges::stable_sort(all, {}, place_of);
    const auto is_selected = [](int index) { return std::ranges::count(g_open.selection, index) > 0; };
    const int count = static_cast<int>(all.size());
    int next = step > 0 ? 0 : count - 1;
    for (int i = 0; i < count; ++i)  // a group is a single step
        if (is_selected(all[i]) && !is_selected(all[(i + step + count) % count]))
            next = (i + step + count) % count;
    Selection selection = {all[next]};
    geo_extend_selection_to_groups(scene.document.elements(), selection);
    canvas_select(std::move(selection));
}

void canvas_key_down(WPARAM key, bool is_repeat)
{
    if (g_canvas.filling_in) {
        canvas_caret_key(key);
        return;
    }
    if (is_repeat && moves_once())
        return;
    const bool moves = !g_open.selection.empty();
    switch (key) {
    case VK_LEFT:
        return moves ? move_selection(-1, 0) : void(canvas_caret_key(key));
    case VK_RIGHT:
        return moves ? move_selection(1, 0) : void(canvas_caret_key(key));
    case VK_UP:
        return moves ? move_selection(0, -1) : void(canvas_caret_key(key));
    case VK_DOWN:
        return moves ? move_selection(0, 1) : void(canvas_caret_key(key));
    case VK_HOME:
    case VK_END:
        return go_to_end_of_text(key);
    case VK_PRIOR:
    case VK_NEXT:
        if (GetKeyState(VK_CONTROL) < 0)
            return view_choose_next_label(key == VK_NEXT ? 1 : -1);
        return canvas_scroll_desk(SB_VERT, key == VK_NEXT ? SB_PAGEDOWN : SB_PAGEUP);
    case VK_INSERT:
        return is_single_text_selected() ? canvas_start_text_edit() : void();
    case VK_DELETE:
        canvas_delete_selection();
        g_canvas.tool = {ToolMode::type_text};
        return;
    case VK_F1:
        help_request.page = false;
        return;
    case VK_F3:
        return is_selecting() ? type_by_key() : select_by_key();
    }
}
