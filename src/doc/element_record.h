#pragma once
#include <windows.h>

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "doc/element_kinds.h"
#include "kits/imaging/dib.h"
#include "support/shared_block.h"

// `state_flags`
enum ElementState : uint16_t {
    state_locked = 0x01,
    state_grouped = 0x02,
    state_centred = 0x04,     // kept centred on the label
    state_background = 0x08,  // the label's background, only in files
    state_centred_vertically = 0x10,
    state_not_printed = 0x20,
    state_may_leave_label = 0x40,  // fit tests pass it
    state_kept_in_place = 0x80,    // dragging, nudging and centring leave it where it is
    state_opaque_text = 0x100,
    state_box_background = 0x200,
    state_char_colors = 0x400,
    state_stands_alone = 0x800,  // in a line of database fields: whatever they show
    state_joined = 0x1000,       // there its words follow each other
};

// `style_flags`
enum ElementStyle : uint8_t {
    style_arc_other_side = 0x01,
    style_framed = 0x01,       // edit boxes
    style_pdf417_text = 0x01,  // PDF417: `memo` is the text itself, not the name of its file
    style_mirrored = 0x02,
    style_transparent = 0x04,  // gradients and pictures
    style_gradient = 0x08,
    style_outline = 0x10,
    style_keeps_circle = 0x20,      // arc texts: their handle only turns them
    style_no_point_handles = 0x40,  // polygons
    style_cropped = 0x80,           // pictures
};

// `ref_a` of the two texts that letter a disc: one round its outer edge, one round its hole
constexpr int outer_circle_text = 16, inner_circle_text = 15;

enum FieldAlign { field_left = 1, field_right = 2, field_centred = 3 };  // `alignment` of database fields

enum HelpLineAlign : uint8_t {  // `help_line_align`: how an element lies on its help line, which places it
    on_help_line = 0x01,
    below_help_line = 0x02,       // beside an upright one: to its left
    on_help_line_only = 0x08,     // no grid places it as well
    free_along_help_line = 0x10,  // may be moved along it
    at_line_start = 0x20,
    at_line_middle = 0x40,
    at_line_end = 0x80,
};

// `sub_kind`
constexpr int sub_kind_second_text = 0x40;    // `text2` is in use
constexpr int sub_kind_number_as_text = 600;  // running number shown as plain text
enum TextBoxLayout {                          // how a text box sets its lines
    box_centre = 0x01,
    box_right = 0x02,
    box_middle = 0x04,
    box_bottom = 0x08,
    box_wraps = 0x10,
    box_single_line = 0x20,
    box_low_bits_only = 0x80,  // only in files: those that follow do not count
    box_not_clipped = 0x100,
    box_has_leading = 0x200,  // lines stand apart as the font wants it
    box_justified = -0x8000,  // its sign
};

constexpr int max_face_length = 32, max_text_length = 512, max_side_text_length = 511, max_box_text_length = 1024,
              max_memo_length = 2047, max_pdf417_length = 1457;

struct LabelPoint {  // units
    int32_t x = 0, y = 0;
    bool operator==(const LabelPoint&) const = default;
};
using PointList = SharedBlock<std::vector<LabelPoint>>;

// What a label file holds of an element. "Units" are label units (a pixel at zoom 1), "dots" 1/300 inch. Files keep 16
// bits of most numbers; doc_write_element() brings larger ones to the limit. A field marked with * means something else
// for some kinds: name what you mean by the functions of ElementRecord.
struct StoredElement {
    ElementKind kind = ElementKind::old_picture;
    int sub_kind = 0;                              // *
    int left = 0, top = 0, right = 0, bottom = 0;  // units
    int angle = 0;                                 // degrees, counter-clockwise
    int box_width = 0, box_height = 0;             // units; dots for pictures (0 to 4)
    uint8_t size_kept = 0;                         // the box holds a valid size

    int weight = 400;                                                // *
    int font_width = 0, font_height = 0;                             // *
    int x2 = 0, y2 = 0;                                              // second end of lines and shapes
    uint8_t charset = 0, italic = 0, underline = 0, strike_out = 0;  // *
    uint8_t style_flags = 0;
    uint16_t state_flags = 0;
    int letter_spacing = 0, first_char_offset = 0;  // *
    int gradient_dir = 0;                           // 0 left to right, 90 top to bottom, -1 radial
    COLORREF color = 0;                             // texts; fill and first gradient colour of shapes
    COLORREF color2 = 0;                            // *
    COLORREF box_color = 0, gradient_color = 0;
    SharedBlock<std::array<COLORREF, 256>> char_colors;  // by character, present with state_char_colors

    std::string face_name;
    std::string text;                                  // barcodes: symbology_name()
    std::string prefix = "", text2 = "", source = "";  // *
    std::string memo;                                  // also the data of a PDF417 symbol

    PointList points, points2;  // units from the element's corner; text shapes: upper and lower curve

    int pic_width = 0, pic_height = 0;    // unturned picture, dots
    int orig_width = 0, orig_height = 0;  // of cut pictures before the cut, dots
    std::array<int, 4> crop = {};         // shown part of a picture: x, y, width, height in its pixels
    int cut_shape = 0;

    int series_count = 0, series_step = 0;
    int link_number = 0;              // the same for all elements of one series on all labels
    int ref_a = 0, ref_b = 0;         // *
    int pair_index = 0, partner = 0;  // of paired database fields; partner is an element's index
    int db_table = 0;                 // index into the database's fields
    int32_t db_value = 0;             // database edit boxes: record, at least 1
    float arc_amount = 0;             // 0 = straight
    int arc_radius = 0, arc_extra = 0;

    int32_t group_number = 0;  // 0 = none
    int group_dx = 0, group_dy = 0, group_ref = 0;
    int help_line = 0, help_line_align = 0;

    bool operator==(const StoredElement&) const = default;
};

// The colours that the user chooses, for what deals with any of them
using ColorField = COLORREF StoredElement::*;
constexpr ColorField ground_color_field = &StoredElement::color2, pen_color_field = &StoredElement::color2;

// One element of a label. Copying is assignment, clearing is `element = {}`: copies never disturb each other. What is
// added to the stored part makes no difference between two elements: comparisons leave it out.
struct ElementRecord : StoredElement {
    Dib bitmap;         // picture, barcode or text shape as drawn; can be made again at any time
    int origin = 0;     // the same for all that were copied from one label to another; files keep it, but for pictures
    int edition = 0;    // of these the same for those that were alike, as the cards of one person; kept like the origin
    std::string typed;  // `text`, a 0 and what the user typed there; see whole_text()

    bool operator==(const ElementRecord& other) const
    {
        return static_cast<const StoredElement&>(*this) == static_cast<const StoredElement&>(other);
    }

    bool has_state(int flags) const { return (state_flags & flags) != 0; }
    bool has_style(int flags) const { return (style_flags & flags) != 0; }
    void set_state(int flags, bool on)
    {
        state_flags = static_cast<uint16_t>(on ? state_flags | flags : state_flags & ~flags);
    }
    void set_style(int flags, bool on)
    {
        style_flags = static_cast<uint8_t>(on ? style_flags | flags : style_flags & ~flags);
    }

    bool has_trait(uint32_t traits) const { return (doc_kind_row(kind).traits & traits) != 0; }
    bool refuses(uint32_t refusals) const { return (doc_kind_row(kind).refusals & refusals) != 0; }

    bool is_picture() const { return has_trait(trait_picture); }
    bool is_cut_picture() const { return has_trait(trait_cut_picture); }
    bool has_picture() const { return has_trait(trait_picture | trait_cut_picture); }
    bool is_edit_box() const { return has_trait(trait_edit_box); }
    bool is_table_value() const { return has_trait(trait_table_value); }
    bool is_drawn() const { return has_trait(trait_drawn); }
    bool is_series() const { return has_trait(trait_series); }
    // One line of text whose extent is measured with its font
    bool is_plain_text() const
    {
        return has_trait(trait_line) && (!has_trait(trait_barcode) || sub_kind == sub_kind_number_as_text);
    }
    bool is_barcode() const { return has_trait(trait_barcode) && !is_plain_text(); }  // also a running one
    bool has_font() const { return has_trait(trait_font) && !is_barcode(); }
    bool runs_upright() const { return angle == 90 || angle == 270; }
    // Written on the label itself, neither bent into a shape nor a form's
    bool is_text() const { return has_font() && !is_edit_box() && kind != ElementKind::text_shape; }
    // The caret stands there without a letter. Blanks are letters: they may keep the place of what was there.
    bool has_only_begun() const { return kind == ElementKind::text && text.empty(); }
    // Then `left` and `top` are the left end and the middle of its circle, and the angle counts clockwise.
    bool is_arc_text() const { return is_plain_text() && arc_amount != 0; }
    bool is_circle_part() const
    {
        return kind == ElementKind::text && (circle_part() == outer_circle_text || circle_part() == inner_circle_text);
    }

    void move_to(LabelPoint corner) { left = corner.x, top = corner.y; }

    // Several kinds keep different things in the same fields. Only these functions and the label files name those.

    // Letters. Their height is negative, as for Windows: without the room above them.
    LOGFONTA font() const;  // without an angle
    void set_font(const LOGFONTA& font);
    void set_face(const std::string& face, int character_set) { face_name = face, charset = character_set; }
    int letter_height() const { return font_height; }  // dots
    void set_letter_height(int dots) { font_height = dots; }
    int font_weight() const { return weight; }
    void set_font_weight(int number) { weight = number; }
    bool is_italic() const { return italic; }
    bool is_underlined() const { return underline; }
    bool is_struck_out() const { return strike_out; }
    void set_italic(bool on) { italic = on; }
    void set_underlined(bool on) { underline = on; }
    void set_struck_out(bool on) { strike_out = on; }
    int spacing() const { return letter_spacing; }  // dots, after each letter
    void set_spacing(int dots) { letter_spacing = dots; }
    int first_spacing() const { return first_char_offset; }  // more after the first one
    void set_first_spacing(int dots) { first_char_offset = dots; }
    COLORREF ground_color() const { return color2; }  // drawn with state_opaque_text
    void set_ground_color(COLORREF color) { color2 = color; }
    int circle_part() const { return ref_a; }  // arc texts: see outer_circle_text
    void set_circle_part(int part) { ref_a = part; }
    // Arc texts that only take half of their circle: 1 for the upper half, 2 to 4 for the next quarter turns
    int half_circle() const { return sub_kind & ~sub_kind_second_text; }
    void set_half_circle(int number) { sub_kind = (sub_kind & sub_kind_second_text) | number; }
    int box_layout() const  // TextBoxLayout
    {
        return sub_kind & box_low_bits_only ? sub_kind & (box_low_bits_only - 1) : sub_kind;
    }
    void set_box_layout(int layout) { sub_kind = layout; }
    const std::string& box_text() const { return source; }
    void set_box_text(const std::string& letters) { source = letters; }

    // Texts and barcodes that the user fills in when a template is opened
    bool has_second_text() const { return sub_kind & sub_kind_second_text; }
    const std::string& input_name() const { return text2; }
    void set_input_name(const std::string& name)  // none: they are ordinary ones
    {
        sub_kind = name.empty() ? sub_kind & ~sub_kind_second_text : sub_kind | sub_kind_second_text;
        text2 = name;
    }

    // Database fields and series of texts
    int alignment() const { return ref_a; }  // FieldAlign, SeriesAlignment
    void set_alignment(int number) { ref_a = number; }
    void set_widest_text(int units) { ref_b = units; }

    // Database fields. While they show a record, they keep the text of the design.
    bool shows_value() const { return !prefix.empty(); }
    const std::string& designed_text() const { return prefix.empty() ? text : prefix; }
    void set_designed_text(const std::string& design) { (prefix.empty() ? text : prefix) = design; }
    void show_value(const std::string& value)
    {
        prefix = designed_text();
        text = value;
    }
    bool keeps_proportions() const { return sub_kind == 1; }  // a picture in its box
    void set_keeps_proportions(bool on) { sub_kind = on; }
    // How wide the box of barcodes is with bars of their usual width; those grow with it. 0 = they always have that.
    int usual_width() const { return sub_kind; }
    void set_usual_width(int units) { sub_kind = units; }
    const std::string& column_name() const { return source; }  // edit boxes: also their caption
    void set_column_name(const std::string& name) { source = name; }

    // Series. Each of their elements says what stands on its label.
    int series_type() const { return sub_kind; }  // SeriesType; texts: the number of their list
    void set_series_type(int type) { sub_kind = type; }
    const std::string& number() const { return source; }
    void set_number(const std::string& digits) { source = digits; }
    const std::string& text_before_number() const { return prefix; }
    const std::string& text_behind_number() const { return text2; }
    void set_texts_beside_number(const std::string& before, const std::string& behind)
    {
        prefix = before, text2 = behind;
    }

    // With the letters that had no room when they were typed, and with the lines that had none below it, each behind a
    // line break. Whoever changes `text` means what then stands there.
    std::string whole_text() const;
    std::string lines_without_room() const;
    void set_whole_text(const std::string& letters) { typed = text + '\0' + letters; }

    void become_text();  // what a field or a series shows stays as an ordinary text

    // Lines, shapes and polygons
    LabelPoint first_end() const { return {font_width, font_height}; }
    LabelPoint second_end() const { return {x2, y2}; }
    void set_ends(LabelPoint first, LabelPoint second)
    {
        font_width = first.x, font_height = first.y;
        x2 = second.x, y2 = second.y;
    }
    COLORREF pen_color() const { return color2; }
    void set_pen_color(COLORREF color) { color2 = color; }
    int shape_preset() const { return sub_kind; }  // polygons and text shapes of a given form
    void set_shape_preset(int preset) { sub_kind = preset; }
    int pen_width() const { return weight; }
    void set_pen_width(int width) { weight = width; }
    int pen_style() const { return italic; }  // PS_SOLID ...
    void set_pen_style(int style) { italic = style; }
    int shape_code() const { return strike_out; }  // see ShapeCode
    void set_shape_code(int code) { strike_out = code; }
    int corner_mm() const { return letter_spacing; }  // rounded rectangles
    void set_corner_mm(int radius) { letter_spacing = radius; }
    int kept_direction() const { return letter_spacing; }  // lines drawn to stay horizontal (1) or vertical (2)
    void set_kept_direction(int direction) { letter_spacing = direction; }

    // Pictures
    void set_picture(Dib picture);
    const std::string& picture_file() const { return source; }
    void set_picture_file(const std::string& file) { source = file; }
    COLORREF transparent_color() const { return color2; }  // with style_transparent
    void set_transparent_color(COLORREF color) { color2 = color; }
    LabelPoint uncut_corner() const { return {font_width, font_height}; }  // cut ones: of the whole picture
    void set_uncut_corner(int x, int y) { font_width = x, font_height = y; }
    SIZE frame() const { return {font_width, font_height}; }  // whole ones: see geo_take_new_proportions; dots
    void set_frame(SIZE dots) { font_width = dots.cx, font_height = dots.cy; }

    // Barcodes
    const std::string& symbology_name() const { return text; }
    const std::string& barcode_data() const { return source; }  // with its check characters
    void set_barcode(const std::string& symbology, const std::string& data) { text = symbology, source = data; }
    bool shows_barcode_text() const { return underline; }
    bool has_check_digit() const { return strike_out; }
    bool hides_start_stop() const { return italic; }
    void set_barcode_options(bool shows_text, bool has_check, bool hides_ends)
    {
        underline = shows_text, strike_out = has_check, italic = hides_ends;
    }
    std::string addon() const { return charset == 1 ? face_name : std::string(); }  // the small one beside an EAN 13
    void set_addon(const std::string& digits) { charset = !digits.empty(), face_name = digits; }
    int inner_radius() const { return first_char_offset; }  // circular ones: see ArcGeometry
    int start_angle() const { return letter_spacing; }
    int end_angle() const { return gradient_dir; }
    bool begins_outside() const { return gradient_color == 1; }
    void set_rings(int radius, int start, int end, bool from_outside)
    {
        first_char_offset = radius, letter_spacing = start, gradient_dir = end, gradient_color = from_outside;
    }
    int pdf417_rows() const { return strike_out; }  // 0 = as many as it needs
    int pdf417_columns() const { return italic; }
    bool is_binary_pdf417() const { return underline; }
    void set_pdf417_shape(int rows, int columns, bool binary)
    {
        strike_out = rows, italic = columns, underline = binary;
    }

    // Before an element becomes one of another kind: what its font, barcode or pen had there
    void clear_options() { italic = underline = strike_out = 0; }
};
