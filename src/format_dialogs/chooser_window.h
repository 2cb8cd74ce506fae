#pragma once
#include "format_dialogs/format_chooser.h"

// How the window of a format chooser looks: where its controls lie when it is resized, and the picture of the sheet.

void fmt_set_up_chooser_window(FormatChooser& chooser, int last_control_above_picture);
void fmt_repaint_sheet_picture(const FormatChooser& chooser);
std::optional<INT_PTR> fmt_chooser_window_message(const FormatChooser& chooser, UINT message, WPARAM wparam,
                                                  LPARAM lparam);
