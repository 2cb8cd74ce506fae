#pragma once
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
