#include "app/commands.h"

static constexpr Command commands[] = {
    {40062, "Demo_Datei_starten.htm", "IM011210.SCM"},
    {155, "Mit_dieser_Datei_starten.htm", "IM011201.SCM"},
    {388, "Mit_diesem_Format_starten.htm", "IM011202.SCM"},
    {40061, "Erste_Schritte.htm", "IM011209.SCM"},
    {257, "Hintergrundgrafik_anzeigen.htm", "IM011204.SCM"},
    {285, "Symbolleiste.htm", "IM011203.SCM"},
    {192, "Einheit.htm", "IM011205.SCM"},
    {190, "Einheit.htm", "IM011205.SCM"},
    {193, "Einheit.htm", "IM011205.SCM"},
    {273, "Lineal.htm", "IM011206.SCM"},
    {312, "Bogenvorschau.htm", "IM011208.SCM"},
    {286, "Druckerjustierung.htm", "IM011207.SCM"},
    {1669, "CHMHilfe_remote.htm", "IM1203.SCM"},
    {1670, "Daten_Verzeichnis.htm", "IM1203.SCM"},
};
const std::span<const Command> settings_commands = commands;
