#include "print/print_preview.h"

#include <algorithm>

#include "print/page_check.h"
#include "print/paper_lacks.h"
#include "print/sheet_picker.h"
#include "render/sheet_picture.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/scrolling.h"
#include "ui/controls/print.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/list_rows.h"
#include "ui/questions.h"
#include "ui/quick_clicks.h"
#include "ui/within_reach.h"

constexpr int margin_px = 15;  // of the desk around the paper

enum Zoom { half, full, twice, whole_page };
constexpr double px_per_mm[] = {units_per_mm / 2, units_per_mm, 2 * units_per_mm};  // as on the work surface

struct Preview {
    SheetPages pages;
    bool offers_printing;
    SheetFormat format;
    PaperSide page = {};
    int number = 0;  // of the page
    int zoom = whole_page;
    POINT scroll = {0, 0};
    Answer prints_all = Answer::cancel;  // no: this page alone
};

// A banner has no sheet of its own.
static SheetFormat shown_format(SheetFormat format)
{
    if (format.is_banner()) {
        format.sheet_width = format.label_width, format.sheet_height = format.label_height;
        format.left_offset = format.top_offset = 0;
    }
    return format;
}

// ---- The page on the desk below the buttons

static RECT desk_area(HWND dialog)
{
    RECT desk;
    GetClientRect(dialog, &desk);
    const RECT buttons = ui_place_of(dialog, id_preview_print);
    const bool has_misfits = !ui_get_text(dialog, id_misfits).empty();
    const LONG above = has_misfits ? ui_place_of(dialog, id_misfits).bottom : buttons.bottom;
    desk.top = std::min(above + buttons.top, desk.bottom);
    return desk;
}

static SIZE paper_px(const SheetFormat& format, double scale)
{
    return {cut(format.sheet_width * scale), cut(format.sheet_height * scale)};
}

static SheetView place_paper(const Preview& preview, SIZE desk)
{
    const SheetFormat& format = preview.format;
    if (preview.zoom == whole_page)
        return ovl_fit_sheet(format, {margin_px, margin_px, desk.cx - margin_px, desk.cy - margin_px});
    SheetView view;
    view.px_per_mm = px_per_mm[preview.zoom];
    const SIZE paper = paper_px(format, view.px_per_mm);
    view.origin = {std::max((desk.cx - paper.cx) / 2, LONG{margin_px}) - preview.scroll.x,
                   margin_px - preview.scroll.y};
    return view;
}

// Red frames round the labels that lack something
static void draw_misfit_marks(HDC dc, const PaperSide& page, const SheetFormat& format, const SheetView& view)
{
    constexpr int width_px = 2;
    const UniquePen pen(CreatePen(PS_INSIDEFRAME, width_px, RGB(255, 0, 0)));
    const Selected with_pen(dc, pen.get()), hollow(dc, GetStockObject(NULL_BRUSH));
    for (const Misfit& misfit : page.misfits) {
        const RECT box = misfit.part >= 0 ? ovl_get_part_rect(view, format, misfit.part)
                                          : ovl_get_label_rect(view, format, misfit.label);
        Rectangle(dc, box.left, box.top, box.right, box.bottom);
    }
}

static void draw_desk(HDC dc, const Preview& preview, SIZE desk)
{
    const RECT area = {0, 0, desk.cx, desk.cy};
    fill_area(dc, area, RGB(192, 192, 192));
    SheetView view = place_paper(preview, desk);
    if (view.px_per_mm <= 0)
        return;
    draw_sheet_paper(dc, preview.format, view);
    view.back_side = preview.page.is_back;
    {
        const UniquePen grey(CreatePen(PS_SOLID, 1, RGB(210, 210, 210)));
        const Selected with_grey(dc, grey.get()), hollow(dc, GetStockObject(NULL_BRUSH));
        for (int label = 0; label < preview.format.label_count(); ++label)
            draw_label_outline(dc, preview.format, view, label);
    }
    prt_draw_page(dc, preview.page, view, {}, View::preview);
    draw_misfit_marks(dc, preview.page, preview.format, view);
}

static void paint(HWND dialog, const Preview& preview)
{
    const PaintDc dc(dialog);
    const RECT area = desk_area(dialog);
    const SIZE desk = {width_of(area), height_of(area)};
    if (desk.cx <= 0 || desk.cy <= 0)
        return;
    const MemoryDc memory(dc, desk.cx, desk.cy);
    draw_desk(memory, preview, desk);
    BitBlt(dc, area.left, area.top, desk.cx, desk.cy, memory, 0, 0, SRCCOPY);
}

// ---- Scrolling

static void set_scroll_bar(HWND dialog, int bar, int paper, int room, LONG& position)
{
    const int whole = paper + 2 * margin_px;
    position = std::clamp<LONG>(position, 0, std::max(whole - room, 0));
    SCROLLINFO info = {sizeof info, SIF_ALL, 0, whole - 1, static_cast<UINT>(std::max(room, 1)), position, 0};
    SetScrollInfo(dialog, bar, &info, TRUE);
}

static void lay_out(HWND dialog, Preview& preview)
{
    const RECT desk = desk_area(dialog);
    const bool scrolls = preview.zoom != whole_page;
    const SIZE paper = scrolls ? paper_px(preview.format, px_per_mm[preview.zoom]) : SIZE{0, 0};
    set_scroll_bar(dialog, SB_HORZ, paper.cx, scrolls ? width_of(desk) : INT16_MAX, preview.scroll.x);
    set_scroll_bar(dialog, SB_VERT, paper.cy, scrolls ? height_of(desk) : INT16_MAX, preview.scroll.y);
    const RECT area = desk_area(dialog);
    InvalidateRect(dialog, &area, FALSE);
}

static void scroll(HWND dialog, Preview& preview, int bar, int action)
{
    constexpr int line_px = 30;
    (bar == SB_VERT ? preview.scroll.y : preview.scroll.x) = scrolled_position(dialog, bar, action, line_px);
    lay_out(dialog, preview);
}

// ---- The window

// What the page lacks takes as many lines as it needs; the desk begins below.
static void fit_misfits(HWND dialog, Preview& preview)
{
    RECT room;
    GetClientRect(dialog, &room);
    HWND field = GetDlgItem(dialog, id_misfits);
    const RECT place = ui_place_of(field);
    const int width = room.right - 2 * place.left;
    MoveWindow(field, place.left, place.top, width, ui_height_of_text(field, ui_get_window_text(field), width), TRUE);
    lay_out(dialog, preview);
}

static void show_page(HWND dialog, Preview& preview, int number)
{
    preview.number = std::clamp(number, 0, preview.pages.count - 1);
    preview.page = preview.pages.compose(preview.number);
    for (Document& sheet : preview.page.sheets)
        prt_lay_onto_sheet(sheet, preview.format);
    ui_enable(dialog, id_preview_previous, preview.number > 0);
    ui_enable(dialog, id_preview_next, preview.number + 1 < preview.pages.count);
    ui_set_text(dialog, id_page,
                fill_in(txt::seite_prozent_d_von_prozent_d,
                        {std::to_string(preview.number + 1), std::to_string(preview.pages.count)}));
    const std::string misfits = prt_misfit_text(preview.page);
    ui_set_text(dialog, id_misfits, misfits);
    ui_show(dialog, id_misfits, !misfits.empty());
    fit_misfits(dialog, preview);
    InvalidateRect(dialog, nullptr, TRUE);  // also beside the misfits, which come and go
}

static void set_up(HWND dialog, Preview& preview)
{
    show_page(dialog, preview, 0);
    for (const char* entry : {" 50 %", "100 %", "200 %"})
        ui_add_row(GetDlgItem(dialog, id_preview_zoom), entry);
    ui_add_row(GetDlgItem(dialog, id_preview_zoom), ui_string(txt::seitengroesse));
    ui_choose_row(GetDlgItem(dialog, id_preview_zoom), preview.zoom);
    ui_enable(dialog, id_preview_zoom, !preview.format.is_banner());
    ui_show(dialog, id_preview_print, preview.offers_printing);
    ui_show(dialog, id_more_places,
            preview.offers_printing && SheetPicker(preview.page.sheets.front()).single_label() >= 0);
    for (const int control : {id_preview_next, id_preview_previous, id_page})
        ui_show(dialog, control, preview.pages.count > 1);
    for (const int control : {id_preview_next, id_preview_previous})
        ui_take_each_click(dialog, control);

    const RECT room = ui_room_for(dialog);
    MoveWindow(dialog, room.left, room.top, width_of(room), height_of(room), FALSE);
}

static Answer ask_for_all_sheets(HWND dialog, const Preview& preview)
{
    return preview.pages.count == 1
               ? Answer::yes
               : ui_ask_yes_no_cancel(dialog,
                                      fill_in(txt::alle_boegen_der_serie, {std::to_string(preview.pages.count),
                                                                           std::to_string(preview.number + 1)}),
                                      txt::drucken_4100);
}

static INT_PTR on_command(HWND dialog, Preview& preview, int control, int notice)
{
    switch (control) {
    case id_preview_zoom:
        if (notice == CBN_SELCHANGE) {
            preview.zoom = ui_chosen_row(GetDlgItem(dialog, id_preview_zoom));
            preview.scroll = {0, 0};
            lay_out(dialog, preview);
        }
        return TRUE;
    case id_preview_next:
        return show_page(dialog, preview, preview.number + 1), TRUE;
    case id_preview_previous:
        return show_page(dialog, preview, preview.number - 1), TRUE;
    case id_preview_print:
        preview.prints_all = ask_for_all_sheets(dialog, preview);
        return preview.prints_all == Answer::cancel || EndDialog(dialog, control);
    case IDOK:
    case IDCANCEL:
        return EndDialog(dialog, control);
    }
    return FALSE;
}

static INT_PTR CALLBACK preview_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogControl controls[] = {{id_preview_print, 0, "BT_DRK"}};
    static constexpr DialogLook look = {
        .help_page = "VariableDialogbox_DruckVorschau.htm", .movie = "IM011303.SCM", .controls = controls};
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    Preview& preview = dialog_record<Preview>(dialog);
    switch (message) {
    case WM_INITDIALOG:
        return set_up(dialog, preview), TRUE;
    case WM_PAINT:
        return paint(dialog, preview), TRUE;
    case WM_SIZE:
        return fit_misfits(dialog, preview), TRUE;
    case WM_VSCROLL:
    case WM_HSCROLL:
        return scroll(dialog, preview, message == WM_VSCROLL ? SB_VERT : SB_HORZ, LOWORD(wparam)), TRUE;
    case WM_MOUSEWHEEL:
        if (const int notches = wheel_notches(wparam))
            scroll(dialog, preview, SB_VERT, notches < 0 ? SB_LINEDOWN : SB_LINEUP);
        return TRUE;
    case WM_COMMAND:
        return on_command(dialog, preview, LOWORD(wparam), HIWORD(wparam));
    }
    return FALSE;
}

static Preview show(HWND owner, const SheetPages& pages, bool offers_printing)
{
    Preview preview = {prt_look_at_paper(pages), offers_printing, shown_format(pages.format)};
    run_dialog(owner, "PrtVorschau", preview_proc, &preview);
    return preview;
}

void prt_show_preview_of(HWND owner, const SheetPages& pages) { show(owner, pages, false); }

std::optional<Document> prt_show_preview(HWND owner, const Document& document, const std::string& file_name)
{
    const Preview seen = show(owner, prt_document_pages(document, prt_description_line(document, file_name)), true);
    if (seen.prints_all == Answer::cancel)
        return std::nullopt;
    return seen.prints_all == Answer::yes ? document : prt_page_alone(document, seen.number);
}
