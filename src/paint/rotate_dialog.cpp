#include <cmath>

#include "paint/sliders.h"
#include "paint/transform_dialogs.h"
#include "strings_main.h"
#include "ui/controls/paint_dialogs.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

// Angles are in 1/100 degree, the slider moves by tenths.

constexpr int full_turn = 36000;

static std::optional<int> typed_angle(HWND dialog)
{
    const auto degrees = ui_typed_decimal(dialog, id_rotate_angle);
    return degrees && std::abs(*degrees) <= 360 ? std::optional(static_cast<int>(std::lround(*degrees * 100)))
                                                : std::nullopt;
}

static void choose_turn(HWND dialog, int quick_angle)  // 0 = free
{
    if (quick_angle)
        ui_set_text(dialog, id_rotate_angle, std::to_string(quick_angle));
    ui_enable(dialog, id_rotate_angle, !quick_angle);
    ui_enable(dialog, id_angle_slider, !quick_angle);
}

static bool read_rotation(HWND dialog)
{
    const auto angle = typed_angle(dialog);
    if (!angle)
        return refuse_field(dialog, id_rotate_angle), false;
    const bool is_quick = !ui_is_checked(dialog, id_free);
    dialog_record<Rotation>(dialog) = {*angle % full_turn, is_quick || ui_is_checked(dialog, id_enlarge)};
    return true;
}

static INT_PTR CALLBACK RotateDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogLook look = {.title = txt::grafik_drehen, .help_page = "Drehen_-_Show.htm"};
    if (const auto result = dialog_look(dialog, look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG:
        set_up_slider(dialog, id_angle_slider, {-full_turn / 10, full_turn / 10, 10, 100});
        ui_set_decimal(dialog, id_rotate_angle, 0, 2);
        ui_set_checked(dialog, id_enlarge, true);
        ui_set_checked(dialog, id_free, true);
        ui_focus(dialog, id_rotate_angle);
        return FALSE;
    case WM_HSCROLL:
        ui_set_decimal(dialog, id_rotate_angle, slider_position(dialog, id_angle_slider) / 10.0, 2);
        return TRUE;
    case WM_COMMAND:
        switch (LOWORD(wparam)) {
        case id_rotate_angle:
            if (const auto angle = typed_angle(dialog); angle && HIWORD(wparam) == EN_CHANGE)
                set_slider(dialog, id_angle_slider, *angle / 10);
            break;
        case id_90:
            choose_turn(dialog, 90);
            break;
        case id_180:
            choose_turn(dialog, 180);
            break;
        case id_270:
            choose_turn(dialog, 270);
            break;
        case id_free:
            choose_turn(dialog, 0);
            break;
        case IDOK:
            if (!read_rotation(dialog))
                break;
            [[fallthrough]];
        case IDCANCEL:
            EndDialog(dialog, LOWORD(wparam));
        }
        return TRUE;
    }
    return FALSE;
}

std::optional<Rotation> pic_ask_rotation(HWND owner)
{
    Rotation rotation;
    const bool chosen = run_dialog(owner, "PICTURE_ROTATE", RotateDialogProc, &rotation) == IDOK;
    return chosen && rotation.angle ? std::optional(rotation) : std::nullopt;
}
