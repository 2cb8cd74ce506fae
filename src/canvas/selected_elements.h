#pragma once
#include <optional>
#include <vector>

#include "doc/open_document.h"

// Of what is being edited, in the order of the selection
inline std::vector<ElementRecord*> canvas_selected_elements()
{
    std::vector<ElementRecord*> elements;
    for (const int index : g_open.selection)
        elements.push_back(&g_open.document.elements()[index]);
    return elements;
}

// The selected element that a dialog shows and changes: the only one, and of its kind
template <class IsMeant>
std::optional<int> canvas_selected_alone(IsMeant is_meant)
{
    if (g_open.selection.size() != 1 || !is_meant(g_open.document.elements()[g_open.selection[0]]))
        return std::nullopt;
    return g_open.selection[0];
}
