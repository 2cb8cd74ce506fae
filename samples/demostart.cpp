// The label that a fresh installation opens with, as its users would design it: a honey jar's, eight on a sheet.
// Measures are millimetres from the label's corner, sizes of letters are points.
#include <cstdio>

#include "barcode/barcode_maker.h"
#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "picture/gradient.h"
#include "picture/shapes.h"
#include "render/element_engines.h"
#include "render/orientation.h"
#include "support/measure.h"

constexpr COLORREF brown = RGB(92, 51, 10), amber = RGB(243, 156, 18), cream = RGB(255, 236, 179),
                   grey = RGB(90, 90, 90);
constexpr double dots_per_point = 300 / 72.0, dots_per_mm = 300 / 25.4;

static int16_t units(double mm) { return static_cast<int16_t>(rounded(mm_to_units(mm))); }

struct Font {
    const char* face;
    double points;
    COLORREF color = RGB(0, 0, 0);
    int weight = FW_NORMAL;
    bool italic = false;
};

static ElementRecord text(double x, double y, const Font& font, const char* words)
{
    ElementRecord element;
    element.kind = ElementKind::text;
    element.left = units(x), element.top = units(y);
    element.face_name = font.face;
    element.font_height = static_cast<int16_t>(-rounded(font.points * dots_per_point));
    element.weight = static_cast<int16_t>(font.weight);
    element.italic = font.italic;
    element.color = font.color;
    element.color2 = RGB(255, 255, 255);
    element.text = words;
    return element;
}

static ElementRecord box(double x, double y, double width, double height, ShapeCode look)
{
    ElementRecord element;
    element.kind = ElementKind::shape;
    element.set_ends({units(x), units(y)}, {units(x + width), units(y + height)});
    element.weight = 2;
    element.color2 = brown;
    element.letter_spacing = 4;  // radius of its corners
    look.put_into(element);
    shape_update_line_bounds(element);
    return element;
}

static ElementRecord band(double x, double y, double width, double height, const Gradient& gradient)
{
    ElementRecord element = box(x, y, width, height, {form_rectangle, fill_gradient});
    element.color = gradient.first;
    element.gradient_color = gradient.second;
    element.gradient_dir = static_cast<int16_t>(gradient.direction);
    return element;
}

static ElementRecord picture(double x, double y, double width, double height, const char* file)
{
    ElementRecord element;
    element.kind = ElementKind::picture;
    element.left = units(x), element.top = units(y);
    element.pic_width = element.box_width = static_cast<int16_t>(width * dots_per_mm);
    element.pic_height = element.box_height = static_cast<int16_t>(height * dots_per_mm);
    element.size_kept = 1;
    element.source = file;
    return element;
}

static ElementRecord barcode(const Scene& scene, double x, double y, double height, const char* digits)
{
    ElementRecord element = bc_build_element({.symbology = Symbology::ean13, .text = digits}).value();
    bc_size_element(scene, element, 0);
    element.left = units(x), element.top = units(y);
    element.box_height = units(height);
    return element;
}

static Document honey_label()
{
    Document document = doc_new_on_format(fmt_select_by_code("0U", 1).value().format, 1);
    const View view = geo_unit_view(document);
    const char *serif = "Times New Roman", *plain = "Arial";
    document.elements() = {
        band(3, 3, 93.1, 17, {amber, cream, Gradient::to_right}),
        box(3, 3, 93.1, 61.7, {form_rectangle, fill_none}),
        text(7, 5.5, {serif, 28, brown, FW_BOLD}, "Imkerei Sonnenhof"),
        text(7, 22.5, {serif, 32, amber, FW_BOLD, true}, "Blütenhonig"),
        text(7, 36.5, {plain, 10, grey}, "cremig gerührt, aus eigener Imkerei"),
        picture(70, 22, 24, 20, "Demostart.png"),
        text(7, 44, {plain, 20, brown, FW_BOLD}, "500 g"),
        text(7, 53.5, {plain, 7}, "Mindestens haltbar bis Ende 2028 · Los 26-0417"),
        text(7, 57.5, {plain, 7}, "Sonnenhof, Lindenweg 7, 12345 Musterstadt"),
        barcode({document, view}, 68, 44.5, 18, "401234567890"),
    };
    return document;
}

int main(int count, char** arguments)
{
    if (count != 3 || !fmt_load_database(arguments[1])) {
        fprintf(stderr, "demostart FORMATS OUT\n");
        return 1;
    }
    start_element_engines();
    Document label = honey_label();
    return doc_write_label_file(label, arguments[2], {.single_label = true}) ? 0 : 1;
}
