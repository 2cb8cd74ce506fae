#include "doc/banner.h"

#include <algorithm>

#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "formats/zoom_steps.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/settings.h"
#include "support/text.h"

static SheetFormat fmt_make_banner_format(const Banner& banner, const PrinterMargins& margins)
{
    const bool is_across = banner.direction == BannerDirection::across;
    const int across = is_across ? banner.pages : 1, down = is_across ? 1 : banner.pages;
    const double page_width = (banner.a3 ? 291 : 204) - 2 * margins.x,
                 page_height = (banner.a3 ? 417 : 294) - 2 * margins.y;

    SheetFormat format;
    format.code = banner_code;
    format.name = ui_string(txt::banner_32748);
    format.group = format.category = category_banner;
    format.label_width = format.sheet_width = across * (page_width - (is_across ? banner_glued_mm : 0));
    format.label_height = format.sheet_height = down * (page_height - (is_across ? 0 : banner_glued_mm));
    format.pitch_x = across * (page_width - (is_across ? 0 : banner_glued_mm));
    format.pitch_y = format.label_height;
    format.left_offset = format.top_offset = 5;
    format.columns = format.rows = 1;
    format.orientation = is_across ? 0 : 90;
    format.hide_sheet_panel = true;
    format.zoom_command = command_whole_label;
    format.max_zoom = 200;
    return format;
}

int fmt_most_banner_pages(Banner banner)
{
    banner.pages = 1;
    const SheetFormat page = fmt_make_banner_format(banner, {});
    const double length_mm = banner.direction == BannerDirection::across ? page.label_width : page.label_height;
    return std::min(most_banner_pages, cut(INT16_MAX / mm_to_units(length_mm)));
}

Document fmt_make_banner(const Banner& banner, const PrinterMargins& margins)
{
    Document document = doc_new_on_format(fmt_make_banner_format(banner, margins), g_open.document.doc_kind);
    document.banner_kind = static_cast<int16_t>(banner.direction);
    document.banner_pages = static_cast<int16_t>(banner.pages);
    document.zoom_percent = whole_page_percent;
    return document;
}

static Banner kept_banner(int direction, int pages)
{
    const bool is_down = direction == static_cast<int>(BannerDirection::down);
    return {is_down ? BannerDirection::down : BannerDirection::across,
            std::clamp(pages, fewest_banner_pages, most_banner_pages)};
}

Banner fmt_banner_of(const Document& document)
{
    if (!document.format.is_banner())
        return {};
    const SheetFormat& format = document.format;
    Banner banner = kept_banner(document.banner_kind, document.banner_pages);
    // Files do not tell the paper, but their measures do: these pages are broader than A4.
    banner.a3 = banner.direction == BannerDirection::across ? format.label_height > 297 : format.label_width > 210;
    return banner;
}

Banner fmt_last_banner() { return kept_banner(ini_read_int("Banner", "Type"), ini_read_int("Banner", "Anzahl")); }

double fmt_banner_page_mm(const Document& document)
{
    const Banner banner = fmt_banner_of(document);
    const SheetFormat& format = document.format;
    return (banner.direction == BannerDirection::across ? format.label_width : format.label_height) / banner.pages;
}

bool fmt_set_banner_format(HWND owner, const Banner& banner)
{
    const auto margins = g_format_printer.margins(owner);
    if (!margins)
        return false;
    Document document = fmt_make_banner(banner, *margins);
    document.database = g_open.document.database;
    doc_open(std::move(document), "");
    ini_write("Banner", "Type", static_cast<int>(banner.direction));
    ini_write("Banner", "Anzahl", banner.pages);
    return true;
}
