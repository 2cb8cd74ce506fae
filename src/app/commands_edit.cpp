#include "app/commands.h"
#include "doc/undo.h"

static void undo(int) { undo_step_back(); }
static void redo(int) { undo_step_forward(); }

static constexpr Command commands[] = {
    {870, "Rückgängig.htm", "IM0201.SCM", undo},
    {495, "Wiederherstellen.htm", "IM0201.SCM", redo},
    {641, "VariableKlonen.htm", "IM020300.SCM", nullptr, by_page | by_movie},
    {460, "Text_auf_aktuelle_Arbeitsfläche_kopieren.htm", "IM020302.SCM"},
    {940, "Text_auf_andere_Aufkleber_kopieren.htm", "IM020301.SCM"},
    {600, "Text_auf_ein_anderes_Format_kopieren.htm", "IM020303.SCM"},
    {230, "Text_in_die_Bibliothek_kopieren.htm", "IM041003.SCM", nullptr, by_all, 497},
    {550, "Text_in_die_Zwischenablage_kopieren.htm", "IM020305.SCM"},
    {315, "Text_löschen.htm", "IM060703.SCM"},
    {496, "Aktuelle_Arbeitsfläche_löschen.htm", "IM020402.SCM"},
    {950, "Zu_löschende_Arbeitsfläche_auswählen.htm", "IM020403.SCM"},
    {367, "Markieren.htm", "IM0205.SCM"},
    {399, "Markierung_aufheben.htm", "IM0206.SCM"},
    {235, "Arbeitsbereich_Größe_ändern.htm", "IM020701.SCM"},
    {206, "Arbeitsbereich_definieren.htm", "IM020702.SCM"},
    {205, "Arbeitsbereich_de-_aktivieren.htm", "IM020703.SCM"},
    {153, "willkommen.htm", "IM0208.SCM"},
    {630, "Texteingabe.htm", "", nullptr, by_pointer | by_page},
    {640, "willkommen.htm", "", nullptr, by_pointer | page_only_clears},
    {624, "", "", nullptr, 0},
};
const std::span<const Command> edit_commands = commands;
