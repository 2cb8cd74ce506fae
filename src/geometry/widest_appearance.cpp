#include "geometry/widest_appearance.h"

#include <algorithm>

#include "barcode/series.h"
#include "doc/linked_elements.h"
#include "geometry/field_place.h"

ElementRecord geo_get_widest_appearance(const Document& document, const ElementRecord& element)
{
    if (!ser_is_spread(element) || element.series_count < 1)
        return element;
    if (element.kind == ElementKind::running_number)
        return ser_widest_number(document, element);
    ElementRecord shown = element;
    shown.text = ser_widest_text(element);
    shown.move_to(geo_get_series_place(document, element, shown));
    return shown;
}

ElementRecord geo_get_printed_appearance(const Document& document, const Elements& elements,
                                         const ElementRecord& element)
{
    ElementRecord printed = element;
    if (element.kind == ElementKind::db_field) {
        printed.move_to(geo_get_field_place(document, elements, element));
    } else if (element.kind == ElementKind::month_series || element.kind == ElementKind::register_series) {
        printed.text = ser_shown_text(element);
        printed.move_to(geo_get_series_place(document, element, printed));
    }
    return printed;
}

void geo_end_series(const Document& document, Elements& label)
{
    const Elements all = label;
    for (ElementRecord& element : label) {
        if (element.kind == ElementKind::running_number) {
            element.series_count = std::min(element.series_count, 1);
        } else if (ser_is_spread(element)) {  // its count tells which text of the list it shows
            element = geo_get_printed_appearance(document, all, element);
            element.become_text();
        }
    }
}
