#include "app/commands.h"
#include "doc/open_document.h"
#include "formats/zoom_steps.h"

static void set_zoom(int command)
{
    const ZoomStep step = zoom_step_of_command(command);
    g_open.view.zoom = step.divisor;
    g_open.document.zoom_percent = step.percent;
    g_document_events.layout();
}

static constexpr Command commands[] = {
    {1480, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1490, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1500, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1510, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1520, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1530, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1540, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1550, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1560, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1478, "", "", nullptr, 0},
    {1479, "", "", nullptr, 0},
    {194, "Menü_Ansicht.htm", "IM0302.SCM"},
    {309, "Bogenansicht.htm", "IM0304.SCM"},
    {299, "objektorientiertes_Menü.htm", "", nullptr, by_pointer | by_page},
    {40007, "Aktualisieren.htm", "IM0300.SCM"},
    {166, "Zur_Ordnerhilfslinie.htm", "IM040404.SCM"},
    {373, "Kartenmitte.htm", "IM0603.SCM"},
    {993, "Vorgegebene_Hilfslinien.htm", "IM0603.SCM", nullptr, by_all, 0, "Vorgegebene_bearbeiten.htm"},
};
const std::span<const Command> view_commands = commands;
