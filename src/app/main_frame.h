#pragma once
#include <windows.h>

extern HWND g_hwnd_main;

void app_register_frame_class(HINSTANCE instance);
HWND app_create_main_frame(HINSTANCE instance);
void app_update_title();
// The save question before the open document is left. False = stay: the user cancelled, or saving did not succeed.
bool app_confirm_discard();
