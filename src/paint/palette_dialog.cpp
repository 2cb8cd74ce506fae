#include "paint/palette_dialog.h"

#include <algorithm>

#include "support/gdi.h"
#include "ui/controls/paint_dialogs.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/painted_control.h"

constexpr int gap_px = 4;
constexpr DialogLook look = {.help_page = "Malen.htm"};

struct PaletteDialog {
    std::span<const RGBQUAD> colors;
    int chosen;
};

// Sixteen cells a row, as high as they are wide
static RECT cell_place(const RECT& grid, int index)
{
    constexpr int columns = 16;
    const int step = (width_of(grid) + gap_px) / columns;
    const LONG left = grid.left + index % columns * step, top = grid.top + index / columns * step;
    return {left, top, left + step - gap_px, top + step - gap_px};
}

static COLORREF color_of(const RGBQUAD& color) { return RGB(color.rgbRed, color.rgbGreen, color.rgbBlue); }

static void paint_cell(HDC dc, RECT place, COLORREF color, bool is_chosen)
{
    if (is_chosen) {
        RECT frame = place;
        InflateRect(&frame, gap_px / 2, gap_px / 2);
        fill_area(dc, frame, GetSysColor(COLOR_HIGHLIGHT));
    }
    fill_area(dc, place, RGB(0, 0, 0));
    InflateRect(&place, -1, -1);
    fill_area(dc, place, color);
}

static void choose(HWND dialog, int index)
{
    auto& record = dialog_record<PaletteDialog>(dialog);
    record.chosen = index;
    const RGBQUAD& color = record.colors[index];
    SetDlgItemInt(dialog, id_red, color.rgbRed, FALSE);
    SetDlgItemInt(dialog, id_green, color.rgbGreen, FALSE);
    SetDlgItemInt(dialog, id_blue, color.rgbBlue, FALSE);
    for (const int control : {id_palette_grid, id_palette_swatch})
        ui_repaint(dialog, control);
}

static RECT client_area(HWND control)
{
    RECT area;
    GetClientRect(control, &area);
    InflateRect(&area, -gap_px, -gap_px);  // for the frame of the chosen cell
    return area;
}

// A picture of few colours needs few rows: what stands below moves up.
static void fit_rows(HWND dialog, HWND grid, int colors)
{
    const RECT place = ui_place_of(grid), area = client_area(grid);
    const int spare = area.bottom - cell_place(area, colors - 1).bottom;
    for (HWND control = GetWindow(dialog, GW_CHILD); control; control = GetWindow(control, GW_HWNDNEXT)) {
        const RECT box = ui_place_of(control);
        if (box.top >= place.bottom)
            SetWindowPos(control, nullptr, box.left, box.top - spare, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
    }
    SetWindowPos(grid, nullptr, 0, 0, width_of(place), height_of(place) - spare, SWP_NOMOVE | SWP_NOZORDER);
    RECT window;
    GetWindowRect(dialog, &window);
    SetWindowPos(dialog, nullptr, 0, 0, width_of(window), height_of(window) - spare, SWP_NOMOVE | SWP_NOZORDER);
}

static void set_up(HWND dialog)
{
    const auto& record = dialog_record<PaletteDialog>(dialog);
    HWND grid = GetDlgItem(dialog, id_palette_grid);
    fit_rows(dialog, grid, static_cast<int>(record.colors.size()));
    ui_set_painter(grid, [grid, &record](HDC dc, const RECT& area) {
        for (int i = 0; i < static_cast<int>(record.colors.size()); i++)
            paint_cell(dc, cell_place(client_area(grid), i), color_of(record.colors[i]), i == record.chosen);
    });
    ui_set_painter(GetDlgItem(dialog, id_palette_swatch), [&record](HDC dc, const RECT& area) {
        paint_cell(dc, area, color_of(record.colors[record.chosen]), false);
    });
    choose(dialog, record.chosen);
}

static void choose_at_pointer(HWND dialog)
{
    HWND grid = GetDlgItem(dialog, id_palette_grid);
    POINT point;
    GetCursorPos(&point);
    ScreenToClient(grid, &point);
    for (int i = 0; i < static_cast<int>(dialog_record<PaletteDialog>(dialog).colors.size()); i++)
        if (const RECT place = cell_place(client_area(grid), i); PtInRect(&place, point))
            return choose(dialog, i);
}

static void on_command(HWND dialog, int control, int notice)
{
    if (control == id_palette_grid && (notice == STN_CLICKED || notice == STN_DBLCLK))
        choose_at_pointer(dialog);
    if (control == IDOK || control == IDCANCEL || (control == id_palette_grid && notice == STN_DBLCLK))
        EndDialog(dialog, control == IDCANCEL ? IDCANCEL : IDOK);
}

std::optional<COLORREF> pic_choose_palette_color(HWND owner, const Dib& picture, COLORREF color)
{
    const auto colors = picture.colors();
    PaletteDialog record = {colors, nearest_color(colors, GetRValue(color), GetGValue(color), GetBValue(color))};
    const bool chosen =
        run_dialog(owner, "PICTURE_PALETTE", dialog_procedure<look, set_up, on_command>, &record) == IDOK;
    return chosen ? std::optional(color_of(colors[record.chosen])) : std::nullopt;
}
