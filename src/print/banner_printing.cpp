#include "print/banner_printing.h"

#include <algorithm>

#include "doc/banner.h"
#include "print/adjustment_table.h"
#include "print/page_check.h"
#include "print/paper_lacks.h"
#include "print/print_job.h"
#include "print/printer_panel.h"
#include "print/sheet_drawer.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/line_width.h"
#include "support/measure.h"
#include "ui/controls/print.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

// ---- The pages

struct PageOnPaper {
    SheetView banner;  // where the whole banner would lie
    RECT part;         // what of it is printed
    int joint_px;      // from the part's beginning to that of the next page
    bool is_across;
};

// In the middle of the paper, smaller when the printer does not reach all of it
static PageOnPaper place_page(HDC dc, const Document& banner, int page, PointMm printer_offset)
{
    const bool is_across = fmt_banner_of(banner).direction == BannerDirection::across;
    const double length = fmt_banner_page_mm(banner);
    const double width = is_across ? length + banner_glued_mm : banner.format.label_width,
                 height = is_across ? banner.format.label_height : length + banner_glued_mm;

    const double dots_per_mm = GetDeviceCaps(dc, LOGPIXELSX) / 25.4;
    const double paper_width = GetDeviceCaps(dc, PHYSICALWIDTH) / dots_per_mm,
                 paper_height = GetDeviceCaps(dc, PHYSICALHEIGHT) / dots_per_mm;
    const double scale = std::min({1.0, (paper_width - 2 * std::max(printer_offset.x, 0.0)) / width,
                                   (paper_height - 2 * std::max(printer_offset.y, 0.0)) / height});
    const double px_per_mm = dots_per_mm * scale;

    const POINT corner = {rounded(((paper_width - width * scale) / 2 - printer_offset.x) * dots_per_mm),
                          rounded(((paper_height - height * scale) / 2 - printer_offset.y) * dots_per_mm)};
    const int start = rounded(page * length * px_per_mm);
    PageOnPaper place;
    place.banner.px_per_mm = px_per_mm;
    place.banner.origin = is_across ? POINT{corner.x - start, corner.y} : POINT{corner.x, corner.y - start};
    place.part = {corner.x, corner.y, corner.x + rounded(width * px_per_mm), corner.y + rounded(height * px_per_mm)};
    place.joint_px = rounded(length * px_per_mm);
    place.is_across = is_across;
    return place;
}

static void draw_joint(HDC dc, const PageOnPaper& place, int along_px)
{
    const RECT& part = place.part;
    const POINT from = place.is_across ? POINT{part.left + along_px, part.top} : POINT{part.left, part.top + along_px};
    const POINT to = place.is_across ? POINT{from.x, part.bottom} : POINT{part.right, from.y};
    const UniquePen pen(
        CreatePen(PS_SOLID, line_width_px(screen_line, units_per_mm / place.banner.px_per_mm), RGB(128, 128, 128)));
    const Selected selected(dc, pen.get());
    MoveToEx(dc, from.x, from.y, nullptr);
    LineTo(dc, to.x, to.y);
}

static void draw_page(HDC dc, Document banner, int page, PointMm printer_offset, bool cut_marks,
                      const std::function<bool()>& go_on)
{
    const PageOnPaper place = place_page(dc, banner, page, printer_offset);
    banner.format.left_offset = banner.format.top_offset = 0;
    {
        const SavedDc saved(dc);
        IntersectClipRect(dc, place.part.left, place.part.top, place.part.right, place.part.bottom);
        prt_draw_sheet(dc, banner, place.banner, {}, View::printer, go_on);
    }
    if (cut_marks && page > 0)
        draw_joint(dc, place, 0);
    if (cut_marks && page + 1 < fmt_banner_of(banner).pages)
        draw_joint(dc, place, place.joint_px);
}

static SheetFormat paper_of(const Document& banner)
{
    SheetFormat paper = banner.format;
    const bool a3 = fmt_banner_of(banner).a3;
    paper.sheet_width = a3 ? 297 : 210, paper.sheet_height = a3 ? 420 : 297;
    paper.paper_code = a3 ? DMPAPER_A3 : DMPAPER_A4;
    return paper;
}

static bool print_banners(HWND owner, const SheetPages& banners, Printer printer, int copies, bool cut_marks)
{
    prt_set_copies(printer, copies);
    Document banner = banners.compose(0).sheets.front();
    const SheetFormat paper = paper_of(banner);
    prt_set_sides(printer, paper, false);
    if (!prt_set_paper_or_tell(owner, printer, paper) || !prt_may_print(owner, prt_look_at_paper(banners), {}))
        return false;
    const PointMm offset = prt_printer_offset(printer.name, &printer.mode());
    const auto job = PrintJob::start(owner, printer);
    if (!job)
        return false;
    const int pages = fmt_banner_of(banner).pages, all = pages * banners.count;
    const auto print_page = [&](int number) {
        if (number % pages == 0)
            banner = banners.compose(number / pages).sheets.front();
        return job->add_page(
            [&](HDC dc) { draw_page(dc, banner, number % pages, offset, cut_marks, [&] { return job->go_on(); }); });
    };
    for (int number = 0; number < all && print_page(number); ++number)
        job->work().go_on(number + 1, all);
    return job->finish();
}

// ---- The dialog

struct BannerDialog {
    int copies = 1;
    bool cut_marks = true;
};

static UINT_PTR CALLBACK banner_dialog_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogLook look = {.position_key = "DruckenBannerDialog",
                                        .title = txt::drucken_4100,
                                        .help_page = "Banner.htm",
                                        .movie = "ID011324.SCM"};
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    auto& state = dialog_record<BannerDialog>(dialog);
    if (message == WM_INITDIALOG)
        ui_set_checked(dialog, id_cut_marks, state.cut_marks);
    if (message != WM_COMMAND || LOWORD(wparam) != IDOK)
        return FALSE;
    const auto copies = printer_panel_copies(dialog);
    state = {copies.value_or(1), ui_is_checked(dialog, id_cut_marks)};
    return !copies;  // the system ends the dialog unless it is told that all is done
}

bool prt_show_banner_dialog(HWND owner, const SheetPages& banners)
{
    auto printer = prt_current_printer(owner);
    BannerDialog state;
    while (printer && run_print_dialog(owner, "#2007", banner_dialog_proc, &state, *printer))
        if (print_banners(owner, banners, *printer, state.copies, state.cut_marks))
            return true;
    return false;
}
