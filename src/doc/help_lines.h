#pragma once
#include <windows.h>

#include <string>
#include <vector>

#include "doc/document.h"
#include "doc/view.h"

// The two ends of a help line as the view shows it, in pixels from where the work surface begins.
struct HelpLineEnds {
    POINT first, second;
};
HelpLineEnds help_line_ends(const HelpLine& line, const View& view, POINT origin = {0, 0});

// What part of a text's growth lies before its start, when a help line holds its middle or its end
double help_line_growth_before(const Document& document, const ElementRecord& text);

// Shows the labels turned. Elements stay where they lie, also on their help lines.
void doc_turn_work_surface(Document& document, int orientation);

// Lines that help are a pixel wide on the screen, and on paper as wide as that.
int view_guide_px(const View& view);

void view_draw_help_lines(HDC dc, const Document& document, const View& view, POINT origin);

// Presets: named sets of help lines for a format, in the folder "Hilfslinien" of the program.
enum class PresetSaved { yes, no, refused };  // refused: the user keeps the old one
std::vector<std::string> view_list_help_line_presets(const SheetFormat& format);
PresetSaved view_write_help_line_preset(HWND owner, const std::string& name, const Document& document);
bool view_read_help_line_preset(const std::string& name, Document& document);  // false: nothing changed
