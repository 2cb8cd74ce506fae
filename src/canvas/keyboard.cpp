#include "canvas/keyboard.h"

#include "canvas/text_input.h"

bool canvas_key_down(WPARAM key) { return canvas_caret_key(key); }
void canvas_key_up(WPARAM) {}
void canvas_toggle_select_all() {}
