#include "picture_dialogs/transparency_dialog.h"

#include "canvas/label_change.h"
#include "canvas/selected_elements.h"
#include "canvas/tool_mode.h"
#include "picture/color_fields.h"
#include "picture/color_sheet.h"
#include "picture/picture_preview.h"
#include "strings_main.h"
#include "support/mouse.h"
#include "ui/common_value.h"
#include "ui/controls/picture.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr DialogControl controls[] = {{id_color_button, txt::farbe_auswaehlen_32235, "BT_PALETTE"}};
constexpr DialogLook look = {.position_key = "TransparentDialog",
                             .title = txt::bild_transparent,
                             .banner = txt::transparent_40314,
                             .help_page = "Grafik_Farbe_transparent_schalten.htm",
                             .movie = "IM060803.SCM",
                             .controls = controls};

struct TransparentDialog {
    std::vector<ElementRecord*> pictures;  // the first is shown to pick a colour from
    std::optional<COLORREF> color;         // none while they have different ones
    UINT state = BST_INDETERMINATE;        // of the box
};

static bool is_transparent(const ElementRecord& picture) { return picture.has_style(style_transparent); }
static COLORREF transparent_color(const ElementRecord& picture)
{
    return is_transparent(picture) ? picture.transparent_color() : RGB(255, 255, 255);
}

static void show_color(HWND dialog, std::optional<COLORREF> color)
{
    dialog_record<TransparentDialog>(dialog).color = color;
    color_show_swatch(dialog, id_swatch, color);
}

static void set_up(HWND dialog)
{
    const TransparentDialog& record = dialog_record<TransparentDialog>(dialog);
    pic_show_preview(GetDlgItem(dialog, id_preview), record.pictures[0]->bitmap);
    if (!common_value(record.pictures, is_transparent))
        SendDlgItemMessageA(dialog, id_one_color_transparent, BM_SETSTYLE, BS_AUTO3STATE, FALSE);
    ui_show_common_check(dialog, id_one_color_transparent, record.pictures, is_transparent);
    show_color(dialog, record.color);
}

// The colour under the pointer, when it is over the picture
static std::optional<COLORREF> color_at_pointer(HWND dialog)
{
    HWND preview = GetDlgItem(dialog, id_preview);
    return pic_preview_color(preview, dialog_record<TransparentDialog>(dialog).pictures[0]->bitmap,
                             mouse_point_in(preview));
}

static void take_color(HWND dialog, std::optional<COLORREF> color)
{
    if (!color)
        return;
    show_color(dialog, color);
    ui_set_checked(dialog, id_one_color_transparent, true);
}

static void on_command(HWND dialog, int control, int)
{
    auto& record = dialog_record<TransparentDialog>(dialog);
    if (control == id_color_button)
        take_color(dialog, color_show_color_sheet(dialog, record.color));
    record.state = IsDlgButtonChecked(dialog, id_one_color_transparent);
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

static INT_PTR CALLBACK TransparentDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_LBUTTONDOWN)
        return take_color(dialog, color_at_pointer(dialog)), TRUE;
    if (message != WM_SETCURSOR || !color_at_pointer(dialog))
        return dialog_procedure<look, set_up, on_command>(dialog, message, wparam, lparam);
    SetCursor(canvas_cursor("Pipette"));
    SetWindowLongPtrA(dialog, DWLP_MSGRESULT, TRUE);
    return TRUE;
}

void pic_show_transparent_dialog(HWND owner)
{
    LabelChange change;
    TransparentDialog record;
    record.pictures = canvas_selected_elements();
    record.color = common_value(record.pictures, transparent_color);
    if (run_dialog(owner, "BILD_FARBETRANZPARENT", TransparentDialogProc, &record) != IDOK)
        return;
    for (ElementRecord* picture : record.pictures) {
        const COLORREF color = record.color.value_or(transparent_color(*picture));
        if (record.state != BST_INDETERMINATE)
            picture->set_style(style_transparent, record.state == BST_CHECKED);
        if (is_transparent(*picture))
            picture->set_transparent_color(color);
    }
    change.keep();
}
