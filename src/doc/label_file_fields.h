#pragma once
#include <algorithm>
#include <string_view>
#include <vector>

#include "doc/document.h"
#include "formats/format_record.h"
#include "support/file_fields.h"

// Records of label files that are read as they are written.

inline constexpr std::string_view margins_mark = "**";
constexpr int newest_head_level = 6;
constexpr size_t longest_banner_name = 50;

template <class File, class Area>
void work_area_fields(File& file, Area& area)
{
    file.words(area.in_force, area.x, area.y, area.width, area.height, area.extra);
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

template <class File, class Document>
void division_fields(File& file, Document& d)
{
    auto& tabs = d.division;
    uint16_t flags = tabs.style | tabs.letters << 1 | tabs.numbers << 2 | tabs.printed << 3;
    file.words(tabs.tabs, flags, d.guide_variant, d.guide_option);
    if constexpr (File::reading)
        tabs.style = flags & 1, tabs.letters = flags & 2, tabs.numbers = flags & 4, tabs.printed = flags & 8;
}

template <class File, class Picture>
void work_area_picture_fields(File& file, Picture& picture)
{
    constexpr uint16_t color_follows = 4;  // in place of a name's length
    std::string name = picture.file.size() == color_follows ? ".\\" + picture.file : picture.file;
    name.resize(std::min<size_t>(name.size(), max_text_length));
    uint16_t length = name.empty() ? color_follows : static_cast<uint16_t>(name.size());
    file.words(length);
    if (length == color_follows)
        return file.dwords(picture.color);
    file.letters(name, length);
    if constexpr (File::reading)
        picture.file = name.substr(0, std::min<size_t>(name.find('\0'), max_text_length));
}

// The length stands in front. What a reader cannot hold is passed over.
template <class File, class List, class Fields>
void list_fields(File& file, List& list, size_t record_size, size_t most, Fields fields)
{
    auto count = static_cast<uint16_t>(list.size());
    file.words(count);
    if constexpr (File::reading)
        list.resize(std::min(file.bytes.checked_count(count, record_size), most));
    for (auto& record : list)
        fields(record);
    if constexpr (File::reading)
        if (count > list.size() && !file.bytes.failed())
            file.unused((count - list.size()) * record_size);
}

// What stands in another way in the head of a file than in its document
struct LabelFileHead {
    struct Area : WorkArea {
        bool in_force = false;  // on the current label
    };
    struct LabelArea {
        int16_t kind = 0;
        bool in_force = false;
    };
    uint16_t zoom = 0, level = newest_head_level;
    std::vector<Area> work_areas;
    std::vector<LabelArea> labels;
};

template <class File, class Head, class Document>
void head_fields(File& file, Head& head, Document& d)
{
    file.words(d.doc_kind, head.zoom, head.level);
    if (head.level >= 1)
        file.words(d.database.index_tag);
    if (head.level >= 2)
        list_fields(file, head.work_areas, 12, max_work_areas, [&](auto& area) { work_area_fields(file, area); });
    if (head.level >= 3)
        list_fields(file, head.labels, 4, max_label_positions,
                    [&](auto& label) { file.words(label.kind, label.in_force); });
    if (head.level >= 4)
        division_fields(file, d);
    if (head.level >= 5) {
        list_fields(file, d.help_lines, 24, max_help_lines, [&](auto& line) { help_line_fields(file, line); });
        file.unused(4);
    }
    if (head.level >= 6)
        description_fields(file, d.description);
    file.unused(2);
    file.words(d.orientation);
    work_area_picture_fields(file, d.work_area_picture);
}

// Follows the head
template <class File, class Format>
void format_fields(File& file, Format& f)
{
    const bool has_margins = f.surface_margin_x != 0 || f.surface_margin_y != 0;
    FormatCode code = has_margins ? FormatCode(margins_mark) : f.code;
    file.letters(code, 2);
    if (code == margins_mark) {
        file.letters(f.code, 2);
        file.reals(f.surface_margin_x, f.surface_margin_y);
        file.unused(12);
    } else if constexpr (File::reading) {
        f.code = code;
    }
}

// Follows for formats that are in no database
template <class File, class Format>
void measure_fields(File& file, Format& f)
{
    // A reader takes one letter more of an own name, and so knows one that is too long.
    file.text(f.name, f.is_banner() ? longest_banner_name : own_name_length + File::reading);
    file.reals(f.sheet_width, f.sheet_height, f.left_offset, f.top_offset);
    file.words(f.columns, f.rows);
    file.reals(f.label_width, f.label_height, f.pitch_x, f.pitch_y);
    file.words(f.shape_code);
}
