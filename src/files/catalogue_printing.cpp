#include "files/catalogue_printing.h"

#include <algorithm>

#include "files/catalogue_list.h"
#include "print/print_job.h"
#include "print/printer_panel.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "ui/controls/catalogue.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

// ---- The table. Its lines run up the sheet: x goes from row to row, y down along each. Places are pixels at 96 dpi.

constexpr int left = 47, right = 720, top = 10, bottom = 1046, first_row = 71, row_px = 24, title_edge = 1018;

namespace {
struct Column {
    const char* title;
    std::string CatalogueEntry::*text;
    int start;
};
}  // namespace
constexpr Column columns[] = {{"Bezeichnung I", &CatalogueEntry::title1, 1012},
                              {"Bezeichnung II", &CatalogueEntry::title2, 759},
                              {"Standort", &CatalogueEntry::location, 506},
                              {"zur Zeit bei:", &CatalogueEntry::lent_to, 253}};

class TablePainter {
public:
    TablePainter(HDC dc, int dpi)
        : dc_(dc),
          scale_(dpi / 96.0),
          font_(upright_font(scale_)),
          pen_(CreatePen(PS_SOLID, 2, RGB(0, 0, 0))),
          with_font_(dc, font_.get()),
          with_pen_(dc, pen_.get())
    {
        SetBkMode(dc, TRANSPARENT);
    }
    void line(int x1, int y1, int x2, int y2) const
    {
        MoveToEx(dc_, px(x1), px(y1), nullptr);
        LineTo(dc_, px(x2), px(y2));
    }
    void text(int x, int y, const std::string& text) const
    {
        TextOutA(dc_, px(x), px(y), text.c_str(), static_cast<int>(text.size()));
    }
    // Not every printer fills what lies behind turned text.
    void text_on_grey(int x, int y, const std::string& text) const
    {
        SIZE size;
        GetTextExtentPoint32A(dc_, text.c_str(), static_cast<int>(text.size()), &size);
        fill_area(dc_, {px(x), px(y) - size.cx, px(x) + size.cy, px(y)}, RGB(198, 198, 198));
        this->text(x, y, text);
    }

private:
    static UniqueFont upright_font(double scale)
    {
        LOGFONTA font = {};
        font.lfHeight = cut(-12 * scale);
        font.lfEscapement = font.lfOrientation = 900;
        font.lfWeight = FW_NORMAL;
        font.lfPitchAndFamily = VARIABLE_PITCH;
        lstrcpyA(font.lfFaceName, "Arial");
        return UniqueFont(CreateFontIndirectA(&font));
    }
    int px(int place) const { return cut(place * scale_); }

    HDC dc_;
    double scale_;
    UniqueFont font_;
    UniquePen pen_;
    Selected with_font_, with_pen_;
};

static void draw_frame(const TablePainter& table)
{
    for (const int y : {top, bottom, title_edge})
        table.line(left, y, right, y);
    for (const int x : {left, right})
        table.line(x, top, x, bottom);
    for (const Column& column : columns)
        if (column.start < columns[0].start)
            table.line(left, column.start + 6, right, column.start + 6);
}

static void draw_titles(const TablePainter& table)
{
    for (const Column& column : columns)
        table.text(left + 3, column.start, column.title);
    table.text_on_grey(30, 560, " Ordnerplan ");
}

constexpr int rows_on_page = 27;

// The rows are places in the catalogue, the device has that many pixels in an inch.
static void cat_draw_page(HDC dc, const Catalogue& catalogue, const std::vector<int>& rows, int page, bool with_lines,
                          int dpi)
{
    const SavedDc saved(dc);
    const TablePainter table(dc, dpi);
    if (with_lines)
        draw_frame(table);
    draw_titles(table);
    const int first = page * rows_on_page, count = static_cast<int>(rows.size());
    for (int row = first; row < first + rows_on_page; ++row) {
        const int x = first_row + (row - first) * row_px;
        if (with_lines)
            table.line(x, top, x, bottom);
        if (row >= count)
            return;
        char number[16];
        snprintf(number, sizeof number, "%3d", row + 1);
        table.text(x + 3, bottom - 1, number);
        for (const Column& column : columns)
            table.text(x + 3, column.start, catalogue[rows[row]].*column.text);
    }
}

static void print_table(HWND owner, const Catalogue& catalogue, const std::vector<int>& rows, Printer printer,
                        int copies, bool with_lines)
{
    SheetFormat paper;
    paper.sheet_width = 210, paper.sheet_height = 297;
    prt_set_copies(printer, copies);
    if (!prt_set_paper_or_tell(owner, printer, paper))
        return;
    const auto job = PrintJob::start(owner, printer);
    if (!job)
        return;
    const int last_page = std::max(static_cast<int>(rows.size()) - 1, 0) / rows_on_page;
    for (int page = 0; page <= last_page; ++page)
        if (!job->add_page(
                [&](HDC dc) { cat_draw_page(dc, catalogue, rows, page, with_lines, GetDeviceCaps(dc, LOGPIXELSX)); }))
            break;
    job->finish();
}

// ---- The dialog

static bool with_lines = true;  // as long as the program runs

struct PrintedCatalogue {
    const Catalogue& catalogue;
    CatalogueList list = {};
    int copies = 1;
};

static UINT_PTR CALLBACK cat_print_dialog_hook(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogLook look = {.position_key = "KatalogDruckenDialog",
                                        .title = txt::drucken_4100,
                                        .help_page = "Katalog_drucken.htm",
                                        .movie = "ID11002.SCM"};
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    auto& state = dialog_record<PrintedCatalogue>(dialog);
    if (message == WM_INITDIALOG) {
        ui_set_checked(dialog, id_with_lines, with_lines);
        cat_init_list_columns(state.list, GetDlgItem(dialog, id_list), state.catalogue);
        cat_fill_list(state.list, cat_find_entries(state.catalogue, {}));
        return FALSE;
    }
    if (message == WM_NOTIFY)
        return cat_answer_list(state.list, *reinterpret_cast<NMHDR*>(lparam));
    if (message != WM_COMMAND || LOWORD(wparam) != IDOK)
        return FALSE;
    const auto copies = printer_panel_copies(dialog);
    state.copies = copies.value_or(1);
    with_lines = ui_is_checked(dialog, id_with_lines);
    return !copies;  // the system ends the dialog unless it is told that all is done
}

void cat_show_print_dialog(HWND owner, const Catalogue& catalogue)
{
    auto printer = prt_current_printer(owner);
    PrintedCatalogue state = {catalogue};
    if (printer && run_print_dialog(owner, "#2099", cat_print_dialog_hook, &state, *printer))
        print_table(owner, catalogue, state.list.rows, *printer, state.copies, with_lines);
}
