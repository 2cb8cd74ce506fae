#pragma once
#include <windows.h>

#include "ui/main_window.h"

void app_register_frame_class(HINSTANCE instance);
HWND app_create_main_frame(HINSTANCE instance);
void app_show_main_frame(int show);

// Title, status bar and toolbar follow the open document. Menus look for themselves when they open.
void app_update_menus();

// The save question before the open document is left. False = stay: the user cancelled, or saving did not succeed.
// When a new document takes its place, unchanged elements are a reason to ask as well.
enum class Leaving { program, document };
bool app_confirm_discard(Leaving leaving = Leaving::program);
