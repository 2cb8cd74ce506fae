#include "print/print_run.h"

#include "print/adjustment_table.h"
#include "print/begun_sheet.h"
#include "print/feed_adjustment.h"
#include "print/page_check.h"
#include "print/paper_lacks.h"
#include "print/print_job.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/message.h"
#include "ui/questions.h"

SheetView prt_place_sheet(HDC dc, const SheetFormat& format, PointMm printer_offset, const EnvelopeFeed& envelope)
{
    SheetView sheet;
    sheet.px_per_mm = GetDeviceCaps(dc, LOGPIXELSX) / 25.4;
    sheet.orientation = envelope.turned ? 90 : 0;
    const double paper_mm = GetDeviceCaps(dc, PHYSICALWIDTH) / sheet.px_per_mm;
    const double spare_mm = std::max(paper_mm - (envelope.turned ? format.sheet_height : format.sheet_width), 0.0);
    const double beside_mm = envelope.placement == SheetPlacement::right     ? spare_mm
                             : envelope.placement == SheetPlacement::centred ? spare_mm / 2
                                                                             : 0;
    sheet.origin = {rounded((beside_mm - printer_offset.x) * sheet.px_per_mm),
                    rounded(-printer_offset.y * sheet.px_per_mm)};
    return sheet;
}

// Where the pages of a job lie on their paper
struct JobPaper {
    SheetFormat format, fitted;  // fitted: as the printer feeds it
    PointMm front_offset, back_offset;
    EnvelopeFeed envelope;

    JobPaper(const SheetFormat& sheet, const Printer& printer, const EnvelopeFeed& feed)
        : format(sheet),
          fitted(prt_fit_to_feed(sheet, prt_find_feed_adjustment(printer.name, sheet))),
          front_offset(prt_printer_offset(printer.name, &printer.mode())),
          back_offset(prt_back_side_offset(printer.name, &printer.mode())),
          envelope(feed)
    {
    }
    SheetView place(HDC dc, const PaperSide& page) const
    {
        SheetView view = prt_place_sheet(dc, fitted, page.is_back ? back_offset : front_offset, envelope);
        view.back_side = page.is_back;
        view.part_shifts = prt_part_shifts(format, fitted);
        return view;
    }
};

struct PagesOfJob {
    int first = 0, step = 1;
};

static bool print_job(HWND owner, const SheetPages& pages, const Printer& printer, const PrintOptions& options,
                      const std::vector<std::string>& missed_files, PagesOfJob part = {})
{
    const JobPaper paper(pages.format, printer, options.envelope);
    auto job = PrintJob::start(owner, printer, options.job_name);
    if (!job)
        return false;
    std::vector<std::string> gone_files;
    int begun_places = prt_begun_places(pages.format);
    const auto print_page = [&](int number) {
        PaperSide page = pages.compose(number);
        gone_files = prt_files_gone_since(missed_files, page, options.sheet.on_page(number));
        if (!gone_files.empty())
            return false;
        if (!page.is_back)
            begun_places = prt_begun_places_after(page, options.sheet.on_page(number), begun_places);
        for (Document& sheet : page.sheets)
            prt_lay_onto_sheet(sheet, paper.fitted);
        return job->add_page([&](HDC dc) {
            prt_draw_page(dc, page, paper.place(dc, page), options.sheet.on_page(number), View::printer,
                          [&] { return job->go_on(); });
        });
    };
    const int sides = pages.has_backs ? 2 : 1;  // users count sheets, also to print later what is missing
    int printed = 0;
    for (int page = part.first; page < pages.count && print_page(page); page += part.step)
        job->work().go_on(++printed * part.step / sides, pages.count / sides);
    if (!gone_files.empty()) {
        job.reset();
        prt_tell_gone_files(owner, gone_files);
        return false;
    }
    if (!job->finish())
        return false;
    prt_note_begun_sheet(pages.format, begun_places);
    return true;
}

bool prt_let_turn_pile(HWND owner)
{
    return ui_message(owner, txt::wenden_sie_den_stapel, txt::drucken_4100, MB_OKCANCEL | MB_ICONINFORMATION) == IDOK;
}

// For printers that print one side alone
static bool print_turned_pile(HWND owner, const SheetPages& pages, const Printer& printer, const PrintOptions& options,
                              const std::vector<std::string>& missed_files)
{
    const Answer turns_pile = ui_ask_yes_no_cancel(owner, txt::dieser_drucker_druckt_nicht, txt::drucken_4100);
    if (turns_pile != Answer::yes)
        return turns_pile == Answer::no && print_job(owner, pages, printer, options, missed_files);
    if (!print_job(owner, pages, printer, options, missed_files, {.first = 0, .step = 2}))
        return false;
    // Without their backs the fronts would be waste: only he ends it.
    do {
        if (prt_let_turn_pile(owner))
            print_job(owner, pages, printer, options, missed_files, {.first = 1, .step = 2});
    } while (!ui_ask_yes_no(owner, txt::rueckseiten_gelungen, txt::drucken_4100));
    return true;
}

static bool set_paper(HWND owner, Printer& printer, const SheetFormat& format, const PrintOptions& options)
{
    const bool turned = options.envelope.turned;
    if (!options.paper_from_printer)
        return prt_set_paper_or_tell(owner, printer, format, turned);
    return prt_is_large_enough(printer, format, turned) ||
           prt_prints_anyway(owner, ui_string(txt::papier_des_druckers_zu_klein));
}

static std::optional<std::vector<std::string>> may_print(HWND owner, const SheetPages& pages, const Printer& printer,
                                                         const PrintOptions& options)
{
    const UniqueDc dc(CreateICA("WINSPOOL", printer.name.c_str(), nullptr, &printer.mode()));
    if (!dc)
        return prt_may_print(owner, pages, options.sheet);
    if (!prt_is_large_enough(printer, pages.format, options.envelope.turned))  // the user has just said that he knows
        return prt_may_print(owner, prt_look_at_paper(pages), options.sheet);
    const JobPaper paper(pages.format, printer, options.envelope);
    const SIZE printed_px = {GetDeviceCaps(dc.get(), HORZRES), GetDeviceCaps(dc.get(), VERTRES)};
    const auto find_paper = [&](const PaperSide& page) {
        return PrinterPaper{paper.fitted, paper.place(dc.get(), page), printed_px, options.sheet.filled_in_only};
    };
    return prt_may_print(owner, prt_look_at_paper(pages, find_paper), options.sheet);
}

bool prt_print_pages(HWND owner, const SheetPages& pages, Printer printer, const PrintOptions& options)
{
    prt_set_copies(printer, options.copies);
    const bool two_sided = prt_set_sides(printer, pages.format, pages.has_backs);
    if (!set_paper(owner, printer, pages.format, options))
        return false;
    const auto missed_files = may_print(owner, pages, printer, options);
    if (!missed_files)
        return false;
    return pages.has_backs && !two_sided ? print_turned_pile(owner, pages, printer, options, *missed_files)
                                         : print_job(owner, pages, printer, options, *missed_files);
}
