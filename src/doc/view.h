#pragma once
#include "formats/sheet_format.h"

struct Document;

// How a label is shown. Pixels are those of the device: canvas, preview or paper.
struct View {
    enum Target { screen, preview, printer };  // previews and paper leave out what is not printed

    Target target = screen;
    double zoom = 1;      // divisor: pixels = label units / zoom; 2 shows 50 %, 0.5 shows 200 %; 96 / dpi on paper
    int orientation = 0;  // of the work area: 0, 90, 180 or 270; always 0 on paper

    bool filled_in_only = false;  // of a form: leaves out all that does not come from its edit boxes

    // The label, or the part of a multi-part label that is being edited; see geo_apply_label_size
    int shape_code = 0;
    double label_width_mm = 0, label_height_mm = 0;
    int label_width_px = 0, label_height_px = 0;  // unturned, with the margins of an enlarged work surface

    bool is_upright() const { return orientation == 0 || orientation == 180; }
    bool is_round() const { return is_round_shape(shape_code); }
    int shown_width_px() const { return is_upright() ? label_width_px : label_height_px; }
    int shown_height_px() const { return is_upright() ? label_height_px : label_width_px; }
    int label_width() const { return static_cast<int>(label_width_px * zoom); }  // label units
    int label_height() const { return static_cast<int>(label_height_px * zoom); }
};

// A document as it is shown: what geometry and drawers need besides the element. Made where it is used, never kept.
struct Scene {
    const Document& document;
    const View& view;
};
