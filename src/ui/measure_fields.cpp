#include <string>
#include <vector>

#include "strings_main.h"
#include "support/message.h"
#include "support/text.h"
#include "ui/dialog_parts.h"
#include "ui/number_fields.h"

static std::string measure_text(double units, MeasureUnit unit, bool tenths)
{
    switch (unit) {
    case MeasureUnit::pixel:
        return std::to_string(static_cast<long long>(units));
    case MeasureUnit::inch:
        return decimal_text(units_to_inch(units), 6);
    case MeasureUnit::mm:
        break;
    }
    return tenths ? decimal_text(units_to_mm(units) + 0.005, 1) : std::to_string(rounded(units_to_mm(units)));
}

static void show_fields(HWND dialog, FieldPair fields, UnitPair values, MeasureUnit unit, bool tenths)
{
    ui_set_text(dialog, fields.first, measure_text(values.first, unit, tenths));
    if (fields.second > 0)
        ui_set_text(dialog, fields.second, measure_text(values.second, unit, tenths));
}

void ui_show_unit_fields(HWND dialog, FieldPair fields, UnitPair values, MeasureUnit unit)
{
    show_fields(dialog, fields, values, unit, false);
}

void ui_show_unit_fields_1dp(HWND dialog, FieldPair fields, UnitPair values, MeasureUnit unit)
{
    show_fields(dialog, fields, values, unit, true);
}

static std::optional<double> read_measure(HWND dialog, int control, MeasureUnit unit)
{
    const double value = control > 0 ? ui_get_decimal(dialog, control) : 1;
    if (value < 0) {
        ui_error(dialog, txt::zahl_ist_zu_klein);
        ui_focus(dialog, control);
        return std::nullopt;
    }
    switch (unit) {
    case MeasureUnit::mm:
        return mm_to_units(value);
    case MeasureUnit::inch:
        return value * units_per_inch;
    case MeasureUnit::pixel:
        break;
    }
    return value;
}

std::optional<UnitPair> ui_read_unit_fields(HWND dialog, FieldPair fields, MeasureUnit unit)
{
    const auto first = read_measure(dialog, fields.first, unit);
    const auto second = first ? read_measure(dialog, fields.second, unit) : std::nullopt;
    if (!second)
        return std::nullopt;
    return UnitPair{*first, *second};
}

void ui_change_unit(HWND dialog, int first_button, std::initializer_list<FieldPair> fields, MeasureUnit& unit,
                    MeasureUnit chosen)
{
    std::vector<UnitPair> values;
    for (const FieldPair pair : fields)
        if (const auto value = ui_read_unit_fields(dialog, pair, unit))
            values.push_back(chosen == MeasureUnit::pixel
                                 ? UnitPair{double(rounded(value->first)), double(rounded(value->second))}
                                 : *value);
    if (values.size() == fields.size()) {
        unit = chosen;
        for (size_t i = 0; i < values.size(); ++i)
            ui_show_unit_fields_1dp(dialog, fields.begin()[i], values[i], unit);
    }
    CheckRadioButton(dialog, first_button, first_button + 2, first_button + static_cast<int>(unit));
}
