#pragma once
#include "format_dialogs/format_chooser.h"

// How the window of a format chooser looks: the picture of the sheet, and what grows with the window.
void fmt_set_up_chooser_window(const FormatChooser& chooser);
