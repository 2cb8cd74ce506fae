#pragma once
#include <windows.h>

#include <string_view>
#include <vector>

#include "doc/element_record.h"

// Writes with the selected font and colour, from the upper left corner of the first letter, at an angle
// counter-clockwise. Steps are those from letter to letter; without them the font's own. Lines under and through the
// letters are areas of their own: where letters are mirrored, devices leave out the font's lines or misplace them.
void text_write_letters(HDC dc, const ElementRecord& element, POINT corner, double degrees, std::string_view letters,
                        const std::vector<INT>& steps = {});

// Where the selected font has lines under and through letters, as far as the element wants them: down from the top of
// its cells
struct WritingLine {
    int top, bottom;
};
std::vector<WritingLine> text_writing_lines(HDC dc, const ElementRecord& element);

// A path of letters. Each figure ends with a line to its start: devices leave out what others only close.
struct LetterOutlines {
    std::vector<POINT> points;
    std::vector<BYTE> types;  // as GetPath gives them
};
LetterOutlines text_take_outlines(HDC dc);  // from the path in a device context, which stays there
void text_make_path(HDC dc, const LetterOutlines& outlines);
