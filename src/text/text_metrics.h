#pragma once
#include <windows.h>

#include <array>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "doc/element_record.h"

// What is measured of a font, in the unit of its height.
struct FontMetrics {
    std::array<int, 256> widths = {};  // advance of each character code
    int cell_height = 0, ascent = 0;   // the latter above the line on which letters stand
    int external_leading = 0;          // what the font wants between two lines

    int width(char c) const { return widths[static_cast<unsigned char>(c)]; }
    int space() const { return width(' '); }
};

// The font in which an element is drawn at a height in pixels; the angle is in degrees. Lines under and through letters
// are not the font's (text/letters.h).
LOGFONTA text_element_font(const ElementRecord& element, int height_px, int angle = 0);

// Sizes are points for the user, with halves ("7,5"), and dots in elements: negative, as LOGFONT has it.
int text_font_height(double points);
std::string text_font_size(int font_height);

// Fonts are measured once and remembered.
const FontMetrics& text_font_metrics(const LOGFONTA& font);
const FontMetrics& text_select_element_font(const ElementRecord& element);  // in dots, from which every width follows

// Advances of the characters of `text` in dots, with the element's letter spacing
std::vector<int> text_char_advances(const ElementRecord& element);

using MeasureFont = FontMetrics (*)(const LOGFONTA&);
void text_measure_by(MeasureFont measure);  // for tests; nullptr = on the display

std::optional<BYTE> text_find_font(const std::string& face);  // its character set, when it is installed
inline bool text_font_exists(const std::string& face) { return text_find_font(face).has_value(); }

// Names for lists to choose from, each once; without `truetype_only` also those that a printer brings. Where there are
// neither, all others.
std::set<std::string> text_installed_fonts(bool truetype_only = true);
bool text_has_scalable_fonts();  // TrueType or a printer's; the others have but a few sizes

// The font of new texts, height in dots. It starts with the program and with every new or loaded document from the
// default of that sheet.
extern LOGFONTA g_text_font;
void text_measure_default_font(const std::string& format_code, double zoom);
