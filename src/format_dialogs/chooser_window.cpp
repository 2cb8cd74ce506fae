#include "format_dialogs/chooser_window.h"

#include <algorithm>

#include "doc/document_operations.h"
#include "doc/open_document.h"
#include "render/sheet_contents.h"
#include "render/sheet_picture.h"
#include "support/gdi.h"
#include "ui/controls/formats.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/growing_window.h"
#include "ui/painted_control.h"
#include "ui/within_reach.h"

static void draw_template(HDC dc, const SheetView& view)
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

static void draw_candidate(HDC dc, const RECT& area, const FormatChooser& chooser)
{
    if (!chooser.candidate)
        return;
    const SheetFormat& format = chooser.candidate->format;
    const SheetView view = ovl_fit_sheet(format, area);
    ovl_draw_format_preview(dc, format, view, {.margins = chooser.shown_margins});
    if (chooser.template_shown)
        draw_template(dc, view);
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

void fmt_set_up_chooser_window(const FormatChooser& chooser)
{
    const HWND dialog = chooser.dialog, list = chooser.list.window, picture = GetDlgItem(dialog, id_format_picture);
    ui_set_painter(picture, [&chooser](HDC dc, const RECT& area) { draw_candidate(dc, area, chooser); });
    if (chooser.sheet_only) {  // the list takes the room of the templates
        const RECT place = ui_place_of(list);
        const int right = ui_place_of(dialog, id_templates).right;
        SetWindowPos(list, nullptr, 0, 0, right - place.left, height_of(place), SWP_NOMOVE | SWP_NOZORDER);
    }
    ui_let_grow(dialog, {{chooser.toolbar.window, Follow::grows, Follow::stays},
                         {picture, Follow::stays, Follow::grows},
                         {list, Follow::grows, Follow::grows},
                         {GetDlgItem(dialog, id_take_template), Follow::moves, Follow::stays},
                         {GetDlgItem(dialog, id_templates), Follow::moves, Follow::grows}});
    grow(dialog);
}
