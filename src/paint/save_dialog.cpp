#include "paint/save_dialog.h"

#include "support/message.h"

bool pic_save_copy(HWND, const Dib&)
{
    not_built_yet("Speichern unter");
    return false;
}
