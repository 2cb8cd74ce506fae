#include "canvas/whole_series.h"

#include <algorithm>
#include <iterator>

#include "canvas/canvas_state.h"
#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/file_errors.h"

static std::string list_series(const Elements& series)
{
    std::vector<std::string> names;
    for (const ElementRecord& first : series)
        names.push_back(ser_first_and_last(g_open.document, first));
    return ui_list_names(names);
}

Answer canvas_ask_for_whole_series(HWND owner, const Elements& whole, const Elements& otherwise)
{
    return ui_ask_yes_no_cancel(owner, fill_in(txt::ganze_serie_aendern, {list_series(whole), list_series(otherwise)}),
                                txt::hinweis);
}

// ---- Another colour

// Lists of months and registers end where their texts do, so they cannot be split.
static Elements find_recolored(const LabelPosition& before, const LabelPosition& label)
{
    Elements numbers;
    std::ranges::copy_if(label.elements, std::back_inserter(numbers), [&](const ElementRecord& number) {
        const ElementRecord* old = ser_find_in(before.elements, number);
        return number.kind == ElementKind::running_number && old && ser_in_colors_of(number, *old) != number;
    });
    return numbers;
}

// Each as it begins; none where the labels before the open one are as they were
static Elements find_recolored_series(const Document& before, const Document& document)
{
    const int open = document.current_label;
    if (document.current_part >= 0 || before.current_part >= 0 || before.current_label != open ||
        before.labels.size() != document.labels.size() ||
        find_recolored(before.labels[open], document.labels[open]).empty())
        return {};
    Elements series;
    for (int label = 0; label <= open && (label < open || !series.empty()); ++label)
        for (const ElementRecord& number : find_recolored(before.labels[label], document.labels[label]))
            if (!ser_find_in(series, number))
                series.push_back(number);
    return series;
}

// As he has said when he last changed their colour, unless he has worked on another label since
static bool are_meant_as_a_whole(const Document& document, const Elements& series)
{
    bool is_here = true, are_meant = false;
    const Document* later = &document;
    undo_look_back([&](const Document& earlier) {
        is_here = is_here && earlier.current_label == document.current_label;
        are_meant = are_meant || (is_here && ser_share_series(find_recolored_series(earlier, *later), series));
        later = &earlier;
    });
    return are_meant;
}

bool canvas_settle_new_colors(const Document& before, Document& document)
{
    const Elements series = find_recolored_series(before, document);
    if (series.empty() || are_meant_as_a_whole(before, series))
        return true;
    const int open = document.current_label;
    const Answer whole = canvas_ask_for_whole_series(g_canvas.canvas, series,
                                                     find_recolored(before.labels[open], document.labels[open]));
    if (whole != Answer::no)
        return whole == Answer::yes;
    std::copy_n(before.labels.begin(), open, document.labels.begin());
    for (const ElementRecord& number : document.elements())  // those beside it, too: they go on counting together
        if (number.kind == ElementKind::running_number && ser_find_start(document, number).label < open)
            ser_split_series(document, number);
    return true;
}
