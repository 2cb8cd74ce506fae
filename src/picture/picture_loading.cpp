#include "picture/picture_loading.h"

#include "kits/imaging/picture_file.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/wait_cursor.h"

Dib pic_load_file_dib(const std::string& path)
{
    const WaitCursor wait;
    LoadedPicture picture = load_picture_file(path);
    if (!picture)
        ui_message(GetActiveWindow(), ui_string(txt::fehler_beim_lesen_der_datei) + path, txt::hinweis,
                   MB_OK | MB_ICONWARNING);
    return std::move(picture.dib);
}
