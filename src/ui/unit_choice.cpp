#include "ui/unit_choice.h"

#include <algorithm>

#include "support/text.h"
#include "ui/number_fields.h"

constexpr int id_pixel = 400, id_inch = 402;
constexpr struct {
    double size;  // label units
    int places;
} units[] = {{1, 0}, {units_per_mm, 1}, {units_per_inch, 3}};

static const auto& look_of(MeasureUnit unit) { return units[static_cast<int>(unit)]; }

std::string ui_measure_text(double units, MeasureUnit unit)
{
    return shown_decimal(units / look_of(unit).size, look_of(unit).places);
}

void MeasureFields::set_up(HWND dialog) const
{
    CheckRadioButton(dialog, id_pixel, id_inch, id_pixel + static_cast<int>(unit_));
}

void MeasureFields::show(HWND dialog, int control, double units)
{
    ui_set_decimal(dialog, control, units, look_of(unit_).places, look_of(unit_).size);
    if (std::ranges::find(fields_, control) == fields_.end())
        fields_.push_back(control);
}

std::optional<double> MeasureFields::read(HWND dialog, int control, double least_units, double most_units) const
{
    return ui_read_decimal(dialog, control, least_units, most_units, look_of(unit_).size);
}

bool MeasureFields::choose_unit(HWND dialog, int command)
{
    if (command < id_pixel || command > id_inch)
        return false;
    std::vector<double> values;
    for (const int field : fields_) {
        const auto units = read(dialog, field);
        if (!units)
            return set_up(dialog), true;
        values.push_back(*units);
    }
    unit_ = static_cast<MeasureUnit>(command - id_pixel);
    for (size_t i = 0; i < values.size(); ++i)
        show(dialog, fields_[i], values[i]);
    return true;
}
