#include "print/check_sheets.h"

#include "doc/open_document.h"
#include "print/adjustment_table.h"
#include "print/print_job.h"
#include "print/print_run.h"
#include "print/sheet_drawer.h"
#include "render/sheet_picture.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/paths.h"
#include "support/windows_version.h"
#include "ui/painting.h"

static void write_line(HDC dc, int x, int y, const std::string& text)
{
    TextOutA(dc, x, y, text.c_str(), static_cast<int>(text.size()));
}

static bool print_one_document(HWND owner, const Printer& printer,
                               std::initializer_list<std::function<void(HDC)>> pages)
{
    const auto job = PrintJob::start(owner, printer);
    if (!job)
        return false;
    for (const auto& draw : pages)
        if (!job->add_page(draw))
            break;
    return job->finish();
}

// ---- To measure the printer's offset

struct TestPage {  // all in units of 1/96 inch
    static constexpr int across = 150, down = 184, first_text = 300, text_distance = 33, font = 16;
};

static void draw_test_page(HDC dc, const Printer& printer)
{
    const double scale = GetDeviceCaps(dc, LOGPIXELSX) / 96.0;
    const auto px = [scale](int units) { return static_cast<int>(units * scale); };
    const UniquePen pen(CreatePen(PS_SOLID, 2, 0));
    const UniqueFont font = ui_create_font("Arial", -px(TestPage::font), FW_NORMAL);
    const Selected with_pen(dc, pen.get()), with_font(dc, font.get());
    MoveToEx(dc, px(TestPage::across), 0, nullptr);
    LineTo(dc, 0, 0);
    LineTo(dc, 0, px(TestPage::down));
    write_line(dc, px(TestPage::across + 2), px(1), ui_string(txt::linie_hoehenabstand));
    write_line(dc, px(1), px(TestPage::down + 2), ui_string(txt::linie_seitenabstand));

    const WindowsName windows = app_get_windows_name();
    const std::string lines[] = {
        ui_string(txt::bitte_nehmen_sie_ein_lineal_zur_hand),
        ui_string(txt::sie_den_abstand_zwischen_linie),
        ui_string(txt::tragen_sie_den_wert_in_millimetern_in),
        ui_string(txt::messen_sie_den_abstand_zwischen_linie),
        ui_string(txt::tragen_sie_diesen_wert_in_millimetern),
        ui_string(txt::achten_sie_auf_groesste),
        ui_string(txt::haben_sie_ihre_eintraege_vorgenommen),
        ui_string(txt::ihr_drucker_ist_eingestellt),
        "",
        ui_string(txt::programm) + " Quorvantel",
        "System: " + windows.name,
        ui_string(txt::drucker) + " " + printer.name,
        ui_string(txt::port) + " " + printer.port,
    };
    int y = TestPage::first_text;
    for (const std::string& line : lines)
        write_line(dc, px(1), px(y), line), y += TestPage::text_distance;
}

bool prt_print_adjust_test_page(HWND owner, Printer printer)
{
    prt_set_test_paper(printer);
    prt_set_copies(printer, 1);
    return print_one_document(owner, printer, {[&](HDC dc) { draw_test_page(dc, printer); }});
}

static void draw_arrow(HDC dc, POINT from, POINT to)  // with two heads, across or down
{
    const int head = 4, dx = from.y == to.y ? head : 0, dy = head - dx;
    MoveToEx(dc, from.x, from.y, nullptr);
    LineTo(dc, to.x, to.y);
    for (const int side : {-1, 1}) {
        MoveToEx(dc, from.x, from.y, nullptr);
        LineTo(dc, from.x + dx + side * dy, from.y + dy + side * dx);
        MoveToEx(dc, to.x, to.y, nullptr);
        LineTo(dc, to.x - dx + side * dy, to.y - dy + side * dx);
    }
}

void prt_draw_adjust_test_picture(HDC dc, const RECT& area)
{
    const SavedDc saved(dc);
    SetBkMode(dc, TRANSPARENT);
    SelectObject(dc, GetStockObject(WHITE_BRUSH));
    Rectangle(dc, area.left, area.top, area.right, area.bottom);

    const int distance = width_of(area) / 8;  // wider than on paper, to be seen
    const POINT corner = {area.left + distance, area.top + distance};
    const int across = width_of(area) / 3, down = height_of(area) / 3;
    const UniquePen black(CreatePen(PS_SOLID, 2, 0)), red(CreatePen(PS_SOLID, 1, RGB(255, 0, 0)));
    SelectObject(dc, black.get());
    MoveToEx(dc, corner.x + across, corner.y, nullptr);
    LineTo(dc, corner.x, corner.y);
    LineTo(dc, corner.x, corner.y + down);

    SelectObject(dc, red.get());
    draw_arrow(dc, {corner.x + across / 2, area.top + 1}, {corner.x + across / 2, corner.y - 2});
    draw_arrow(dc, {area.left + 1, corner.y + down / 2}, {corner.x - 2, corner.y + down / 2});

    const UniqueFont font = ui_create_font("Arial", -13, FW_NORMAL);
    SelectObject(dc, font.get());
    write_line(dc, corner.x + across + 4, corner.y - 8, ui_string(txt::linie_hoehenabstand));
    write_line(dc, corner.x, corner.y + down + 4, ui_string(txt::linie_seitenabstand));
}

// ---- To check where the labels lie

bool prt_print_adjust_control_sheet(HWND owner, const Document& document, Printer printer, PointMm offset)
{
    const SheetFormat& format = document.format;
    prt_set_copies(printer, 1);
    return prt_set_paper_or_tell(owner, printer, format) &&
           print_one_document(owner, printer, {[&](HDC dc) {
                                  const PointMm corner = prt_measured_offset(printer.name, &printer.mode(), offset);
                                  const SheetView view = prt_place_sheet(dc, format, corner);
                                  prt_print_description_line(
                                      dc, document, view,
                                      prt_description_line(document, app_get_file_name(g_open.path)));
                                  const UniquePen pen(CreatePen(PS_SOLID, 2, 0));
                                  const Selected selected(dc, pen.get());
                                  for (int label = 0; label < format.label_count(); ++label) {
                                      const RECT box = ovl_get_label_rect(view, format, label);
                                      MoveToEx(dc, box.left, box.top, nullptr);
                                      LineTo(dc, box.right, box.bottom);
                                      MoveToEx(dc, box.right, box.top, nullptr);
                                      LineTo(dc, box.left, box.bottom);
                                  }
                              }});
}

static void draw_outlines(HDC dc, const SheetFormat& format, const SheetView& view, const UiText& title)
{
    constexpr double font_mm = 4.2, title_mm = 5.3;
    const int font_px = cut(font_mm * view.px_per_mm), title_px = cut(title_mm * view.px_per_mm);
    const SavedDc saved(dc);
    const UniqueFont font = ui_create_font("Arial", -font_px, FW_NORMAL);
    SelectObject(dc, font.get());
    SelectObject(dc, GetStockObject(NULL_BRUSH));
    SetBkMode(dc, TRANSPARENT);
    write_line(dc, title_px, title_px, title.value);
    for (int label = 0; label < format.label_count(); ++label) {
        draw_label_outline(dc, format, view, label);
        RECT box = ovl_get_label_rect(view, format, label);
        DrawTextA(dc, std::to_string(label + 1).c_str(), -1, &box, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOCLIP);
    }
}

bool prt_print_check_sheet(HWND owner, const Document& document, Printer printer, const CheckSheet& sheet)
{
    prt_set_copies(printer, 1);
    const bool two_sided = prt_set_sides(printer, document.format, sheet.with_back_side);
    if (!prt_set_paper_or_tell(owner, printer, document.format))
        return false;
    const SheetFormat format = prt_fit_to_feed(
        document.format, sheet.tried ? sheet.tried : prt_find_feed_adjustment(printer.name, document.format));
    const auto front = [&](HDC dc) {
        draw_outlines(dc, format, prt_place_sheet(dc, format, prt_printer_offset(printer.name, &printer.mode())),
                      "oben links");
    };
    const auto back = [&](HDC dc) {
        SheetView view = prt_place_sheet(dc, format, prt_back_side_offset(printer.name, &printer.mode()));
        view.back_side = true;
        draw_outlines(dc, format, view, txt::oben_links_rueckseite);
    };
    if (two_sided)
        return print_one_document(owner, printer, {front, back});
    return print_one_document(owner, printer, {front}) &&
           (!sheet.with_back_side || (prt_let_turn_pile(owner) && print_one_document(owner, printer, {back})));
}
