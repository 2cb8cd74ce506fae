#pragma once
#include <windows.h>

#include <string>
#include <vector>

#include "doc/document.h"
#include "doc/view.h"

// The cover sheet of a ring binder repeats its tabs as rows, each with a number or letter and room to write. Some
// products have a layout of their own; on other sheets of one A4 label the user chooses tabs and letters.
bool ovl_has_register_layout(const FormatCode& code);

// On the work area, and where it is printed also on previews and paper. Nothing for other sheets
void ovl_draw_register_division(HDC dc, const Scene& scene);

struct RegisterMark {                                            // millimetres; across from the label's right edge
    enum Kind { line, box, bar, text_after, text_before } kind;  // texts begin or end at their place
    double from, to, top, bottom;
    std::string text;
    int font;  // height in label units
};
std::vector<RegisterMark> ovl_register_marks(const FormatCode& code, const RegisterDivision& division,
                                             double height_mm);
