#include "geometry/quarter_turn.h"

#include <algorithm>
#include <cstdlib>

#include "geometry/orientation.h"
#include "geometry/special_background.h"
#include "picture/shapes.h"

void geo_make_ends_square(ElementRecord& shape)
{
    if (!is_square_form(ShapeCode::of(shape).form))
        return;
    const LabelPoint a = shape.first_end(), b = shape.second_end();
    const LabelPoint corner = {std::min(a.x, b.x), std::min(a.y, b.y)};
    const int side = std::min(std::abs(a.x - b.x), std::abs(a.y - b.y));
    shape.set_ends(corner, {corner.x + side, corner.y + side});
}

void geo_turn_half(const Scene& scene, ElementRecord& element)
{
    View turned = scene.view;
    turned.orientation = 180;
    geo_turn_with_label({scene.document, turned}, element);
}

static void turn_with_label(const Scene& scene, ElementRecord& element)
{
    geo_turn_with_label(scene, element);
    if (element.has_state(state_centred))  // it stays so from left to right, as it is seen
        element.set_state(state_centred_vertically, !element.has_state(state_centred_vertically));
}

void geo_reorient_all_labels(Document& document, QuarterTurn turn)
{
    View view;
    view.orientation = turn == QuarterTurn::clockwise ? 90 : 270;  // shows the same
    for (int part = 0; part < static_cast<int>(document.parts.size()); ++part) {
        geo_apply_label_size(document.format, part, view);
        for (ElementRecord& element : document.parts[part])
            turn_with_label({document, view}, element);
    }
    geo_apply_label_size(document.format, -1, view);
    const Scene label = {document, view};
    for (LabelPosition& position : document.labels)
        for (ElementRecord& element : position.elements)
            turn_with_label(label, element);
    for (int i = 0; i < document.work_area_count; ++i)
        geo_turn_with_label(label, document.work_areas[i]);
    geo_turn_with_label(label, document.background);
    ovl_turn_sheet_picture(document.work_area_picture);
}
