#pragma once
#include <windows.h>

#include <vector>

#include "doc/document.h"
#include "doc/view.h"

// Grid, help points and card centre over the label, as far as they are switched on.
void view_draw_aids(HDC dc, const Scene& scene);

// Where the lines or points of a help grid lie along a side of the label; label units
struct HelpGrid;
enum class GridMarks { lines, points };
std::vector<double> view_grid_places(const HelpGrid& grid, GridMarks marks, int label_length);

// How many lines elements can be tied to: the help lines, or else those between the strips of a binder spine
int view_count_help_lines(const Document& document);

// Places an element by its `help_line_align`: on its help line, on grid or help points, or on the line between the
// strips of a binder spine. Elements without one stay.
void view_align_element_to_help_line(const Document& document, ElementRecord& element);
void view_align_all_elements(Document& document);  // after its help lines have changed

// For texts whose letters or font have changed: those in the middle or on a help line stay there, and the others make
// room for larger letters. False: it leaves the label farther than before.
bool view_settle_text(const Scene& scene, const ElementRecord& before, ElementRecord& text);
