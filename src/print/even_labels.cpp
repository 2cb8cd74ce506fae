#include "print/even_labels.h"

#include <algorithm>
#include <vector>

#include "doc/document_operations.h"
#include "print/page_check.h"
#include "print/sheet_pages.h"
#include "strings_main.h"
#include "support/text.h"
#include "ui/file_errors.h"
#include "ui/questions.h"

static std::string lines_of(const std::vector<UnevenElement>& uneven)
{
    constexpr size_t most_lines = 8;
    std::vector<std::string> lines;
    for (const auto& [label, element] : uneven)
        lines.push_back(fill_in(txt::element_auf_nr, {doc_summary(element), std::to_string(label + 1)}));
    return ui_list_names(lines, most_lines);
}

static Answer ask(HWND owner, const std::string& file, const UnevenLabels& uneven)
{
    const auto& [labels, missing, changed, first_and_others] = uneven;
    std::string told = file.empty() ? "" : file + "\n\n";
    if (!changed.empty())
        told += ui_string(txt::kommt_auf_naechstem_bogen_wieder) + lines_of(changed);
    if (first_and_others.empty() && missing.empty())
        return changed.empty() || prt_prints_anyway(owner, told) ? Answer::no : Answer::cancel;
    if (!changed.empty())
        told += "\n\n";
    told += first_and_others.empty() ? fill_in(txt::steht_nicht_auf_allen, {lines_of(missing)})
                                     : fill_in(txt::erster_ist_anders, {lines_of(first_and_others)});
    return ui_ask_yes_no_cancel(owner, told, txt::drucken_4100);
}

bool prt_are_labels_even(HWND owner, const Document& sheet, const std::string& file,
                         const std::function<void(const UnevenLabels&)>& make_even)
{
    const Document next = prt_compose_page(sheet, 1);
    return std::ranges::all_of(geo_find_uneven(sheet), [&](UnevenLabels uneven) {
        // What does not come again was changed on purpose.
        std::erase_if(uneven.changed,
                      [&](const UnevenElement& one) { return next.labels[one.label].elements.empty(); });
        const Answer everywhere = ask(owner, file, uneven);
        if (everywhere == Answer::yes)
            make_even(uneven);
        return everywhere != Answer::cancel;
    });
}
