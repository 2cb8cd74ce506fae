#include "print/page_check.h"

#include <algorithm>
#include <cmath>

#include "doc/document_operations.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/file_errors.h"
#include "ui/long_work.h"

namespace {
// Each line once: copies of a label all say the same.
struct Findings {
    int labels = 0, misfits = 0;
    std::vector<std::string> lines = {}, lost_pictures = {};
};
}  // namespace

static void add_line(std::vector<std::string>& lines, std::string line)
{
    if (std::ranges::find(lines, line) == lines.end())
        lines.push_back(std::move(line));
}

static std::string describe(const Misfit& misfit, int page)
{
    const std::string place = fill_in(txt::seite_prozent_d_nr_prozent_d,
                                      {std::to_string(page + 1), std::to_string(std::max(misfit.label, 0) + 1)});
    return fill_in(txt::ragt_ueber_den_rand, {misfit.owner.empty() ? place : misfit.owner, misfit.element,
                                              std::to_string(static_cast<int>(std::ceil(misfit.missing_mm)))});
}

static bool is_chosen(const SheetChoice& choice, const Misfit& misfit)
{
    return misfit.part >= 0 ? SheetChoice::holds(choice.parts, misfit.part)
                            : SheetChoice::holds(choice.labels, misfit.label);
}

static void look_through(Findings& found, const PaperSide& page, int number, const SheetChoice& choice)
{
    for (const Document& sheet : page.sheets) {
        for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label)
            found.labels += SheetChoice::holds(choice.labels, label) && doc_is_printed(sheet, label);
        const LabelBackground& background = sheet.background;
        if (background.kind == LabelBackground::picture && background.printed && !background.bitmap)
            add_line(found.lost_pictures, background.picture_file);
    }
    std::vector<std::pair<int, int>> places;
    for (const Misfit& misfit : page.misfits) {
        if (!is_chosen(choice, misfit))
            continue;
        if (misfit.missing_mm == 0) {
            add_line(found.lost_pictures, misfit.element);
            continue;
        }
        add_line(found.lines, describe(misfit, number));
        if (const std::pair place = {misfit.label, misfit.part}; std::ranges::find(places, place) == places.end())
            places.push_back(place);
    }
    found.misfits += static_cast<int>(places.size());
}

static std::string describe(const Findings& found)
{
    constexpr size_t most_lines = 8;
    std::string text;
    if (!found.lines.empty())
        text = (found.misfits == 1 ? ui_string(txt::ein_etikett_passt_nicht_ganz)
                                   : fill_in(txt::prozent_d_von_prozent_d_etiketten,
                                             {std::to_string(found.misfits), std::to_string(found.labels)})) +
               ui_list_names(found.lines, most_lines);
    if (!found.lost_pictures.empty())
        text += (text.empty() ? "" : "\n\n") + ui_string(txt::diese_dateien_wurden_nicht_gefunden) +
                ui_list_names(found.lost_pictures, most_lines);
    return text;
}

std::string prt_misfit_text(const PaperSide& page, int number)
{
    Findings found;
    look_through(found, page, number, {});
    std::string text = describe(found);
    std::ranges::replace(text, '\n', ' ');
    return text;
}

bool prt_may_print(HWND owner, const SheetPages& pages, const SheetChoice& choice)
{
    Findings found;
    {
        LongWork work(owner, txt::drucke_daten);
        for (int page = 0; page < pages.count; ++page) {
            if (!work.go_on(page, pages.count))
                return false;
            look_through(found, pages.compose(page), page, choice.on_page(page));
        }
    }
    std::erase_if(found.lost_pictures, [&](const std::string& file) { return pages.missing_files.contains(file); });
    std::string text = describe(found);
    for (const std::string& warning : pages.warnings)
        text += (text.empty() ? "" : "\n\n") + warning;
    return text.empty() || ui_message(owner, text + "\n\n" + ui_string(txt::trotzdem_drucken), txt::drucken_4100,
                                      MB_OKCANCEL | MB_ICONWARNING) == IDOK;
}
