#include "picture_dialogs/transparency_dialog.h"

#include <algorithm>

#include "canvas/tool_mode.h"
#include "doc/live_change.h"
#include "picture/color_fields.h"
#include "picture/color_sheet.h"
#include "picture/picture_preview.h"
#include "strings_main.h"
#include "support/mouse.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

constexpr int id_transparent = 100, id_swatch = 111, id_color_button = 123, id_preview = 2000;

constexpr DialogControl controls[] = {{id_color_button, 0, txt::farbe_auswaehlen_32235, "BT_PALETTE"}};
constexpr DialogLook look = {.position_key = "TransparentDialog",
                             .title = txt::bild_transparent,
                             .banner = txt::transparent_40314,
                             .help_page = "Grafik_Farbe_transparent_schalten.htm",
                             .movie = "IM060803.SCM",
                             .controls = controls};

struct TransparentDialog {
    Dib picture;  // shown to pick a colour from
    COLORREF color = RGB(255, 255, 255);
    bool is_on = false;
};

static void show_color(HWND dialog, COLORREF color)
{
    dialog_record<TransparentDialog>(dialog).color = color;
    color_show_swatch(dialog, id_swatch, color);
}

static void set_up(HWND dialog)
{
    const TransparentDialog& record = dialog_record<TransparentDialog>(dialog);
    pic_show_preview(GetDlgItem(dialog, id_preview), record.picture);
    ui_set_checked(dialog, id_transparent, record.is_on);
    show_color(dialog, record.color);
}

// The colour under the pointer, when it is over the picture
static std::optional<COLORREF> color_at_pointer(HWND dialog)
{
    HWND preview = GetDlgItem(dialog, id_preview);
    const Dib& picture = dialog_record<TransparentDialog>(dialog).picture;
    const auto pixel = pic_preview_pixel(preview, picture, mouse_point_in(preview));
    return pixel ? std::optional(picture.color(pixel->x, pixel->y)) : std::nullopt;
}

static void choose_color(HWND dialog)
{
    if (const auto color = color_show_color_sheet(dialog, dialog_record<TransparentDialog>(dialog).color))
        show_color(dialog, *color);
}

static INT_PTR CALLBACK TransparentDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (const auto result = dialog_look(dialog, look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG:
        return set_up(dialog), TRUE;
    case WM_SETCURSOR:
        if (!color_at_pointer(dialog))
            return FALSE;
        SetCursor(canvas_cursor("Pipette"));
        SetWindowLongPtrA(dialog, DWLP_MSGRESULT, TRUE);
        return TRUE;
    case WM_LBUTTONDOWN:
        if (const auto color = color_at_pointer(dialog)) {
            show_color(dialog, *color);
            ui_set_checked(dialog, id_transparent, true);
        }
        return TRUE;
    case WM_COMMAND:
        if (LOWORD(wparam) == id_color_button)
            choose_color(dialog);
        dialog_record<TransparentDialog>(dialog).is_on = ui_is_checked(dialog, id_transparent);
        if (LOWORD(wparam) == IDOK || LOWORD(wparam) == IDCANCEL)
            EndDialog(dialog, LOWORD(wparam));
        return TRUE;
    }
    return FALSE;
}

void pic_show_transparent_dialog(HWND owner)
{
    Elements& elements = g_open.document.elements();
    const auto first = std::ranges::find_if(g_open.selection, [&](int index) { return elements[index].has_picture(); });
    if (first == g_open.selection.end()) {
        MessageBeep(MB_ICONASTERISK);
        return;
    }
    const ElementRecord& shown = elements[*first];
    TransparentDialog record = {.picture = shown.bitmap};
    record.is_on = shown.has_style(style_transparent);
    if (record.is_on)
        record.color = shown.color2;
    if (run_dialog(owner, "BILD_FARBETRANZPARENT", TransparentDialogProc, &record) != IDOK)
        return;
    LiveChange change;
    for (int index : g_open.selection) {
        elements[index].set_style(style_transparent, record.is_on);
        if (record.is_on && elements[index].has_picture())
            elements[index].color2 = record.color;
    }
    change.keep();
    g_document_events.repaint();
}
