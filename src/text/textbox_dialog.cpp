#include "text/textbox_dialog.h"

#include "support/message.h"

void text_show_textbox_dialog(HWND, const RECT*) { not_built_yet("TextBox"); }
