#include "kits/dbase/column_names.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "support/text.h"

std::string column_on_one_line(const std::string& name)
{
    std::string line;
    for (const char sign : trimmed(name))
        if (!isspace(static_cast<unsigned char>(sign)))
            line += sign;
        else if (!line.ends_with(' '))
            line += ' ';
    return line;
}

void tidy_column_names(std::span<std::string> names)
{
    std::ranges::transform(names, names.begin(), column_on_one_line);
    const std::vector<std::string> given(names.begin(), names.end());
    for (size_t i = 0; i < given.size(); i++) {
        const auto is_same = [&](const std::string& name) { return equal_ignoring_case(name, given[i]); };
        if (std::ranges::count_if(given, is_same) > 1)
            names[i] += " (" + std::to_string(std::count_if(given.begin(), given.begin() + i, is_same) + 1) + ")";
    }
}

std::string without_column_number(const std::string& name)
{
    const size_t start = name.rfind(" (");
    const bool has_number = start != std::string::npos && start > 0 && name.ends_with(')') && start + 3 < name.size() &&
                            name.find_first_not_of("0123456789", start + 2) == name.size() - 1;
    return has_number ? name.substr(0, start) : name;
}
