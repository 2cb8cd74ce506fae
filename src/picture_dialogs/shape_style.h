#pragma once
#include <windows.h>

#include <functional>
#include <vector>

#include "doc/open_document.h"
#include "picture/shapes.h"
#include "picture_dialogs/gradient_fields.h"
#include "ui/common_value.h"
#include "ui/controls/picture.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"

// What the line sheet, its polygon page and the width dialog share: controls for pen, fill and colours. They act at
// once on the selected shapes and polygons, or on what will be drawn next.

constexpr auto shape_style_controls = std::to_array<DialogControl>(
    {{id_content_button, 0, "BT_PALETTE"}, {id_frame_button, 0, "BT_PALETTE"}, {id_to_button, 0, "BT_PALETTE"}});

// Elements that the controls stand for; never empty.
std::vector<ElementRecord*> shape_targets();

ElementRecord shape_as_seen(const ElementRecord& target);  // what the controls tell of it

template <class Value>
auto shape_common(Value value)  // what all of them have, nothing when they differ
{
    return common_value(shape_targets(), [&](const ElementRecord& e) { return value(shape_as_seen(e)); });
}
template <class IsSo>
void shape_show_check(HWND page, int control, IsSo is_so)  // whether all, some or none of them are so
{
    ui_show_common_check(page, control, shape_targets(),
                         [&](const ElementRecord& e) { return is_so(shape_as_seen(e)); });
}

// Changes each of them as it is seen and shows the label anew.
void change_shapes(const std::function<void(ElementRecord&)>& change);

void shape_set_up_style(HWND page);
void shape_show_style(HWND page);
bool shape_change_style(HWND page, int control, int notice);  // false: the control is none of these
bool shape_draw_style_item(const DRAWITEMSTRUCT& item);       // of the pen styles
