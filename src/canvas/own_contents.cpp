#include "canvas/own_contents.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <set>

#include "canvas/counterparts.h"
#include "doc/element_kinds.h"
#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "geometry/element_sets.h"
#include "geometry/orientation.h"
#include "strings_main.h"
#include "support/text.h"

std::string doc_numbers_of(const std::set<int>& labels)
{
    std::string numbers;
    for (const int label : labels) {
        const bool goes_on = labels.contains(label - 1);
        if (!goes_on || !labels.contains(label + 1))
            numbers += (goes_on ? "–" : numbers.empty() ? "" : ", ") + std::to_string(label + 1);
    }
    return numbers;
}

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

namespace {
struct Content {
    std::string text;  // of pictures and shapes what tells them from others
    ElementRecord look;

    bool operator==(const Content&) const = default;
};
}  // namespace

// Texts that look different and stay so. Where the look of the copy has not changed, these are all: only what has
// changed goes there. Else they were made so by hand, as most others are not and the open label was not before; the
// user may want that to go.
//
// Of a text that is kept nobody knows before the first change whether it was made so, and its size follows from its
// length.
static void find_own_looks(const std::vector<std::vector<Content>>& contents, const Elements& before,
                           const ElementRecord& changed, int copy, OwnContents& own)
{
    const int known = doc_find_origin(changed.origin, before);
    std::vector<const ElementRecord*> looks;
    for (const std::vector<Content>& label : contents)
        if (!label[copy].text.empty())
            looks.push_back(&label[copy].look);
    for (const LookTrait trait : text_look) {
        const auto are_alike = [&](const ElementRecord& one, const ElementRecord& other) {
            return trait(one, other) == other;
        };
        const bool has_changed = known < 0 || !are_alike(before[known], changed);
        for (size_t i = 0; i < contents.size(); ++i) {
            const auto& [text, look] = contents[i][copy];
            const auto is_like_this = [&](const ElementRecord* other) { return are_alike(*other, look); };
            const bool is_kept = std::ranges::count(own[i].contents, copy) > 0;
            const bool was_made_so = !(known >= 0 && is_like_this(&before[known])) &&
                                     2 * std::ranges::count_if(looks, is_like_this) <= std::ssize(looks);
            if (text.empty() || is_like_this(&changed) || (has_changed && !was_made_so) ||
                (is_kept && (known < 0 || !has_changed || trait == text_as_large_as)))
                continue;
            own[i].looks.emplace_back(copy, trait);
            own.is_asked |= has_changed && !is_kept;
        }
    }
}

// Labels that have others of the copies, but lack this one: the user has taken it away there. Most have it, and not
// only since he began to bring it to one label after the other.
static std::set<int> find_deleted_on(const Document& document, const Elements& copies, const ElementRecord& copy)
{
    const auto is_copy = [&](const ElementRecord& there) {
        return !ser_is_spread(there) && doc_find_origin(there.origin, copies) >= 0;
    };
    const auto has_copies = [&](const LabelPosition& one) { return std::ranges::any_of(one.elements, is_copy); };
    const auto has_this = [&](const LabelPosition& one) { return doc_find_origin(copy.origin, one.elements) >= 0; };
    const auto most_have_it = [&](const Document& sheet) {
        return 2 * std::ranges::count_if(sheet.labels, has_this) > std::ranges::count_if(sheet.labels, has_copies);
    };
    bool most_had_it = !ser_is_spread(copy) && most_have_it(document);
    std::set<int> lacking, had_it;
    for (int i = 0; most_had_it && i < std::ssize(document.labels); ++i)
        if (has_copies(document.labels[i]) && !has_this(document.labels[i]))
            lacking.insert(i);
    undo_look_back([&](const Document& earlier) {
        for (const int label : lacking)
            if (label < std::ssize(earlier.labels) && has_this(earlier.labels[label]))
                had_it.insert(label);
        most_had_it = most_had_it && most_have_it(earlier);
    });
    return most_had_it ? lacking : had_it;
}

OwnContents doc_find_own(const Document& document, const Elements& copies, const ChosenLabels& chosen)
{
    const View view = geo_unit_view(document);
    const auto contents_on = [&](const Elements& label) {
        std::vector<Content> contents;
        for (const int there : doc_find_older_copies({document, view}, copies, label))
            contents.push_back(there < 0 ? Content()
                                         : Content{content_of(label[there]), text_in_look_of(label[there], {})});
        return contents;
    };
    const size_t labels = document.labels.size();
    std::vector<std::vector<Content>> contents(labels, std::vector<Content>(copies.size()));
    for (size_t i = 0; i < labels; ++i)
        if (chosen.labels[i])
            contents[i] = contents_on(document.labels[i].elements);
    // What the open label says and has said before: where all others say the same, it is a copy and not their own.
    std::vector<std::vector<Content>> said = {contents_on(document.elements())};
    int steps = 0;
    bool is_copied_again = false;  // without a change, so that its look may be meant
    doc_look_back(document, [&](const Elements& earlier) {
        is_copied_again |= ++steps == 1 && earlier == document.elements();
        if (std::vector<Content> before = contents_on(earlier); !std::ranges::count(said, before))
            said.push_back(std::move(before));
    });

    OwnContents own(labels + 1);
    for (int copy = 0; copy < static_cast<int>(copies.size()); ++copy) {
        if (ser_is_spread(copies[copy]))
            continue;
        std::vector<std::string> there;
        for (const std::vector<Content>& label : contents)
            there.push_back(label[copy].text);
        std::set<std::string> texts(there.begin(), there.end());
        texts.erase("");
        if (texts.empty())
            continue;
        const auto filled = std::ssize(there) - std::ranges::count(there, "");
        // A common line stays one when a single label has an exception.
        const auto is_common = [&](const std::string& text) {
            const auto labels_with = std::ranges::count(there, text);
            return (labels_with == filled || (labels_with >= 3 && labels_with == filled - 1)) &&
                   std::ranges::any_of(said, [&](const auto& earlier) { return earlier[copy].text == text; });
        };
        const auto common = std::ranges::find_if(texts, is_common);
        if (common != texts.end() && texts.size() == 1)
            continue;
        own.is_asked |= texts.size() > 1 || filled == 1;  // else all have what it said long ago
        for (size_t i = 0; i < labels; ++i) {
            const bool gets_copy =
                there[i] == content_of(copies[copy]) || (common != texts.end() && there[i] == *common);
            if ((!there[i].empty() || filled > 1) && !gets_copy)  // an address may have no firm
                own[i].contents.push_back(copy);
        }
        own[labels].contents.push_back(copy);
    }
    for (size_t i = 0; i < labels; ++i)  // one that has nothing of its own yet gets all
        if (std::ranges::all_of(own[i].contents, [&](int copy) { return contents[i][copy].text.empty(); }))
            own[i].contents.clear();
    if (!own.is_asked)
        own.assign(labels + 1, {});
    for (int copy = 0; copy < std::ssize(copies); ++copy)
        for (const int label : find_deleted_on(document, copies, copies[copy])) {
            Selection& kept = own[label].contents;
            if (!chosen.labels[label] || !contents[label][copy].text.empty() || std::ranges::count(kept, copy))
                continue;
            kept.insert(std::ranges::upper_bound(kept, copy), copy);
            own.is_asked = true;
        }
    const Elements before = doc_before_changes(document);
    for (int copy = 0; copy < std::ssize(copies); ++copy)
        if (copies[copy].is_text() && !ser_is_spread(copies[copy]))
            find_own_looks(contents, before, copies[copy], copy, own);
    const bool keeps_looks = std::ranges::any_of(own, [](const OwnOnLabel& label) { return !label.looks.empty(); });
    const auto has_more = [&](const Elements& label) {
        const std::vector<int> older = doc_find_older_copies({document, view}, copies, label);
        return std::ranges::count_if(label, std::not_fn(ser_is_spread)) >
               std::ssize(older) - std::ranges::count(older, -1);
    };
    own.is_asked |= keeps_looks && is_copied_again;
    for (size_t i = 0; i < labels && !own.is_asked; ++i)  // gets all copies, beside what it has more
        own.is_asked = chosen.labels[i] && chosen.become_like && has_more(document.labels[i].elements);
    return own.is_asked || keeps_looks ? own : OwnContents();
}

int doc_find_difference(const ElementRecord& one, const ElementRecord& other)
{
    if (doc_content(one) != doc_content(other))
        return txt::mit_anderem_inhalt;
    if (((one.is_drawn() || one.is_text()) && one.color != other.color) ||
        (one.is_drawn() && one.pen_color() != other.pen_color()))
        return txt::in_anderer_farbe;
    if (one.angle != other.angle || one.has_style(style_mirrored) != other.has_style(style_mirrored))
        return txt::in_anderer_richtung;
    if (content_of(one) != content_of(other))
        return txt::in_anderer_form;
    if (one.is_text() && text_as_large_as(other, one) == one && text_in_look_of(other, one) != one)
        return txt::in_anderer_schrift;
    const auto size_of = [](const ElementRecord& e) {
        return e.is_text() ? std::pair(e.letter_height(), 0) : std::pair(e.right - e.left, e.bottom - e.top);
    };
    return size_of(one) == size_of(other) ? txt::an_anderer_stelle : txt::in_anderer_groesse;
}

CopiedNames doc_name_copies(const Document& document, const Elements& copies, const ChosenLabels& chosen,
                            const OwnContents& own)
{
    CopiedNames names;
    std::vector<std::string> exceptions;  // first, or a long list of names would hide them
    const auto add = [](std::vector<std::string>& list, const ElementRecord& element, int remark = 0) {
        const std::string name = remark ? fill_in(remark, {doc_summary(element)}) : doc_summary(element);
        if (!content_of(element).empty() && !std::ranges::count(list, name))
            list.push_back(name);
    };
    const auto keeps_own = [&](size_t label, int copy) {
        return chosen.labels[label] && std::ranges::count(own[label].contents, copy) > 0;
    };
    const View view = geo_unit_view(document);
    const auto labels = std::views::iota(size_t(0), document.labels.size());
    for (size_t i = 0; i < document.labels.size(); ++i) {
        if (!chosen.labels[i])
            continue;
        const Elements& label = document.labels[i].elements;
        const std::vector<int> older = doc_find_older_copies({document, view}, copies, label);
        for (int copy = 0; copy < std::ssize(copies); ++copy) {
            if (ser_is_spread(copies[copy]))  // each label has its own number
                continue;
            const ElementRecord* const there = older[copy] < 0 ? nullptr : &label[older[copy]];
            if (!keeps_own(i, copy) && (!there || content_of(*there) != content_of(copies[copy]))) {
                const bool goes_everywhere =
                    std::ranges::none_of(labels, [&](size_t other) { return keeps_own(other, copy); });
                add(names.copied, copies[copy], goes_everywhere ? 0 : txt::auf_die_uebrigen);
            }
            const bool stays = keeps_own(i, copy);
            if (!there) {
                if (stays)
                    add(names.own, copies[copy], txt::fehlt_dort);
                continue;
            }
            // Shapes, and pictures of one file, have the same name whatever they look like.
            const bool is_namesake = stays && doc_content(*there) == doc_content(copies[copy]) &&
                                     content_of(*there) != content_of(copies[copy]);
            const int difference = own[i].keeps_look(copy, text_in_color_of) ? txt::in_anderer_farbe
                                   : std::ranges::count(own[i].looks, copy, &std::pair<int, LookTrait>::first)
                                       ? txt::in_anderer_schrift
                                   : is_namesake ? doc_find_difference(*there, copies[copy])
                                                 : 0;
            if (difference)
                add(exceptions, stays ? *there : copies[copy], difference);
            else if (stays)
                add(names.own, *there);
        }
        for (int there = 0; chosen.become_like && there < std::ssize(label); ++there)
            if (!ser_is_spread(label[there]) && !std::ranges::count(older, there))
                add(names.own, label[there]);
    }
    names.own.insert(names.own.begin(), exceptions.begin(), exceptions.end());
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
            if (!std::ranges::count(names, doc_summary(deleted)))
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
