#include "files/text_replacement.h"

#include <algorithm>
#include <numeric>
#include <ranges>
#include <utility>
#include <vector>

#include "canvas/view_aids.h"
#include "geometry/orientation.h"
#include "geometry/run_together.h"
#include "strings_main.h"
#include "support/text.h"
#include "ui/long_work.h"
#include "ui/questions.h"

// "Archiv" in "Stadtarchiv" has been replaced already, when that is the new text.
static bool stands_in_new_text(const ElementRecord& element, size_t at, const TextReplacement& replacement)
{
    const std::string& to = replacement.to;
    for (size_t start = 0; start < std::min(to.size(), at + 1); ++start)
        if (to.size() - start >= replacement.from.size() && element.text.compare(at - start, to.size(), to) == 0 &&
            equal_ignoring_case(to.substr(start, replacement.from.size()), replacement.from))
            return true;
    return false;
}

static bool is_digit(const std::string& text, size_t at)
{
    return at < text.size() && text[at] >= '0' && text[at] <= '9';
}

// "139,95" and "1.139" are one number each. In "31.12.2026" the year stands alone.
static bool is_in_number(const std::string& text, size_t at)
{
    if (at >= text.size() || (text[at] != ',' && text[at] != '.'))
        return is_digit(text, at);
    size_t end = at + 1;
    while (is_digit(text, end))
        ++end;
    const size_t places = end - at - 1;
    return is_digit(text, at - 1) && places > 0 && (text[at] == ',' || places != 4);
}

static bool is_part_of_number(const std::string& text, size_t begin, size_t end)
{
    return (is_digit(text, begin) && is_in_number(text, begin - 1)) ||
           (is_digit(text, end - 1) && is_in_number(text, end));
}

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
    size_t within_number = std::string::npos;
    for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + 1)) {
        if (stands_in_new_text(element, at, replacement))
            continue;
        if (!is_part_of_number(text, at, at + from.size()))
            return at;
        within_number = std::min(within_number, at);
    }
    return replacement.within_numbers ? within_number : std::string::npos;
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
    element.text = std::move(text);
    return true;
}

static bool reads_so_already(const ElementRecord& element, TextReplacement replacement)
{
    const std::string to = std::exchange(replacement.to, "");
    return element.text.find(to) != std::string::npos && file_holds_text(element, replacement);
}

static bool holds_in_number_alone(const ElementRecord& element, TextReplacement replacement)
{
    if (file_holds_text(element, replacement))
        return false;
    replacement.within_numbers = true;
    return file_holds_text(element, replacement);
}

static bool runs_into_another(const Document& before, const Document& changed, int text)
{
    const View units = geo_unit_view(changed);
    const auto is_new = [&](int other) {
        return other != text && geo_have_met({before, units}, {changed, units}, text, other);
    };
    return std::ranges::any_of(std::views::iota(0, static_cast<int>(changed.elements().size())), is_new);
}

// On the label or part that the document shows
static void replace_on_shown(Document& document, const TextReplacement& replacement, Change& change)
{
    const Document before = document;
    const View view = geo_unit_view(document, document.orientation);
    Elements& elements = document.elements();
    for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
        change.was_there |= reads_so_already(elements[i], replacement);
        if (holds_in_number_alone(elements[i], replacement))
            change.longer_number = elements[i].text;
        if (file_replace_text(elements[i], replacement)) {
            change.made = true;
            if (view_settle_text({before, view}, i, document, elements[i]))
                continue;
            change.lacks_room = true;
            const ElementRecord& old = before.elements()[i];  // begins there when a shorter text takes its place
            elements[i].move_to({old.left, old.top});
        }
    }
    for (int i = 0; i < static_cast<int>(elements.size()); ++i)  // two that were changed may meet
        if (elements[i].text != before.elements()[i].text && runs_into_another(before, document, i))
            change.lacks_room = true;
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

bool file_settle_numbers(HWND owner, const std::vector<FileToChange>& files, const DocumentChange& change,
                         TextReplacement& replacement)
{
    replacement.within_numbers = false;
    const std::string& from = replacement.from;
    if (replacement.whole || (!is_digit(from, 0) && !is_digit(from, from.size() - 1)))
        return true;
    FileChanges noted;
    {
        LongWork work(owner, txt::suche_in_dateien);
        for (size_t i = 0; i < files.size() && noted.longer_number.empty(); ++i) {
            if (!work.go_on(static_cast<int>(i), static_cast<int>(files.size())))
                return false;
            file_change_document(files[i].path, change, noted);
        }
    }
    replacement.within_numbers =
        !noted.longer_number.empty() &&
        ui_may_be_lost(owner, fill_in(txt::auch_in_laengeren_zahlen, {from, noted.longer_number}), txt::aendern_32798);
    return true;
}
