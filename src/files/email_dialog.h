#pragma once
#include <windows.h>

#include <string>

// Hands the open document, packed with all that it shows, to the user's mail program. The address is proposed.
void xchg_show_email_dialog(HWND owner, const std::string& address);
