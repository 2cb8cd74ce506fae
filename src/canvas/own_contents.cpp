#include "canvas/own_contents.h"

#include <algorithm>
#include <functional>
#include <set>

#include "canvas/counterparts.h"
#include "doc/element_kinds.h"
#include "doc/linked_elements.h"
#include "geometry/element_sets.h"
#include "geometry/orientation.h"

// What labels may have of their own: a name, a photo, the colour of a shape or where an arrow points
static std::string content_of(const ElementRecord& element)
{
    std::string content = doc_content(element);
    if (element.is_drawn())
        for (const COLORREF number :
             {element.color, element.pen_color(), COLORREF(element.shape_preset()), COLORREF(element.shape_code())})
            content += std::to_string(number) + " ";
    if (element.is_drawn() || element.has_picture())
        content += std::to_string(element.angle) + (element.has_style(style_mirrored) ? " mirrored" : "");
    return content;
}

OwnContents doc_find_own(const Document& document, const Elements& copies, const ChosenLabels& chosen)
{
    const View view = geo_unit_view(document);
    const auto contents_on = [&](const Elements& label) {
        std::vector<std::string> contents;
        for (const int there : doc_find_older_copies({document, view}, copies, label))
            contents.push_back(there < 0 ? "" : content_of(label[there]));
        return contents;
    };
    const size_t labels = document.labels.size();
    std::vector<std::vector<std::string>> contents(labels, std::vector<std::string>(copies.size()));
    for (size_t i = 0; i < labels; ++i)
        if (chosen.labels[i])
            contents[i] = contents_on(document.labels[i].elements);
    // What the open label says and has said before: where all others say the same, it is a copy and not their own.
    std::vector<std::vector<std::string>> said = {contents_on(document.elements())};
    doc_look_back(document, [&](const Elements& earlier) { said.push_back(contents_on(earlier)); });

    OwnContents own(labels + 1);
    bool asks = false;
    for (int copy = 0; copy < static_cast<int>(copies.size()); ++copy) {
        if (ser_is_spread(copies[copy]))
            continue;
        std::vector<std::string> there;
        for (const std::vector<std::string>& label : contents)
            there.push_back(label[copy]);
        std::set<std::string> texts(there.begin(), there.end());
        texts.erase("");
        if (texts.empty())
            continue;
        const auto filled = std::ssize(there) - std::ranges::count(there, "");
        // A common line stays one when a single label has an exception.
        const auto is_common = [&](const std::string& text) {
            const auto labels_with = std::ranges::count(there, text);
            return (labels_with == filled || (labels_with >= 3 && labels_with == filled - 1)) &&
                   std::ranges::any_of(said, [&](const auto& earlier) { return earlier[copy] == text; });
        };
        const auto common = std::ranges::find_if(texts, is_common);
        if (common != texts.end() && texts.size() == 1)
            continue;
        asks |= texts.size() > 1 || filled == 1;  // else all have what it said long ago
        for (size_t i = 0; i < labels; ++i) {
            const bool gets_copy =
                there[i] == content_of(copies[copy]) || (common != texts.end() && there[i] == *common);
            if ((!there[i].empty() || filled > 1) && !gets_copy)  // each has or gets its own
                own[i].push_back(copy);
        }
        own[labels].push_back(copy);
    }
    if (asks)
        return own;
    const auto has_more = [&](const Elements& label) {
        const std::vector<int> older = doc_find_older_copies({document, view}, copies, label);
        return std::ranges::count_if(label, std::not_fn(ser_is_spread)) >
               std::ssize(older) - std::ranges::count(older, -1);
    };
    for (size_t i = 0; i < labels; ++i)
        if (chosen.labels[i] && chosen.become_like && has_more(document.labels[i].elements))
            return OwnContents(labels + 1);  // gets all copies, beside what it has more
    return {};
}

CopiedNames doc_name_copies(const Document& document, const Elements& copies, const ChosenLabels& chosen,
                            const OwnContents& own)
{
    CopiedNames names;
    const auto add = [](std::vector<std::string>& list, const ElementRecord& element) {
        if (const std::string name = doc_summary(element);
            !content_of(element).empty() && !std::ranges::count(list, name))
            list.push_back(name);
    };
    const View view = geo_unit_view(document);
    for (size_t i = 0; i < document.labels.size(); ++i) {
        if (!chosen.labels[i])
            continue;
        const Elements& label = document.labels[i].elements;
        const std::vector<int> older = doc_find_older_copies({document, view}, copies, label);
        for (int copy = 0; copy < std::ssize(copies); ++copy) {
            if (ser_is_spread(copies[copy]))  // each label has its own number
                continue;
            const bool is_there = older[copy] >= 0;
            if (std::ranges::count(own[i], copy) == 0 &&
                (!is_there || content_of(label[older[copy]]) != content_of(copies[copy])))
                add(names.copied, copies[copy]);
            else if (std::ranges::count(own[i], copy) && is_there)
                add(names.own, label[older[copy]]);
        }
        for (int there = 0; chosen.become_like && there < std::ssize(label); ++there)
            if (!ser_is_spread(label[there]) && !std::ranges::count(older, there))
                add(names.own, label[there]);
    }
    return names;
}

std::vector<std::string> doc_remove_deleted(Document& document, const ChosenLabels& chosen)
{
    std::vector<std::string> names;
    std::vector<Elements*> labels;
    for (size_t i = 0; i < document.labels.size(); ++i)
        if (chosen.become_like && chosen.labels[i] && !document.labels[i].elements.empty())
            labels.push_back(&document.labels[i].elements);
    doc_look_back(document, [&](const Elements& earlier) {
        for (const ElementRecord& deleted : earlier) {
            const auto is_same = [&](const ElementRecord& there) {
                return content_of(there) == content_of(deleted) &&
                       (there.origin == deleted.origin || geo_is_like(deleted, there));
            };
            const auto has_it = [&](const Elements* label) { return std::ranges::any_of(*label, is_same); };
            const bool is_gone = doc_find_origin(deleted.origin, document.elements()) < 0 &&
                                 std::ranges::none_of(document.elements(), is_same);
            if (content_of(deleted).empty() || ser_is_spread(deleted) || !is_gone || labels.empty() ||
                !std::ranges::all_of(labels, has_it))
                continue;
            names.push_back(doc_summary(deleted));
            for (Elements* label : labels)
                doc_remove_elements(*label, is_same);
        }
    });
    return names;
}

void doc_remove_own(Document& document, const ChosenLabels& chosen)
{
    for (size_t i = 0; i < document.labels.size(); ++i)
        if (chosen.labels[i] && chosen.become_like)
            doc_remove_elements(document.labels[i].elements, std::not_fn(ser_is_spread));
}
