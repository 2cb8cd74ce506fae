#include "doc/search_change_dialog.h"

#include "support/message.h"

bool doc_show_search_change_dialog(HWND, HWND, const std::string&)
{
    not_built_yet("Texte in gespeicherten Dateien ändern");
    return false;
}
