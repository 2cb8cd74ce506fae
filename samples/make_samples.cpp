// Makes label files from the descriptions in this folder. A description has a command a line; measures are millimetres
// from the upper left corner of the label.
//   sheet 1 0U                           kind of document and code of the format; comes first
//   font 14 bold #004080 Arial           points, look, colour and face of the texts that follow
//   text 8 10 Erika Mustermann           a text and its upper left corner
//   middle 10 Erika Mustermann           the same, centred between the sides
//   pen 2 #808080 #ffffff #e0e0e0        pixels and colour of the lines and boxes that follow; boxes are filled with
//   the
//                                        second colour, or a run to the third, or not at all
//   line 8 30 77 30
//   box 5 5 80 49                        from corner to corner
//   picture 70 22 24 20 Bild.png         place, size and a file beside the label
//   barcode 68 44 18 EAN 13: 4012345     place and height

#include <cstdio>
#include <sstream>

#include "barcode/barcode_request.h"
#include "barcode/barcode_size.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "picture/shapes.h"
#include "render/element_engines.h"
#include "support/files.h"
#include "support/measure.h"
#include "support/text.h"
#include "text/text_metrics.h"

static int16_t units(double mm) { return static_cast<int16_t>(rounded(mm_to_units(mm))); }
static int16_t dots(double mm) { return static_cast<int16_t>(rounded(mm * 300 / 25.4)); }

static std::string from_utf8(const std::vector<uint8_t>& bytes)
{
    const int size = static_cast<int>(bytes.size());
    std::wstring wide(bytes.size(), L'\0');
    wide.resize(MultiByteToWideChar(CP_UTF8, 0, reinterpret_cast<const char*>(bytes.data()), size, wide.data(), size));
    return from_wide(wide);
}

// The words of a line, one after the other. What is missing reads as 0 or empty.
class Words {
public:
    explicit Words(const std::string& line) : line_(line) {}

    std::string word()
    {
        std::string word;
        line_ >> word;
        return word;
    }
    double number() { return decimal_value(word()); }
    COLORREF color()
    {
        const unsigned long rgb = strtoul(word().substr(1).c_str(), nullptr, 16);
        return RGB(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255);
    }
    std::string rest()
    {
        std::string rest;
        std::getline(line_, rest);
        return trimmed(rest);
    }
    bool more() { return !(line_ >> std::ws).eof(); }

private:
    std::istringstream line_;
};

static ElementRecord read_font(Words& words)
{
    ElementRecord text;
    text.kind = ElementKind::text;
    text.font_height = static_cast<int16_t>(-rounded(words.number() * 300 / 72));
    const std::string look = words.word();
    text.weight = look.starts_with("bold") ? FW_BOLD : FW_NORMAL;
    text.italic = look.ends_with("italic");
    text.color = words.color();
    text.color2 = RGB(255, 255, 255);
    text.face_name = words.rest();
    return text;
}

static ElementRecord read_pen(Words& words)
{
    ElementRecord shape;
    shape.kind = ElementKind::shape;
    shape.weight = static_cast<int16_t>(words.number());
    shape.color2 = words.color();
    int fill = fill_none;
    if (words.more())
        shape.color = words.color(), fill = fill_color;
    if (words.more())
        shape.gradient_color = words.color(), fill = fill_gradient;
    ShapeCode{form_rectangle, fill}.put_into(shape);
    return shape;
}

static ElementRecord place_shape(ElementRecord shape, Words& words, bool is_line)
{
    const int16_t left = units(words.number()), top = units(words.number());
    const int16_t right = units(words.number()), bottom = units(words.number());
    shape.set_ends({left, top}, {right, bottom});
    if (is_line)
        ShapeCode{form_line, fill_none}.put_into(shape);
    shape_update_line_bounds(shape);
    return shape;
}

static ElementRecord place_text(ElementRecord text, Words& words, std::optional<int> centred_on_width)
{
    text.left = centred_on_width ? 0 : units(words.number());
    text.top = units(words.number());
    text.text = words.rest();
    if (centred_on_width) {
        double width = 0;
        for (int advance : text_char_advances(text))
            width += advance / dots_per_unit;
        text.left = static_cast<int16_t>((*centred_on_width - width) / 2);
    }
    return text;
}

static ElementRecord read_picture(Words& words)
{
    ElementRecord picture;
    picture.kind = ElementKind::picture;
    picture.left = units(words.number()), picture.top = units(words.number());
    picture.pic_width = picture.box_width = dots(words.number());
    picture.pic_height = picture.box_height = dots(words.number());
    picture.size_kept = 1;
    picture.source = words.rest();
    return picture;
}

static std::optional<ElementRecord> read_barcode(const Scene& scene, Words& words)
{
    const int16_t left = units(words.number()), top = units(words.number()), height = units(words.number());
    const std::string what = words.rest();
    const size_t colon = std::min(what.find(':'), what.size());
    const auto symbology = bc_find_symbology(what.substr(0, colon));
    if (!symbology || colon == what.size())
        return {};
    auto barcode = bc_build_element({.symbology = *symbology, .text = trimmed(what.substr(colon + 1))});
    if (barcode) {
        bc_size_by_bar(*barcode, geo_get_room_along(scene.document, 0), 1);
        barcode->left = left, barcode->top = top, barcode->box_height = height;
    }
    return barcode;
}

// Nothing when a line cannot be understood; its number is then in `line_number`.
static std::optional<Document> read_description(const std::string& description, int& line_number)
{
    Document document;
    ElementRecord font, pen;
    std::istringstream lines(description);
    line_number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++line_number;
        Words words(line);
        const std::string command = words.word();
        std::optional<ElementRecord> element;
        if (command == "sheet") {
            const int kind = static_cast<int>(words.number());
            const auto found = fmt_select_by_code(words.word(), kind);
            if (!found)
                return {};
            document = doc_new_on_format(found->format, kind);
        } else if (command == "font") {
            font = read_font(words);
        } else if (command == "pen") {
            pen = read_pen(words);
        } else if (command == "text") {
            element = place_text(font, words, {});
        } else if (command == "middle") {
            element = place_text(font, words, units(document.format.label_width));
        } else if (command == "line" || command == "box") {
            element = place_shape(pen, words, command == "line");
        } else if (command == "picture") {
            element = read_picture(words);
        } else if (command == "barcode") {
            const View view = geo_unit_view(document);
            element = read_barcode({document, view}, words);
            if (!element)
                return {};
        } else if (!command.empty()) {
            return {};
        }
        if (element)
            document.elements().push_back(*element);
    }
    return document;
}

int main(int count, char** arguments)
{
    if (count != 4 || !fmt_load_database(arguments[1]))
        return puts("make_samples FORMAT_DATABASE DESCRIPTION LABEL_FILE"), 1;
    start_element_engines();
    const auto description = read_file(arguments[2]);
    int line = 0;
    auto document = read_description(from_utf8(description.value_or(Bytes())), line);
    if (!document)
        return printf("%s:%d: this cannot be made\n", arguments[2], line), 1;
    return doc_write_label_file(*document, arguments[3]) ? 0 : 1;
}
