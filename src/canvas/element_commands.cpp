#include "canvas/element_commands.h"

#include "support/message.h"

void canvas_delete_selection(UndoStep) { not_built_yet("Löschen"); }
void canvas_maximize_element() { not_built_yet("maximale Größe"); }
void canvas_make_same_size(int) { not_built_yet("gleiche Größe"); }
bool canvas_split_editbox_texts() { return false; }
bool canvas_paste_at_point(POINT)
{
    not_built_yet("Kopieren");
    return false;
}
bool geo_nudge_selection(int, int)
{
    MessageBeep(0);
    return false;
}
