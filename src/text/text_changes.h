#pragma once
#include <windows.h>

#include <functional>
#include <optional>
#include <vector>

#include "doc/open_document.h"

// Changes that the dialogs for texts make in the open label.

bool text_is_text_like(const ElementRecord& element);  // has a font: texts, fields, numbers, series, boxes, text shapes

// What the dialogs speak of: the selected texts, else the one that is being typed, else the look of new texts. Never
// empty; only for reading.
std::vector<const ElementRecord*> text_targets();

// What all of them have, nothing when they differ
template <class Value>
auto text_common(Value value)
{
    const auto targets = text_targets();
    std::optional common(value(*targets[0]));
    for (const ElementRecord* target : targets)
        if (value(*target) != *common)
            return decltype(common)();
    return common;
}

// Changes all of them together, with their copies on other labels. When one would no longer lie on the label, none is
// changed and the user is told.
using TextChange = std::function<void(ElementRecord&)>;
bool text_change_targets(HWND owner, const TextChange& change);

// Another text in the place of the old one, which keeps its start, middle or end.
enum class TextAnchor { start, middle, end };
void text_replace(ElementRecord& element, const std::string& text, TextAnchor anchor);

// Letter spacing with which all texts become as wide as the widest; the others begin where it does.
void text_justify(std::vector<ElementRecord*> texts);
