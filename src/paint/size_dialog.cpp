#include <algorithm>

#include "paint/sliders.h"
#include "paint/transform_dialogs.h"
#include "ui/controls/paint_dialogs.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

constexpr int longest_side = 9999;
struct Side {
    int group, field, slider;
};
constexpr Side sides[] = {{id_new_width_group, id_new_width, id_new_width_slider},
                          {id_new_height_group, id_new_height, id_new_height_slider}};  // width and height

struct PictureSizeDialog {
    int title;
    int sizes[2];               // at the start, then the chosen ones
    bool is_following = false;  // one side is being set from the other
};

static std::optional<int> typed_size(HWND dialog, const Side& side)
{
    const auto size = ui_typed_number(dialog, side.field);
    return size && *size >= 1 && *size <= longest_side ? size : std::nullopt;
}

// The other side follows when the picture is to keep its proportions.
static void size_changed(HWND dialog, int index)
{
    PictureSizeDialog& record = dialog_record<PictureSizeDialog>(dialog);
    const auto size = typed_size(dialog, sides[index]);
    if (!size)
        return;
    set_slider(dialog, sides[index].slider, *size);
    if (record.is_following || !ui_is_checked(dialog, id_keep_ratio))
        return;
    record.is_following = true;
    SetDlgItemInt(dialog, sides[1 - index].field, MulDiv(*size, record.sizes[1 - index], record.sizes[index]), FALSE);
    record.is_following = false;
}

static bool read_size(HWND dialog)
{
    int chosen[2];
    for (int i = 0; i < 2; i++) {
        const auto size = ui_read_number(dialog, sides[i].field, 1, longest_side);
        if (!size)
            return false;
        chosen[i] = *size;
    }
    std::copy_n(chosen, 2, dialog_record<PictureSizeDialog>(dialog).sizes);
    return true;
}

static INT_PTR CALLBACK ResizeDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    const PictureSizeDialog& record = dialog_record<PictureSizeDialog>(dialog);
    const DialogLook look = {.title = record.title, .help_page = "Größe_ändern_-_Show.htm"};
    if (const auto result = dialog_look(dialog, look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG:
        for (int i = 0; i < 2; i++) {
            set_up_slider(dialog, sides[i].slider, {1, longest_side, 10, 100});
            ui_attach_numeric_edit(dialog, sides[i].field, {.most_characters = 4});
            SetDlgItemInt(dialog, sides[i].field, record.sizes[i], FALSE);
        }
        ui_set_checked(dialog, id_keep_ratio, true);
        return TRUE;
    case WM_HSCROLL:
        for (const Side& side : sides)
            if (reinterpret_cast<HWND>(lparam) == GetDlgItem(dialog, side.slider))
                SetDlgItemInt(dialog, side.field, slider_position(dialog, side.slider), FALSE);
        return TRUE;
    case WM_COMMAND:
        for (int i = 0; i < 2; i++)
            if (LOWORD(wparam) == sides[i].field && HIWORD(wparam) == EN_CHANGE)
                size_changed(dialog, i);
        if (LOWORD(wparam) == id_keep_ratio)
            size_changed(dialog, 0);
        else if (LOWORD(wparam) == IDCANCEL || (LOWORD(wparam) == IDOK && read_size(dialog)))
            EndDialog(dialog, LOWORD(wparam));
        return TRUE;
    }
    return FALSE;
}

std::optional<SIZE> pic_ask_size(HWND owner, int title, SIZE size)
{
    PictureSizeDialog record = {title, {size.cx, size.cy}};
    if (run_dialog(owner, "PICTURE_SIZE", ResizeDialogProc, &record) != IDOK)
        return std::nullopt;
    return SIZE{record.sizes[0], record.sizes[1]};
}
