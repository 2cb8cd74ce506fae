#include "canvas/text_input.h"

#include "canvas/canvas_state.h"

void canvas_type_character(char) {}
bool canvas_caret_key(WPARAM) { return false; }

void canvas_place_caret(int element, int caret_index)
{
    g_open.selection.clear();
    g_open.current_element = element;
    g_canvas.caret_index = caret_index;
    g_canvas.caret_shown = true;
}

void canvas_start_text_edit()
{
    if (!g_open.selection.empty())
        canvas_place_caret(g_open.selection.front(), 0);
}

void canvas_remove_caret() { g_canvas.caret_shown = false; }
