#pragma once
#include <windows.h>

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "support/measure.h"
#include "ui/controls/ui.h"

std::string ui_measure_text(double units, MeasureUnit unit);

// Fields for measures in a dialog that lets the user choose their unit (buttons id_pixel, id_mm and id_inch). What he
// leaves as it is keeps its exact value, though less of it may be shown. A field that stands for several things is
// empty where they differ.
class MeasureFields {
public:
    void set_up(HWND dialog) const;  // checks the button of the unit
    void show(HWND dialog, int control, std::optional<double> units);
    void enter(HWND dialog, int control, double units) const;     // as if the user had typed it
    std::optional<double> typed(HWND dialog, int control) const;  // nothing as long as it is no number above 0
    // Label units; nothing, with a message and the focus in the field, when that is no number between the bounds. More
    // than the usual one, nearly nine metres, has no room in an element.
    std::optional<double> read(HWND dialog, int control, double least_units = 0, double most_units = INT16_MAX) const;
    // The same for what the user has entered alone: `units` gets nothing when the field is as it was shown. False: as
    // above.
    bool read_entered(HWND dialog, int control, std::optional<double>& units, double least_units = 0) const;
    bool choose_unit(HWND dialog, int command);  // true when the command came from one of those buttons

private:
    struct Field {
        int control;
        std::optional<double> shown;
    };
    void fill(HWND dialog, const Field& field, std::optional<double> units) const;
    bool is_untouched(HWND dialog, const Field& field) const;

    MeasureUnit unit_ = measure_unit;
    std::vector<Field> fields_;
};
