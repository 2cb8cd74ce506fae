#pragma once
#include <span>

// Switches that the user turns on and off in the menus and that are kept in the program's settings.
struct ProgramSwitches {
    bool start_with_sample = true;  // at most one of these three
    bool start_with_file = false;
    bool start_with_format = false;
    bool first_steps = true;
    bool professional_toolbar = false;
    bool help_texts = true;
};
inline ProgramSwitches g_switches;

struct SwitchRow {
    int command;
    const char *section, *key;
    bool* value;
};
const SwitchRow* app_find_switch(int command);  // nullptr when the command is no switch

void app_read_switches();
void app_set_switch(const SwitchRow& row, bool on);  // also in the settings file
