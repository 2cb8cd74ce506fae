#include "geometry/widest_appearance.h"

#include "barcode/series.h"
#include "doc/linked_elements.h"
#include "geometry/field_place.h"

ElementRecord geo_get_widest_appearance(const Document& document, const ElementRecord& element)
{
    if (!ser_is_spread(element) || element.series_count < 1)
        return element;
    ElementRecord shown = element;
    if (element.is_barcode()) {
        ser_advance_element(shown, element.series_count - 1);
        return shown.box_width > element.box_width ? shown : element;
    }
    shown.text = ser_widest_text(element);
    if (element.kind != ElementKind::running_number)
        shown.move_to(geo_get_series_place(document, element, shown));
    return shown;
}
