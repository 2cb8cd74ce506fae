#include "support/message.h"
#include "ui/help.h"

void help_attach_toolbar_movies(HWND) {}
