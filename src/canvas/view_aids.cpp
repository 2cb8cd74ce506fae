#include "canvas/view_aids.h"

void view_draw_aids(HDC, const Scene&) {}
void view_align_element_to_help_line(const Document&, ElementRecord&) {}
