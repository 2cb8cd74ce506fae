#pragma once

// How a label is shown: what geometry and drawers need besides the document.
struct View {
    enum Target { screen, preview, printer };

    Target target = screen;
    double zoom = 1;                              // divisor: pixels = units / zoom; 2 shows 50 %, 0.5 shows 200 %
    int orientation = 0;                          // of the work area; elements drawn for the printer are never turned
    int label_width_px = 0, label_height_px = 0;  // the unturned label or part at this zoom
    int printer_dpi = 300;

    double print_scale() const { return printer_dpi / 96.0; }  // printer pixels in a label unit
    bool is_upright() const { return orientation == 0 || orientation == 180; }
    int shown_width_px() const { return is_upright() ? label_width_px : label_height_px; }
    int shown_height_px() const { return is_upright() ? label_height_px : label_width_px; }
};
