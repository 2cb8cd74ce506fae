#include "paint/picture_editor.h"

#include "support/message.h"

bool app_open_picture_editor(const std::string&, std::function<bool(const Dib&)>)
{
    not_built_yet("Grafikbearbeitung");
    return false;
}
