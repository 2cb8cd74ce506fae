#include "picture/picture_loading.h"

#include "picture/picture_errors.h"
#include "strings_main.h"
#include "ui/wait_cursor.h"

Dib pic_load_file_dib(const std::string& path)
{
    const WaitCursor wait;
    LoadedPicture picture = load_picture_file(path);
    if (!picture)
        pic_show_kit_error(GetActiveWindow(), picture.error, txt::hinweis,
                           ui_string(txt::fehler_beim_lesen_der_datei) + path);
    return std::move(picture.dib);
}
