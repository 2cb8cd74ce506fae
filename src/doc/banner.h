#pragma once
#include "doc/candidate_format.h"
#include "formats/printer_margins.h"

// A banner is one long label that is printed over several pages, which are glued together afterwards.
enum class BannerDirection { across = 1, down = 2 };  // upright pages side by side, or lying ones below each other

struct Banner {
    BannerDirection direction = BannerDirection::across;
    int pages = 2;
    bool a3 = false;
};
constexpr int fewest_banner_pages = 2, most_banner_pages = 32;
constexpr int banner_glued_mm = 4;         // of each page lies below the next one
int fmt_most_banner_pages(Banner banner);  // of this kind: places of elements do not reach further than some 8.6 m

Document fmt_make_banner(const Banner& banner, const PrinterMargins& margins);
Banner fmt_banner_of(const Document& document);  // two upright A4 pages when it is none

// The part of the banner that a page holds, millimetres along the banner
double fmt_banner_page_mm(const Document& banner);

Banner fmt_last_banner();  // as it was made last
// Replaces the open document. False: there is no printer, and the user was told.
bool fmt_set_banner_format(HWND owner, const Banner& banner);
