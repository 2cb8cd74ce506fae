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

static Answer ask(HWND owner, const std::string& file, UnevenLabels uneven, bool has_one_page)
{
    if (has_one_page)
        uneven.changed.clear();  // on purpose
    std::string question;
    if (!uneven.changed.empty())
        question = ui_string(txt::kommt_auf_jedem_bogen_wieder) + lines_of(uneven.changed);
    if (!uneven.first_and_others.empty())
        question = fill_in(txt::erster_ist_anders, {lines_of(uneven.first_and_others)});
    else if (!uneven.missing_elsewhere.empty())
        question += (question.empty() ? "" : "\n\n") +
                    fill_in(txt::steht_nicht_auf_allen, {lines_of(uneven.missing_elsewhere)});
    if (question.empty())
        return Answer::no;
    if (!file.empty())
        question = file + "\n\n" + question;
    if (uneven.first_and_others.empty() && uneven.missing_elsewhere.empty())
        return prt_prints_anyway(owner, question) ? Answer::no : Answer::cancel;
    return ui_ask_yes_no_cancel(owner, question, txt::drucken_4100);
}

bool prt_are_labels_even(HWND owner, const Document& sheet, const std::string& file,
                         const std::function<void(const UnevenLabels&)>& make_even)
{
    return std::ranges::all_of(geo_find_uneven(sheet), [&](const UnevenLabels& uneven) {
        const Answer everywhere = ask(owner, file, uneven, prt_count_pages(sheet) == 1);
        if (everywhere == Answer::yes)
            make_even(uneven);
        return everywhere != Answer::cancel;
    });
}
