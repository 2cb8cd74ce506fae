#include "support/message.h"
#include "ui/help.h"

bool help_show_remote_help_dialog()
{
    not_built_yet("Hilfedateien auf diesen Rechner kopieren");
    return false;
}
