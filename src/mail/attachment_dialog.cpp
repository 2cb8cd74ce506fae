#include <cstring>

#include "mail/postvane.h"
#include "support/paths.h"
#include "ui/choosers.h"

void io_dlg_anhang(char* path, char* file_name)
{
    FileChoice choice;
    choice.filter = "Datei (*.*)|*.*|";
    choice.name = " ";
    const auto chosen = ui_choose_open_file(GetActiveWindow(), choice);
    if (!chosen || chosen->size() >= MAX_PATH)
        return;
    strcpy(path, chosen->c_str());
    strcpy(file_name, app_get_file_name(*chosen).c_str());
}
