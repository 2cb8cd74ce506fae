#include "app/settings.h"

#include "canvas/canvas_state.h"
#include "support/settings.h"
#include "ui/command_numbers.h"

// "Hintergund" is how the section has always been spelled.
static constexpr SwitchRow rows[] = {
    {command_start_with_sample, "DemoDatei starten", "default", &g_switches.start_with_sample},
    {command_start_with_file, "Start", "OK", &g_switches.start_with_file},
    {command_start_with_format, "Start", "Format", &g_switches.start_with_format},
    {command_first_steps, "Erste Schritte", "default", &g_switches.first_steps},
    {command_desk_picture, "Hintergund anzeigen", "default", &g_canvas.desk_picture},
    {command_professional_toolbar, "SYMBOLLEISTE PROFI", "default", &g_switches.professional_toolbar},
    {command_rulers, "Lineal anzeigen", "default", &g_canvas.rulers},
    {command_sheet_preview, "Bogenvorschau", "default", &g_canvas.sheet_preview},
    {command_help_texts, "Ansicht", "Hilfstext", &g_switches.help_texts},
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
