#pragma once
#include <windows.h>

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "doc/element_record.h"
#include "doc/help_line.h"
#include "formats/sheet_format.h"

constexpr int max_elements = 2184;  // on all labels of a sheet together
constexpr int max_work_areas = 10;
constexpr int max_parts = 25, max_part_elements = 25;

using Elements = std::vector<ElementRecord>;  // in drawing order: the first is drawn first

struct WorkArea {       // units
    int16_t extra = 0;  // 2 = enlarged work surface
    int16_t x = 0, y = 0, width = 0, height = 0;
    bool operator==(const WorkArea&) const = default;
};

struct LabelPosition {
    Elements elements;
    int16_t work_area_kind = 0;       // row of the work areas that applies here
    bool work_area_in_force = false;  // or the whole label may be used
    bool operator==(const LabelPosition&) const = default;
};

struct LabelBackground {
    enum Kind { none, colour, gradient, picture } kind = none;
    COLORREF color = 0xFFFFFF, second_color = 0xFFFFFF;
    int16_t gradient_dir = 0;
    std::string picture_file;
    bool printed = true;
    Dib bitmap;
    int16_t angle = 0;      // of the picture
    bool mirrored = false;  // the picture, before it is turned

    bool operator==(const LabelBackground& other) const
    {
        return kind == other.kind && color == other.color && second_color == other.second_color &&
               gradient_dir == other.gradient_dir && picture_file == other.picture_file && printed == other.printed &&
               angle == other.angle && mirrored == other.mirrored;
    }
};

struct WorkAreaPicture {  // lies below the label while it is edited, never printed
    COLORREF color = 0xFFFFFF;
    std::string file;
    Dib bitmap;
    bool operator==(const WorkAreaPicture& other) const { return color == other.color && file == other.file; }
};

struct RegisterDivision {  // of index-tab cover sheets
    int16_t tabs = -1;     // -1 = none
    bool style = false, letters = false, numbers = false, printed = false;
    bool operator==(const RegisterDivision&) const = default;
};

struct Description {
    std::string title, author, created, remark, further;
    std::array<uint16_t, 6> print_items = {};
    bool print_footer = false;
    bool operator==(const Description&) const = default;
};

struct DbField {
    std::string name;
    char type = 'C';
    int width = 0, decimals = 0;
    bool operator==(const DbField&) const = default;
};

// The table whose records fill the label's database fields
struct DatabaseLink {
    std::string path;
    int16_t source_kind = 0;  // up to 6 dBase, else a foreign source
    int16_t table_pick = 0;
    std::string table;  // of a foreign source
    int16_t index_tag = 0;
    std::vector<DbField> fields;  // read from the table when it is opened

    // Empty for an index that the table does not have
    std::string field_name(int index) const
    {
        return index >= 0 && index < static_cast<int>(fields.size()) ? fields[index].name : std::string();
    }
    bool operator==(const DatabaseLink& other) const
    {
        return path == other.path && source_kind == other.source_kind && table_pick == other.table_pick &&
               table == other.table && index_tag == other.index_tag;
    }
};

// All that a label file holds. A value: previews, imports, batch changes and print runs work on one of their own.
struct Document {
    int16_t doc_kind = 0;  // product line 0 to 4, steers the lookup of the format
    SheetFormat format;
    int orientation = 0;  // of the work area: 0, 90, 180, 270; 1 = complete_elements must turn an old file's elements
    int zoom_percent = 100;  // as the view commands leave it; whole_page_percent, 0 = not told by the file

    std::vector<LabelPosition> labels = std::vector<LabelPosition>(1);  // never empty; see doc_set_format
    int current_label = 0;
    std::vector<Elements> parts;  // of a multi-part format, else empty
    int current_part = -1;        // the part being edited, -1 = the label itself

    std::array<WorkArea, max_work_areas> work_areas = {};
    int work_area_count = 0;
    std::vector<HelpLine> help_lines;
    RegisterDivision division;
    int16_t guide_variant = -1;  // of spine labels, -1 = none
    bool guide_option = false;
    int16_t banner_kind = 0, banner_pages = 0;
    LabelBackground background;
    WorkAreaPicture work_area_picture;
    Description description;
    DatabaseLink database;

    bool operator==(const Document&) const = default;

    // What is being edited: the current part, else the current label
    Elements& elements() { return current_part >= 0 ? parts[current_part] : labels[current_label].elements; }
    const Elements& elements() const { return const_cast<Document*>(this)->elements(); }

    int capacity() const  // elements that what is being edited can hold
    {
        return current_part >= 0 ? max_part_elements : max_elements / static_cast<int>(labels.size());
    }
    std::optional<WorkArea> work_area() const  // the one in force; parts have none of their own
    {
        const LabelPosition& label = labels[current_label];
        const bool is_limited = current_part < 0 && label.work_area_in_force;
        return is_limited ? std::optional(work_areas[label.work_area_kind]) : std::nullopt;
    }
    void set_work_area(const WorkArea& area)  // of the current label, in force
    {
        LabelPosition& label = labels[current_label];
        work_areas[label.work_area_kind] = area;
        label.work_area_in_force = true;
    }
};
