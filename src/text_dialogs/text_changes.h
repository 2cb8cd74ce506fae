#pragma once
#include <windows.h>

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "canvas/view_aids.h"
#include "doc/open_document.h"
#include "geometry/centring.h"
#include "ui/common_value.h"

// Changes that the dialogs for texts make in the open label.

bool text_lists_only_truetype();                                   // as the user has chosen
std::set<std::string> text_listed_fonts();                         // for every list of fonts
void text_tell_missing_font(HWND owner, const std::string& face);  // which the user has typed

constexpr int smallest_points = 2;  // that letters can have
int text_largest_points();          // on the open label: a banner is read from afar

// What the dialogs speak of: the selected texts, else the one that is being typed, else the look of new texts. Never
// empty.
std::vector<ElementRecord> text_targets();

template <class Value>
auto text_common(Value value)  // what all of them have, nothing when they differ
{
    return common_value(text_targets(), value);
}

// Changes all of them together, with their copies on other labels. When one would no longer lie on the label, none is
// changed and the user is told.
using TextChange = std::function<void(ElementRecord&)>;
bool text_change_targets(HWND owner, const TextChange& change, std::optional<TextStays> stays = std::nullopt);

// Another text in the place of the old one, which keeps its start, middle or end.
void text_replace(ElementRecord& element, const std::string& text, TextAnchor anchor);
bool text_replace_selected(HWND owner, const std::string& text,
                           TextAnchor anchor);  // the first one; others keep theirs

// Letter spacing with which all texts become as wide as the widest; the others begin where it does.
void text_justify(std::vector<ElementRecord*> texts);
