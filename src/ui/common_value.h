#pragma once
#include <windows.h>

#include <optional>

// For dialogs that change several things at once. The list holds them or pointers to them and is never empty.

const auto& thing_of(const auto& listed)
{
    if constexpr (requires { *listed; })
        return *listed;
    else
        return listed;
}

// What all of them have, nothing when they differ
template <class List, class Value>
auto common_value(const List& list, Value value)
{
    std::optional common(value(thing_of(list[0])));
    for (const auto& one : list)
        if (value(thing_of(one)) != *common)
            return decltype(common)();
    return common;
}

// A box with three states: whether all, some or none of them are so.
template <class List, class IsSo>
void ui_show_common_check(HWND dialog, int control, const List& list, IsSo is_so)
{
    const auto common = common_value(list, [&](const auto& one) { return static_cast<bool>(is_so(one)); });
    CheckDlgButton(dialog, control, !common ? BST_INDETERMINATE : *common ? BST_CHECKED : BST_UNCHECKED);
}
