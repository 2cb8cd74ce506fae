#include "paint/save_dialog.h"

#include "picture/picture_saving.h"
#include "strings_main.h"

bool pic_save_copy(HWND owner, const Dib& picture)
{
    static PictureSaveDialog dialog = {txt::speichern_160, "Save", 2};
    return pic_save_by_dialog(owner, picture, dialog).has_value();
}
