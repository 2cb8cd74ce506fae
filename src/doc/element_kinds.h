#pragma once
#include <cstdint>
#include <string>

enum class ElementKind : int16_t {
    old_picture = 0,  // of old files, read as picture
    pdf417 = 1,
    symbol = 2,
    db_picture = 3,
    picture = 4,
    cut_picture = 5,
    shape = 8,  // line or shape
    text = 9,
    barcode = 10,
    db_field = 12,
    edit_box = 17,
    db_edit_box = 18,
    polygon = 19,
    polygon_picture = 21,  // picture cut along a polygon
    running_number = 22,
    register_series = 23,
    year = 24,
    month_series = 25,
    text_shape = 26,
    memo = 27,
    text_box = 28,
};

// What is true of all elements of a kind
enum KindTrait : uint32_t {
    // What they are
    trait_picture = 0x01,      // a whole one, measured in dots
    trait_cut_picture = 0x02,  // a part of one, which lies behind it
    trait_drawn = 0x04,        // lines and areas
    trait_line = 0x08,         // a line of text
    trait_barcode = 0x10,      // running numbers are one or the other
    trait_series = 0x20,       // text that goes on from label to label or year to year
    trait_edit_box = 0x40,     // filled in on a form
    trait_table_value = 0x80,

    // What they have
    trait_file = 0x100,          // its name is their content
    trait_long_content = 0x200,  // lists show the name of their kind instead
    trait_font = 0x400,
    trait_char_colors = 0x800,
    trait_gradient = 0x1000,  // across their letters

    // What can be done with them
    trait_turns_freely = 0x2000,  // others turn by right angles
    trait_stretches = 0x4000,     // to the edges of the label
    trait_gives_size = 0x8000,    // to others, but takes none
    trait_stays_centred = 0x10000,
    trait_input_field = 0x20000,      // in a template that is filled in elsewhere
    trait_edited_picture = 0x40000,   // its file goes into the picture editor
    trait_becomes_barcode = 0x80000,  // of another kind
    trait_becomes_series = 0x100000,
    trait_becomes_shape = 0x200000,  // text in a form
    trait_replaced_text = 0x400000,  // in stored labels and while they are printed
};

// What users can do with most elements, but not with those of some kinds
enum KindRefusal : uint32_t {
    refuses_mirroring = 0x01,
    refuses_turned_copies = 0x02,  // that stand on their heads opposite to them
    refuses_angle = 0x04,          // typed in
    refuses_size = 0x08,           // typed in
    refuses_place = 0x10,          // typed in
    refuses_library = 0x20,
};

struct StoredElement;
struct ElementRecord;

struct KindRow {
    int name = 0;                                   // text of the string table
    std::string StoredElement::*content = nullptr;  // what its users typed or chose
    int edit_command = 0;                           // 0: none changes just these
    uint32_t traits = 0, refusals = 0;
};

// The table of kinds. A new one gets its row there, and the compiler names the functions that have to know it.
KindRow doc_kind_row(ElementKind kind);
bool doc_kind_exists(ElementKind kind);  // files may hold any number

const std::string& doc_content(const ElementRecord& element);
std::string doc_summary(const ElementRecord& element);  // tells it from others in a list
