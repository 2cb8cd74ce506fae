#include "files/text_replacement.h"

#include <numeric>
#include <utility>
#include <vector>

#include "canvas/view_aids.h"
#include "geometry/centring.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "support/text.h"
#include "text/arc_text.h"

static size_t find_text(const ElementRecord& element, const TextReplacement& replacement)
{
    const bool is_year = element.kind == ElementKind::year;
    if (!element.has_trait(trait_replaced_text) || is_year != (replacement.kind == ElementKind::year) ||
        replacement.from.empty())
        return std::string::npos;
    const bool as_typed = replacement.match_case;
    const std::string text = as_typed ? element.text : upper(element.text);
    const std::string from = as_typed ? replacement.from : upper(replacement.from);
    if (replacement.whole)
        return text == from ? 0 : std::string::npos;
    return text.find(from);
}

bool file_holds_text(const ElementRecord& element, const TextReplacement& replacement)
{
    return find_text(element, replacement) != std::string::npos;
}

bool file_replace_text(ElementRecord& element, const TextReplacement& replacement)
{
    const size_t at = find_text(element, replacement);
    if (at == std::string::npos)
        return false;
    std::string text = element.text;
    text.replace(at, replacement.from.size(), replacement.to);
    if (text.size() > max_text_length || text == element.text)
        return false;
    const ElementRecord before = element;
    element.text = std::move(text);
    text_keep_arc_middle(before, element);
    return true;
}

// On the label or part that the document shows
static void replace_on_shown(Document& document, const TextReplacement& replacement, Change& change)
{
    Elements& elements = document.elements();
    const Elements before = elements;
    bool any = false;
    for (ElementRecord& element : elements)
        any = file_replace_text(element, replacement) || any;
    if (!any)
        return;
    change.made = true;
    geo_settle_elements(document, elements);
    const Scene scene = {document, geo_unit_view(document, document.orientation)};
    for (size_t i = 0; i < elements.size(); ++i) {
        if (elements[i].text != before[i].text)
            view_align_element_to_help_line(document, elements[i]);
        change.sticks_out |= !geo_stays_on_label(scene, before[i], elements[i]);
    }
}

Change file_replace_on_labels(Document& document, std::span<const int> labels, const TextReplacement& replacement)
{
    const int label_before = document.current_label, part_before = std::exchange(document.current_part, -1);
    Change change;
    for (const int label : labels) {
        if (label < 0 || label >= static_cast<int>(document.labels.size()))
            continue;
        document.current_label = label;
        replace_on_shown(document, replacement, change);
    }
    document.current_label = label_before, document.current_part = part_before;
    return change;
}

Change file_replace_everywhere(Document& document, const TextReplacement& replacement)
{
    std::vector<int> labels(document.labels.size());
    std::iota(labels.begin(), labels.end(), 0);
    Change change = file_replace_on_labels(document, labels, replacement);
    const int part_before = document.current_part;
    for (document.current_part = 0; document.current_part < static_cast<int>(document.parts.size());
         ++document.current_part)
        replace_on_shown(document, replacement, change);
    document.current_part = part_before;
    return change;
}
