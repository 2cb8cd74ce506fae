#include "app/settings.h"

#include "canvas/canvas_state.h"
#include "support/settings.h"

// "Hintergund" is how the section has always been spelled.
static constexpr SwitchRow rows[] = {
    {40062, "DemoDatei starten", "default", &g_switches.start_with_sample},
    {155, "Start", "OK", &g_switches.start_with_file},
    {388, "Start", "Format", &g_switches.start_with_format},
    {40061, "Erste Schritte", "default", &g_switches.first_steps},
    {257, "Hintergund anzeigen", "default", &g_canvas.desk_picture},
    {285, "SYMBOLLEISTE PROFI", "default", &g_switches.professional_toolbar},
    {273, "Lineal anzeigen", "default", &g_canvas.rulers},
    {312, "Bogenvorschau", "default", &g_canvas.sheet_preview},
    {1160, "Ansicht", "Hilfstext", &g_switches.help_texts},
};

const SwitchRow* app_find_switch(int command)
{
    for (const SwitchRow& row : rows)
        if (row.command == command)
            return &row;
    return nullptr;
}

void app_read_switches()
{
    for (const SwitchRow& row : rows)
        *row.value = ini_read_int(row.section, row.key, *row.value) != 0;
}

void app_set_switch(const SwitchRow& row, bool on)
{
    *row.value = on;
    ini_write(row.section, row.key, on ? 1 : 0);
}
