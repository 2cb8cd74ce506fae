#pragma once

void app_show_about();

// The greeting before the main window. False: the user wants to leave.
bool app_show_start_screen();
