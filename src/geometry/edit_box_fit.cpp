#include "geometry/edit_box_fit.h"

#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"

// The label turned so that the text of the box is level; a pixel is a label unit
static View level_view(const Document& document, const ElementRecord& box)
{
    return geo_unit_view(document, box.angle);
}

bool text_fits_edit_box(const Scene& scene, const ElementRecord& element)
{
    if (!element.is_edit_box())
        return true;
    const double zoom = scene.view.zoom;
    const SIZE text = text_measure_main_text(scene, element);
    const View label = level_view(scene.document, element);
    const POINT start = geo_orient_point(label, {element.left, element.top});
    const int width = std::max<int>(cut((text.cx + 3) * zoom), element.box_width);
    int caption = 0;
    if (element.has_style(style_framed))
        caption = cut((text_measure_source_text(scene, element).cx + 6) * zoom);
    return start.y + cut(text.cy * zoom) + 7 <= label.shown_height_px() &&
           start.x + caption + width + 9 <= label.shown_width_px();
}

bool text_fit_edit_box_to_font(const Scene& scene, ElementRecord& element)
{
    if (!element.is_edit_box())
        return true;
    const double zoom = scene.view.zoom;
    const View label = level_view(scene.document, element);
    ElementRecord text = element;
    text.kind = ElementKind::text;
    const int height = cut(geo_get_element_height(scene, text) * zoom) + 3;
    const int width = cut(geo_measure_char_advances(scene, text) * zoom) + 25;
    int caption = 6;
    if (element.has_style(style_framed))
        caption += cut(text_measure_source_text(scene, element).cx * zoom);
    if (height + 6 > label.shown_height_px() || caption + width + 6 > label.shown_width_px()) {
        ui_error(GetFocus(), txt::passt_nicht_komplett_auf_die_11500);
        return false;
    }
    if (element.box_width < width)
        element.box_width = element.right = static_cast<int16_t>(width + 6);
    element.box_height = element.bottom = static_cast<int16_t>(height + 6);
    return true;
}
