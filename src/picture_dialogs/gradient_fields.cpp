#include "picture_dialogs/gradient_fields.h"

#include <utility>

#include "picture/color_fields.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"

void gradient_show_fields(HWND page, bool shown, const GradientFields& fields)
{
    for (int control : {id_from_label, id_to_label, id_gradient_to, id_to_button, id_gradient_preview})
        ui_show(page, control, shown);
    const bool is_exchanged = runs_other_way(fields.button);
    const int pressed = gradient_button(fields.direction.value_or(0)) + (is_exchanged ? 3 : 0);
    for (int i = 0; i < direction_count; i++) {
        ui_show(page, id_first_direction + i, shown);
        ui_set_checked(page, id_first_direction + i, fields.direction && i == pressed);
    }
    constexpr COLORREF white = RGB(255, 255, 255);
    color_show_swatch(page, id_gradient_to, fields.to);
    Gradient preview = {fields.from.value_or(white), fields.to.value_or(white), fields.direction.value_or(0)};
    if (is_exchanged)
        std::swap(preview.first, preview.second);
    color_show_gradient(page, id_gradient_preview, preview);
}
