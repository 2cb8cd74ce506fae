#pragma once
#include <string_view>

#include "doc/document.h"
#include "doc/file_fields.h"

// Records of label files that are read as they are written.

inline constexpr std::string_view margins_mark = "**";
constexpr size_t longest_banner_name = 50, longest_own_name = 65;

template <class File, class Area>
void work_area_fields(File& file, Area& area)
{
    file.words(area.defined, area.x, area.y, area.width, area.height, area.extra);
}

template <class File, class Line>
void help_line_fields(File& file, Line& line)
{
    file.words(line.vertical);
    file.dwords(line.color);
    file.reals(line.position, line.start, line.length);
    file.words(line.printed);
    file.unused(4);
}

template <class File, class Text>
void description_fields(File& file, Text& d)
{
    for (auto* text : {&d.title, &d.author, &d.created, &d.remark, &d.further})
        file.text(*text, max_side_text_length);
    for (auto& item : d.print_items)
        file.words(item);
    file.words(d.print_footer);
}

// Of formats that are in no database
template <class File, class Format>
void measure_fields(File& file, Format& f)
{
    file.reals(f.sheet_width, f.sheet_height, f.left_offset, f.top_offset);
    file.words(f.columns, f.rows);
    file.reals(f.label_width, f.label_height, f.pitch_x, f.pitch_y);
    file.words(f.shape_code);
}
