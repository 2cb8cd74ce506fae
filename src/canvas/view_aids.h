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
// ...after it has changed itself: where its line has no room for it, it stays where it is.
void view_hang_on_help_line(const Scene& scene, const ElementRecord& before, ElementRecord& element);

// For a text whose letters or font have changed, the element of that index in `before`: its start, middle or end stays
// where it is held, a bow in its middle, and it stays on its help line. Where the user has said what of it stays, only
// that does. False: it leaves the label farther than before.
enum class TextStays { as_held, as_placed };
bool view_settle_text(const Scene& before, int index, const Document& document, ElementRecord& text,
                      TextStays stays = TextStays::as_held);
