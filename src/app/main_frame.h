#pragma once
#include <windows.h>

#include "ui/main_window.h"

void app_register_frame_class(HINSTANCE instance);
HWND app_create_main_frame(HINSTANCE instance);
void app_update_title();
// The save question before the open document is left. False = stay: the user cancelled, or saving did not succeed.
bool app_confirm_discard();
