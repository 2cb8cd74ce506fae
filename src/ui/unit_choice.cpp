#include "ui/unit_choice.h"

#include "strings_main.h"
#include "support/message.h"
#include "ui/dialog_parts.h"

constexpr int id_pixel = 400, id_inch = 402;

void MeasureFields::set_up(HWND dialog) const
{
    CheckRadioButton(dialog, id_pixel, id_inch, id_pixel + static_cast<int>(unit_));
}

void MeasureFields::show(HWND dialog, int control, double units)
{
    ui_show_unit_fields(dialog, {control}, {units}, unit_);
    std::erase_if(fields_, [=](const Field& field) { return field.control == control; });
    fields_.push_back({control, units, ui_get_text(dialog, control)});
}

std::optional<double> MeasureFields::read(HWND dialog, int control, double least_units) const
{
    const std::string text = ui_get_text(dialog, control);
    for (const Field& field : fields_)
        if (field.control == control && field.shown == text)
            return field.units;
    const auto typed = ui_read_unit_fields(dialog, {control}, unit_);
    if (!typed)
        return std::nullopt;
    constexpr int most_units = INT16_MAX;  // nearly nine metres: more has no room in an element
    if (text.empty() || typed->first < least_units || typed->first > most_units) {
        ui_error(dialog, text.empty()                ? txt::bitte_nur_zahlen_eingeben
                         : typed->first > most_units ? txt::zahl_ist_zu_gross
                                                     : txt::zahl_ist_zu_klein);
        ui_focus(dialog, control);
        return std::nullopt;
    }
    return typed->first;
}

bool MeasureFields::choose_unit(HWND dialog, int command)
{
    if (command < id_pixel || command > id_inch)
        return false;
    std::vector<Field> read_fields = fields_;
    for (Field& field : read_fields) {
        const auto units = read(dialog, field.control);
        if (!units)
            return set_up(dialog), true;
        field.units = *units;
    }
    unit_ = static_cast<MeasureUnit>(command - id_pixel);
    for (const Field& field : read_fields)
        show(dialog, field.control, field.units);
    return true;
}
