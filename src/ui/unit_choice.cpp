#include "ui/unit_choice.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "support/text.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/number_fields.h"

constexpr struct {
    double size;  // label units
    int places;
} units[] = {{1, 0}, {units_per_mm, 1}, {units_per_inch, 3}};

static const auto& look_of(MeasureUnit unit) { return units[static_cast<int>(unit)]; }

// Places are whole label units, a quarter of a millimetre wide. Of the tenths that mean the same place the user reads
// the one that he has typed last in this field, else in any, else the roundest.
static constexpr int any_field = 0;
static std::map<std::pair<int, long>, double> typed_units;  // by control and place

static double as_typed(double units, MeasureUnit unit, int control)
{
    if (unit != MeasureUnit::mm || units != std::round(units))
        return units;
    for (const int field : {control, any_field})
        if (const auto typed = typed_units.find({field, std::lround(units)}); typed != typed_units.end())
            return typed->second;
    for (const double step : {1.0, 0.5}) {
        const double value = std::ceil((units - 0.5) / units_per_mm / step) * step;
        if (value < (units + 0.5) / units_per_mm)
            return value * units_per_mm;
    }
    return units;
}

std::string ui_measure_text(double units, MeasureUnit unit)
{
    return shown_decimal(as_typed(units, unit, any_field) / look_of(unit).size, look_of(unit).places);
}

void MeasureFields::set_up(HWND dialog) const
{
    CheckRadioButton(dialog, id_pixel, id_inch, id_pixel + static_cast<int>(unit_));
}

void MeasureFields::fill(HWND dialog, const Field& field, std::optional<double> units) const
{
    if (units)
        enter(dialog, field.control, *units);
    else
        ui_set_text(dialog, field.control, "");
}

void MeasureFields::show(HWND dialog, int control, std::optional<double> units)
{
    if (units)
        units = as_typed(*units, unit_, control);
    auto field = std::ranges::find(fields_, control, &Field::control);
    if (field == fields_.end())
        field = fields_.insert(field, {control, units});
    field->shown = units;
    fill(dialog, *field, units);
}

void MeasureFields::enter(HWND dialog, int control, double units) const
{
    ui_set_decimal(dialog, control, units, look_of(unit_).places, look_of(unit_).size);
}

std::optional<double> MeasureFields::typed(HWND dialog, int control) const
{
    const auto units = ui_typed_decimal(dialog, control, look_of(unit_).size);
    return units && *units > 0 ? units : std::nullopt;
}

std::optional<double> MeasureFields::read(HWND dialog, int control, double least_units, double most_units) const
{
    const auto units = ui_read_decimal(dialog, control, least_units, most_units, look_of(unit_).size);
    if (units && unit_ == MeasureUnit::mm)
        typed_units[{control, std::lround(*units)}] = typed_units[{any_field, std::lround(*units)}] = *units;
    return units;
}

bool MeasureFields::is_untouched(HWND dialog, const Field& field) const
{
    return field.shown ? ui_typed_decimal(dialog, field.control, look_of(unit_).size) == field.shown
                       : ui_get_text(dialog, field.control).empty();
}

bool MeasureFields::read_entered(HWND dialog, int control, std::optional<double>& units, double least_units) const
{
    units.reset();
    const auto field = std::ranges::find(fields_, control, &Field::control);
    if (field == fields_.end() || is_untouched(dialog, *field))
        return true;
    units = read(dialog, control, least_units);
    return units.has_value();
}

bool MeasureFields::choose_unit(HWND dialog, int command)
{
    if (command < id_pixel || command > id_inch)
        return false;
    std::vector<std::optional<double>> values;
    for (const Field& field : fields_) {
        std::optional<double> entered;
        if (!read_entered(dialog, field.control, entered))
            return set_up(dialog), true;
        values.push_back(entered ? entered : field.shown);
    }
    unit_ = static_cast<MeasureUnit>(command - id_pixel);
    for (size_t i = 0; i < values.size(); ++i)
        fill(dialog, fields_[i], values[i]);
    return true;
}
