#include "canvas/counterparts.h"

#include <algorithm>

#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "geometry/counterparts.h"
#include "geometry/orientation.h"

void doc_look_back(const Document& document, const std::function<void(const Elements& earlier)>& look)
{
    undo_look_back([&](const Document& earlier) {
        if (earlier.current_label == document.current_label && earlier.current_part == document.current_part)
            look(earlier.elements());
    });
}

std::vector<const Elements*> doc_find_earlier(const Document& document)
{
    std::vector<const Elements*> all;
    doc_look_back(document, [&](const Elements& earlier) { all.push_back(&earlier); });
    return all;
}

const Elements& doc_open_label_in(const Document& earlier, const Document& document)
{
    static const Elements none;
    const size_t part = document.current_part, label = document.current_label;
    if (document.current_part >= 0)
        return part < earlier.parts.size() ? earlier.parts[part] : none;
    return label < earlier.labels.size() ? earlier.labels[label].elements : none;
}

// Elements of the open label for which the user has typed or changed something on another one, where he was working
static std::vector<int> find_changed_elsewhere(const Document& document, const Document& earlier, const Document& later)
{
    const size_t other = earlier.current_label;
    if (earlier.current_label == document.current_label || other >= later.labels.size())
        return {};
    const Elements &before = earlier.labels[other].elements, &after = later.labels[other].elements;
    const View view = geo_unit_view(document);
    const std::vector<int> counterparts = doc_find_counterparts({document, view}, document.elements(), after);
    std::vector<int> changed;
    for (int i = 0; i < std::ssize(counterparts); ++i)
        if (counterparts[i] >= 0 && !std::ranges::count(before, after[counterparts[i]]))
            changed.push_back(i);
    return changed;
}

Elements doc_before_changes(const Document& document)
{
    const Elements& open = document.elements();
    const Document* later = &document;
    bool is_copied = false;
    Elements at_change_elsewhere;  // as they were then
    undo_look_back([&](const Document& earlier) {
        const Elements &before = doc_open_label_in(earlier, document), &after = doc_open_label_in(*later, document);
        const bool is_from_here = earlier.current_label == document.current_label;
        is_copied |= earlier.labels != later->labels && is_from_here == (before == after) && after != open;
        if (is_copied)
            return;
        if (after != open)
            for (const int i : find_changed_elsewhere(document, earlier, *later))
                if (const int known = doc_find_origin(open[i].origin, after);
                    known >= 0 && after[known] != open[i] && doc_find_origin(open[i].origin, at_change_elsewhere) < 0)
                    at_change_elsewhere.push_back(after[known]);
        later = &earlier;
    });
    Elements before = doc_open_label_in(*later, document);
    for (const ElementRecord& element : at_change_elsewhere)
        if (const int known = doc_find_origin(element.origin, before); known >= 0)
            before[known] = element;
        else
            before.push_back(element);
    return before == open ? Elements() : before;
}

std::vector<int> doc_find_counterparts(const Scene& units, const Elements& open, const Elements& label)
{
    return geo_find_counterparts(units, open, label, doc_find_earlier(units.document));
}

std::vector<int> doc_find_originals(const Elements& copies, const Elements& open)
{
    std::vector<int> originals;
    for (const ElementRecord& copy : copies) {
        int original = static_cast<int>(open.size()) - 1;
        while (original >= 0 && (open[original] != copy || std::ranges::count(originals, original)))
            --original;
        originals.push_back(original);
    }
    return originals;
}

std::vector<int> doc_find_older_copies(const Scene& units, const Elements& copies, const Elements& label)
{
    const Elements& open = units.document.elements();
    const std::vector<int> counterparts = doc_find_counterparts(units, open, label);
    std::vector<int> older = doc_find_originals(copies, open);
    for (int& copy : older)
        copy = copy < 0 ? -1 : counterparts[copy];
    return older;
}
