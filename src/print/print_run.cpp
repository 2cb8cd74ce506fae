#include "print/print_run.h"

#include "print/adjustment_table.h"
#include "print/feed_adjustment.h"
#include "print/print_job.h"
#include "print/sheet_pages.h"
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

bool prt_print_document(HWND owner, const Document& document, Printer printer, const PrintOptions& options)
{
    prt_set_copies(printer, options.copies);
    if (!options.paper_from_printer && !prt_set_paper_or_tell(owner, printer, document.format, options.envelope.turned))
        return false;
    Document first = document;
    first.format = prt_fit_to_feed(document.format, prt_find_feed_adjustment(printer.name, document.format));
    const int pages = prt_count_pages(first);
    const PointMm offset = prt_printer_offset(printer.name);

    const auto job = PrintJob::start(owner, printer);
    if (!job)
        return false;
    const auto print_page = [&](int page) {
        const Document sheet = prt_compose_page(first, page);
        return job->add_page([&](HDC dc) {
            const SheetView place = prt_place_sheet(dc, sheet.format, offset, options.envelope);
            prt_draw_sheet(dc, sheet, place, options.sheet, View::printer, [&] { return job->go_on(); });
        });
    };
    for (int page = 0; page < pages && print_page(page); ++page)
        job->work().go_on(page + 1, pages);
    return job->finish();
}
