#pragma once
#include "text/text_metrics.h"

// While it lives every letter is half as wide as its font is high, and cells are as high as the font.
struct FixedFont {
    FixedFont()
    {
        text_measure_by([](const LOGFONTA& font) {
            FontMetrics metrics;
            metrics.cell_height = font.lfHeight < 0 ? -font.lfHeight : font.lfHeight;
            metrics.ascent = metrics.cell_height * 4 / 5;
            metrics.widths.fill(metrics.cell_height / 2);
            return metrics;
        });
    }
    ~FixedFont() { text_measure_by(nullptr); }
};
