#include "format_dialogs/chooser_window.h"

#include <algorithm>

#include "doc/document_operations.h"
#include "doc/open_document.h"
#include "render/sheet_contents.h"
#include "render/sheet_picture.h"
#include "support/gdi.h"
#include "support/handles.h"
#include "ui/controls/formats.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/within_reach.h"

// ---- The picture of the sheet

static RECT picture_area(const FormatChooser& chooser)
{
    constexpr int gap = 6;
    const RECT list = ui_place_of(chooser.dialog, id_formats);
    return {gap, chooser.picture_top + gap, list.left - gap, list.bottom};
}

static void draw_sheet_with_template(HDC dc, const SheetView& view)
{
    const Document& document = g_open.document;
    const int labels = static_cast<int>(document.labels.size()), parts = static_cast<int>(document.parts.size());
    for (int label = 0; label < labels; ++label)
        if (doc_is_printed(document, label))
            draw_label_contents(dc, document, label, view, View::preview);
    for (int part = 0; part < parts; ++part)
        if (!document.parts[part].empty())
            draw_part_contents(dc, document, part, view, View::preview);
}

static void paint_selection_preview(const FormatChooser& chooser, HDC dc)
{
    const RECT area = picture_area(chooser);
    FillRect(dc, &area, GetSysColorBrush(COLOR_BTNFACE));
    if (IsRectEmpty(&area) || !chooser.candidate)
        return;
    const SheetFormat& format = chooser.candidate->format;
    const SheetView view = ovl_fit_sheet(format, area);
    SheetPicture picture;
    picture.printer_margin_x = chooser.shown_margins.x;
    picture.printer_margin_y = chooser.shown_margins.y;
    ovl_draw_format_preview(dc, format, view, picture);
    if (chooser.template_shown)
        draw_sheet_with_template(dc, view);
}

static void paint(const FormatChooser& chooser)
{
    const PaintDc dc(chooser.dialog);
    const RECT area = picture_area(chooser);
    if (!RectVisible(dc, &area))
        return;
    const int width = width_of(area), height = height_of(area);
    const MemoryDc memory(dc, width, height);
    SetViewportOrgEx(memory, -area.left, -area.top, nullptr);
    paint_selection_preview(chooser, memory);
    BitBlt(dc, area.left, area.top, width, height, memory, area.left, area.top, SRCCOPY);
}

void fmt_repaint_sheet_picture(const FormatChooser& chooser)
{
    const RECT area = picture_area(chooser);
    InvalidateRect(chooser.dialog, &area, FALSE);
}

// ---- Places

// The list takes all room that the dialog gets; the templates stay at its right side.
static void lay_out(const FormatChooser& chooser)
{
    const HWND dialog = chooser.dialog;
    RECT room;
    GetClientRect(dialog, &room);
    const RECT list = ui_place_of(dialog, id_formats), button = ui_place_of(dialog, id_take_template),
               box = ui_place_of(dialog, id_templates);
    const int right = room.right - chooser.list_to_right, bottom = room.bottom - chooser.list_to_bottom;
    const int beside = room.right - chooser.templates_to_right;
    // Painted only when all have moved: the wider list would leave traces on what still lies beside it.
    MoveWindow(chooser.list.window, list.left, list.top, right - list.left, bottom - list.top, FALSE);
    MoveWindow(GetDlgItem(dialog, id_take_template), beside, button.top, width_of(button), height_of(button), FALSE);
    MoveWindow(GetDlgItem(dialog, id_templates), beside, box.top, width_of(box), bottom - box.top, FALSE);
    ui_fit_toolbar(chooser.toolbar);
    RedrawWindow(dialog, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
}

// The more of the list is seen, the better; a third of the screen stays for the label behind it.
static void grow(HWND dialog)
{
    const RECT room = ui_room_for(dialog);
    RECT now;
    GetWindowRect(dialog, &now);
    const int width = std::max(width_of(now), std::min(1100, width_of(room) - 60));
    const int height = std::max(height_of(now), height_of(room) * 5 / 9);
    SetWindowPos(dialog, nullptr, 0, 0, width, height, SWP_NOMOVE | SWP_NOZORDER);
    ui_center_window(dialog);
}

void fmt_set_up_chooser_window(FormatChooser& chooser, int last_control_above_picture)
{
    const HWND dialog = chooser.dialog;
    ui_add_size_grip(dialog);
    RECT room;
    GetClientRect(dialog, &room);
    const RECT list = ui_place_of(dialog, id_formats);
    const HWND beside = GetDlgItem(dialog, id_templates);  // where they are hidden the list takes their room
    const bool is_hidden = beside && !(GetWindowLongPtrA(beside, GWL_STYLE) & WS_VISIBLE);
    chooser.list_to_right = room.right - (is_hidden ? ui_place_of(dialog, id_templates) : list).right;
    chooser.list_to_bottom = room.bottom - list.bottom;
    chooser.templates_to_right = room.right - ui_place_of(dialog, id_templates).left;
    chooser.picture_top = ui_place_of(dialog, last_control_above_picture).bottom;
    grow(dialog);
}

std::optional<INT_PTR> fmt_chooser_window_message(const FormatChooser& chooser, UINT message, WPARAM wparam,
                                                  LPARAM lparam)
{
    switch (message) {
    case WM_PAINT:
        paint(chooser);
        return TRUE;
    case WM_SIZE:
        if (chooser.dialog && wparam != SIZE_MINIMIZED)
            lay_out(chooser);
        return TRUE;
    case WM_GETMINMAXINFO:
        reinterpret_cast<MINMAXINFO*>(lparam)->ptMinTrackSize = {560, 380};
        return TRUE;
    }
    return std::nullopt;
}
