#include "formats/own_formats_dialog.h"

#include "support/message.h"

bool fmt_show_own_formats_dialog(HWND)
{
    not_built_yet("Eigene Formate");
    return false;
}
