#pragma once
#include "doc/document.h"
#include "doc/view.h"
#include "geometry/orientation.h"

// A label of 300 x 200 units, as a document and a view of it
struct SampleLabel {
    explicit SampleLabel(int orientation = 0, double zoom = 1)
    {
        document.format.label_width = 300.5 / units_per_mm;
        document.format.label_height = 200.5 / units_per_mm;
        document.orientation = view.orientation = orientation;
        view.zoom = zoom;
        geo_apply_label_size(document, view);
    }
    Scene scene() const { return {document, view}; }

    Document document;
    View view;
};

inline ElementRecord element_at(ElementKind kind, int left, int top, int box_width = 0, int box_height = 0)
{
    ElementRecord element;
    element.kind = kind;
    element.left = left, element.top = top;
    element.box_width = box_width, element.box_height = box_height;
    element.size_kept = 1;
    element.font_height = -100;  // dots: 32 units high, letters 16 units wide
    element.face_name = "Arial";
    if (element.is_plain_text() || kind == ElementKind::db_field)
        element.text = "abcd";
    return element;
}
