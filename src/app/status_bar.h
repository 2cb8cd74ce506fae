#pragma once
#include <windows.h>

#include <array>
#include <string>

#include "doc/view.h"
#include "geometry/selection_box.h"
#include "overlays/sheet_rules.h"

// The strip below the work surface: font, place, angle and format of what is being edited.
inline constexpr int status_bar_height_px = 24;

void app_register_status_bar();
HWND app_create_status_bar(HWND frame);
void app_refresh_status_bar();
void app_show_place(LabelPoint place);  // of what is being moved, until the next refresh
void app_forget_printer_offset();       // after dialogs in which the user may have changed printer or adjustment

enum StatusPanel { panel_font, panel_x, panel_y, panel_angle, panel_format, panel_count };
using StatusTexts = std::array<std::string, panel_count>;
StatusTexts app_status_texts(const Scene& scene, Selection selection, int current_element, bool typing,
                             PointMm printer_offset = {});
void app_hint_at_format_change();  // which keeps the contents: until the new label has some
std::string app_status_hint();     // beside the format: what the open label does not show; mostly empty
