#include "print/print_run.h"

#include "print/adjustment_table.h"
#include "print/feed_adjustment.h"
#include "print/page_check.h"
#include "print/print_job.h"
#include "support/measure.h"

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

bool prt_print_pages(HWND owner, const SheetPages& pages, Printer printer, const PrintOptions& options)
{
    if (!prt_may_print(owner, pages, options.sheet))
        return false;
    prt_set_copies(printer, options.copies);
    if (!pages.has_backs)
        prt_set_one_sided(printer);
    if (!options.paper_from_printer && !prt_set_paper_or_tell(owner, printer, pages.format, options.envelope.turned))
        return false;
    const SheetFormat fitted = prt_fit_to_feed(pages.format, prt_find_feed_adjustment(printer.name, pages.format));
    const PointMm front_offset = prt_printer_offset(printer.name, &printer.mode()),
                  back_offset = prt_back_side_offset(printer.name, &printer.mode());

    const auto job = PrintJob::start(owner, printer);
    if (!job)
        return false;
    const auto print_page = [&](int number) {
        PaperSide page = pages.compose(number);
        for (Document& sheet : page.sheets)
            prt_lay_onto_sheet(sheet, fitted);
        return job->add_page([&](HDC dc) {
            SheetView place = prt_place_sheet(dc, fitted, page.is_back ? back_offset : front_offset, options.envelope);
            place.back_side = page.is_back;
            place.part_shifts = prt_part_shifts(pages.format, fitted);
            prt_draw_page(dc, page, place, options.sheet, View::printer, [&] { return job->go_on(); });
        });
    };
    for (int page = 0; page < pages.count && print_page(page); ++page)
        job->work().go_on(page + 1, pages.count);
    return job->finish();
}

bool prt_print_document(HWND owner, const Document& document, Printer printer, const PrintOptions& options)
{
    return prt_print_pages(owner, prt_document_pages(document, options.sheet.description), std::move(printer), options);
}
