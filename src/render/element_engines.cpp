#include "render/element_engines.h"

#include <utility>

#include "barcode/barcode_element.h"
#include "barcode/barcode_size.h"
#include "barcode/pdf417_element.h"
#include "barcode/series.h"
#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "geometry/centring.h"
#include "geometry/orientation.h"
#include "geometry/picture_frame.h"
#include "picture/builtin_symbols.h"
#include "picture/picture_element.h"
#include "picture/picture_loading.h"
#include "text/text_metrics.h"

static SIZE barcode_size(const ElementRecord& barcode)
{
    const std::optional<BarSymbol> symbol = bc_element_symbol(barcode);
    return symbol ? SIZE{rounded(symbol->width), rounded(symbol->height)} : SIZE{};
}

static SIZE picture_size(const Document& document, const Dib& picture)
{
    const View view = geo_unit_view(document);
    const ElementRecord whole = pic_make_element(picture, "", {view.label_width_px, view.label_height_px});
    return {whole.box_width, whole.box_height};
}

static void place_turned(const Document& document, ElementRecord& element)
{
    View view;
    view.orientation = document.orientation;
    geo_apply_label_size(document, view);
    geo_place_rotated({document, view}, element);
}

// What another program has saved since with other proportions keeps its frame.
static void fit_changed_pictures(Document& document)
{
    for (Elements* elements : doc_element_lists(document))
        for (ElementRecord& element : *elements) {
            if (element.kind != ElementKind::picture || element.has_style(style_cropped) || !element.bitmap)
                continue;
            geo_take_new_proportions(element, {element.crop[2], element.crop[3]});
            element.crop = {0, 0, element.bitmap.width(), element.bitmap.height()};
        }
}

static void settle(Document& document, bool is_older_sheet)
{
    fit_changed_pictures(document);
    ser_refresh_sheet_series(document, is_older_sheet);
    document = geo_settled_sheet(std::move(document));
}

void start_element_engines()
{
    g_element_engines.font_exists = text_font_exists;
    g_element_engines.load_picture = [](const std::string& path) { return pic_load_file(path).dib; };
    g_element_engines.draw_symbol = pic_restore_builtin_symbol;
    g_element_engines.draw_pdf417 = bc_render_pdf417_element;
    g_element_engines.barcode_size = barcode_size;
    g_element_engines.barcode_to_file = bc_change_to_file_box;
    g_element_engines.barcode_from_file = bc_change_from_file_box;
    g_element_engines.barcode_text = bc_readable_text;
    g_element_engines.picture_size = picture_size;
    g_element_engines.place_turned = place_turned;
    g_element_engines.settle = settle;
}
