#pragma once
#include <windows.h>

#include <string>

#include "ui/main_window.h"

void app_register_frame_class();
HWND app_create_main_frame(HINSTANCE instance);
void app_show_main_frame(int show);

void app_show_toolbar(bool shown);
void app_show_button_states();  // of this toolbar and the open tool window
void app_rebuild_toolbar();     // after its set of buttons was changed
// The format of the open document, for the next start: "Auswahl" holds the one used last, "Start" the chosen one.
void app_store_format_choice(const char* section = "Auswahl");

// The save question before the open document is left. False = stay: the user cancelled, or saving did not succeed.
// The consequence of answering "no" stands in the question.
bool app_confirm_discard(const std::string& consequence = "");
bool app_may_use_file();  // the same before the files of labels are printed or copied
