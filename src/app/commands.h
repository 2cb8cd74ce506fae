#pragma once

// Runs a command of the menus, toolbars and accelerators by its number.
void app_run_command(int number);
