#include "files/input_fields.h"

#include <algorithm>

#include "strings_main.h"

bool fill_can_be_input_field(const ElementRecord& element) { return element.has_trait(trait_input_field); }

static bool is_input_field(const ElementRecord& element)
{
    return fill_can_be_input_field(element) && element.has_second_text();
}

bool fill_has_input_fields(const Elements& elements) { return std::ranges::any_of(elements, is_input_field); }

void fill_name_input_fields(Elements& elements, const std::vector<int>& chosen, const std::vector<std::string>& names,
                            bool alone)
{
    for (ElementRecord& element : elements)
        if (alone && is_input_field(element))
            element.set_input_name("");
    for (size_t row = 0; row < chosen.size(); ++row)
        elements.at(chosen[row]).set_input_name(names.at(row));
}

std::optional<FieldNameFault> fill_check_field_names(const std::vector<std::string>& names)
{
    for (auto name = names.begin(); name != names.end(); ++name) {
        const int row = static_cast<int>(name - names.begin());
        if (name->empty())
            return FieldNameFault{row, txt::bitte_geben_sie_eine_bezeichnung_an};
        const auto again = std::find(name + 1, names.end(), *name);
        if (again != names.end())
            return FieldNameFault{static_cast<int>(again - names.begin()), txt::die_bezeichnung_gibt_es_schon};
    }
    return std::nullopt;
}
