#pragma once
#include <windows.h>

// Asks for pages, direction and paper of a banner. True: a new banner is open.
bool fmt_show_banner_dialog(HWND owner);
