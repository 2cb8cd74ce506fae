#include "print/page_check.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <optional>
#include <set>

#include "doc/document_operations.h"
#include "doc/named_files.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/file_errors.h"
#include "ui/long_work.h"

namespace {
struct Findings {
    int labels = 0, cut_labels = 0;
    std::map<Lack, std::vector<std::string>> lines = {};  // each once: copies of a label all say the same
    std::map<std::string, double> missing_mm = {};        // beyond the edge, by line
    std::set<std::string> texts = {};                     // that are told only until the user prints them
};
}  // namespace

static void add_line(Findings& found, Lack lack, std::string line)
{
    std::vector<std::string>& lines = found.lines[lack];
    if (std::ranges::find(lines, line) == lines.end())
        lines.push_back(std::move(line));
}

static std::string describe(const Misfit& misfit, const PaperSide& page)
{
    if (misfit.lack == Lack::column || misfit.lack == Lack::file || misfit.lack == Lack::lines ||
        misfit.lack == Lack::letters || misfit.lack == Lack::typed)
        return misfit.element;
    if (misfit.lack == Lack::label)
        return fill_in(txt::element_auf_nr, {misfit.element, std::to_string(misfit.label + 1)});
    const std::string place =
        !misfit.owner.empty()
            ? misfit.owner
            : fill_in(txt::seite_prozent_d_nr_prozent_d,
                      {std::to_string(page.number + 1), std::to_string(std::max(misfit.label, 0) + 1)});
    if (misfit.lack == Lack::record)
        return place;
    if (misfit.lack != Lack::room)
        return place + ": " + misfit.element;
    const SheetFormat& format = page.sheets.front().format;
    if (misfit.missing_mm > std::max(format.label_width, format.label_height))  // to move it would not help
        return fill_in(txt::passt_nicht_auf_den_aufkleber, {place, misfit.element});
    return fill_in(txt::ragt_ueber_den_rand,
                   {place, misfit.element, std::to_string(static_cast<int>(std::ceil(misfit.missing_mm)))});
}

static bool is_chosen(const SheetChoice& choice, const Misfit& misfit)
{
    return misfit.part >= 0 ? SheetChoice::holds(choice.parts, misfit.part)
                            : SheetChoice::holds(choice.labels, misfit.label);
}

static void look_through(Findings& found, const PaperSide& page, const SheetChoice& choice)
{
    for (const Document& sheet : page.sheets) {
        for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label)
            found.labels += choice.prints(sheet, label);
        const LabelBackground& background = sheet.background;
        if (background.kind == LabelBackground::picture && background.printed && !background.bitmap)
            add_line(found, Lack::file, background.picture_file);
    }
    std::vector<std::pair<int, int>> cut_places;
    for (const Misfit& misfit : page.misfits) {
        if (!is_chosen(choice, misfit))
            continue;
        const std::string line = describe(misfit, page);
        add_line(found, misfit.lack, line);
        found.missing_mm[line] = misfit.missing_mm;
        if (misfit.lack == Lack::letters || misfit.lack == Lack::typed || misfit.lack == Lack::gap)
            found.texts.insert(misfit.element);
        const std::pair place = {misfit.label, misfit.part};
        if (misfit.lack == Lack::room && std::ranges::find(cut_places, place) == cut_places.end())
            cut_places.push_back(place);
    }
    found.cut_labels += static_cast<int>(cut_places.size());
}

static std::string heading(const Findings& found, Lack lack)
{
    switch (lack) {
    case Lack::room:
        return found.cut_labels == 1 ? ui_string(txt::ein_etikett_passt_nicht_ganz)
                                     : fill_in(txt::prozent_d_von_prozent_d_etiketten,
                                               {std::to_string(found.cut_labels), std::to_string(found.labels)});
    case Lack::letters:
        return ui_string(txt::beim_tippen_fehlte_platz);
    case Lack::gap:
        return ui_string(txt::diese_texte_laufen_ineinander);
    case Lack::record:
        return ui_string(txt::feldnamen_statt_datensaetzen);
    case Lack::column:
        return ui_string(txt::diese_felder_gibt_es_in);
    case Lack::value:
        return ui_string(txt::datensaetze_mit_fehlern);
    case Lack::lines:
        return ui_string(txt::textbox_zu_klein);
    case Lack::barcode:
        return ui_string(txt::aus_diesen_datensaetzen_laesst_sich);
    case Lack::code:
        return ui_string(txt::datensaetze_ohne_barcode);
    case Lack::same:
        return ui_string(txt::datensaetze_mit_gleichem_barcode);
    case Lack::typed:
        return ui_string(txt::auf_allen_gleich_statt_feld);
    case Lack::bars:
        return ui_string(txt::diese_barcodes_sind_zu_schmal);
    case Lack::white:
        return ui_string(txt::diese_barcodes_brauchen_weissen_rand);
    case Lack::paper:
        return ui_string(txt::das_liegt_im_rand_des_druckers);
    case Lack::file:
        return ui_string(txt::diese_dateien_fehlen_oder_sind);
    case Lack::label:
        return ui_string(txt::datensaetze_wie_offener_aufkleber);
    }
    return "";
}

constexpr size_t most_lines = 8;

static std::string describe(const Findings& found)
{
    const auto missing = [&](const std::string& line) {
        const auto known = found.missing_mm.find(line);
        return known == found.missing_mm.end() ? 0 : known->second;
    };
    std::string text;
    for (auto [lack, lines] : found.lines) {
        std::ranges::stable_sort(lines, std::greater(), missing);  // the worst must not be among those left out
        text += (text.empty() ? "" : "\n\n") + heading(found, lack) + ui_list_names(lines, most_lines);
    }
    return text;
}

std::string prt_misfit_text(const PaperSide& page)
{
    Findings found;
    look_through(found, page, {});
    std::string text = describe(found);
    for (size_t end; (end = text.find('\n')) != std::string::npos;)
        text.replace(end, text.find_first_not_of('\n', end) - end, text[end - 1] == ':' ? " " : "; ");
    return text;
}

// Pages take what is found as they are composed.
static void look_for_files(std::vector<std::string> files)
{
    std::vector<NamedFile> named;
    for (std::string& file : files)
        named.push_back({&file});
    FileFinder().find_all(named, "");
    for (const std::string& file : files)
        if (!doc_find_file(file, "").empty())
            doc_note_found_file(file);
}

// Nothing when the user ends it.
static std::optional<Findings> look_through(HWND owner, const SheetPages& pages, const SheetChoice& choice)
{
    Findings found;
    LongWork work(owner, txt::drucke_daten, txt::druck_vorher_abgebrochen);
    for (int page = 0; page < pages.count; ++page) {
        if (!work.go_on(page, pages.count))
            return std::nullopt;
        look_through(found, pages.compose(page), choice.on_page(page));
    }
    return found;
}

bool prt_prints_anyway(HWND owner, const std::string& warning)
{
    return ui_message(owner, warning + "\n\n" + ui_string(txt::trotzdem_drucken), txt::drucken_4100,
                      MB_OKCANCEL | MB_ICONWARNING | MB_DEFBUTTON2) == IDOK;
}

// Gives the files that he does without.
static std::vector<std::string> accept_findings(Findings& found)
{
    doc_accepted_texts.merge(found.texts);
    return found.lines[Lack::file];
}

std::optional<std::vector<std::string>> prt_may_print(HWND owner, const SheetPages& pages, const SheetChoice& choice)
{
    for (;;) {
        auto found = look_through(owner, pages, choice);
        if (!found)
            return std::nullopt;
        if (found->lines.empty())
            return std::vector<std::string>();
        if (!found->lines.contains(Lack::file))
            return prt_prints_anyway(owner, describe(*found)) ? std::optional(accept_findings(*found)) : std::nullopt;
        const std::string question = describe(*found) + "\n\n" + ui_string(txt::trotzdem_drucken) + "\n" +
                                     ui_string(txt::nein_sucht_nach_den_dateien);
        const int answer =
            ui_message(owner, question, txt::drucken_4100, MB_YESNOCANCEL | MB_ICONWARNING | MB_DEFBUTTON2);
        if (answer != IDNO)
            return answer == IDCANCEL ? std::nullopt : std::optional(accept_findings(*found));
        look_for_files(found->lines[Lack::file]);
    }
}

std::vector<std::string> prt_files_gone_since(const std::vector<std::string>& missed, const PaperSide& page,
                                              const SheetChoice& choice)
{
    Findings found;
    look_through(found, page, choice);
    std::vector<std::string> gone = std::move(found.lines[Lack::file]);
    std::erase_if(gone, [&](const std::string& file) { return std::ranges::count(missed, file) > 0; });
    return gone;
}

void prt_tell_gone_files(HWND owner, const std::vector<std::string>& files)
{
    ui_error(owner, ui_string(txt::diese_dateien_fehlen_oder_sind) + ui_list_names(files, most_lines));
}
