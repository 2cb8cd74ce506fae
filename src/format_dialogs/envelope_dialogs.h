#pragma once
#include <windows.h>

// For the envelope in use: where its address window lies, and which flap its back has.
void fmt_show_address_position_dialog(HWND owner);
void fmt_show_flap_view_dialog(HWND owner);
