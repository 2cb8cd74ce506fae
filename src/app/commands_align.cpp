#include "app/commands.h"

#include "app/drawing_commands.h"
#include "app/text_commands.h"

static constexpr Command commands[] = {
    {730, "Text_zur_vertikalen_Aufklebermitte.htm", "IM050101.SCM"},
    {720, "Text_zur_horizontalen_Aufklebermitte.htm", "IM050102.SCM"},
    {420, "Text_zum_Aufkleberrand.htm", "IM050103.SCM"},
    {750, "Textblock_zur_vertikalen_Aufklebermitte.htm", "IM050104.SCM"},
    {740, "Textblock_zur_horizontalen_Aufklebermitte.htm", "IM050105.SCM"},
    {382, "Text_festsetzen.htm", "IM050106.SCM"},
    {383, "Text_lösen.htm", "IM050107.SCM"},
    {152, "Alle_Texte_lösen.htm", "IM050108.SCM"},
    {359, "Text_immer_mittig.htm", "IM050109.SCM"},
    {890, "Zeilenabstand.htm", "IM050201.SCM"},
    {269, "Absoluter_Abstand_zwischen_Texten_und_Grafiken.htm", "IM050202.SCM"},
    {660, "Texte_linksbündig_ausrichten.htm", "IM050203.SCM"},
    {670, "Texte_rechtsbündig_ausrichten.htm", "IM050204.SCM"},
    {680, "Text_auf_gleiche_Höhe_nach_oben_ausrichten.htm", "IM050205.SCM"},
    {690, "Texte_auf_gleiche_Höhe_nach_unten_ausrichten.htm", "IM050206.SCM"},
    {231, "Texte_gruppieren.htm", "IM050207.SCM"},
    {232, "Texte_Gruppierung_aufheben.htm", "IM050208.SCM"},
    {510, "Text_nach_hinten.htm", "IM050301.SCM"},
    {520, "Text_nach_vorn.htm", "IM050302.SCM"},
    {307, "Text_zur_Hilfslinie.htm", "IM050402.SCM", app_show_position},
    {282, "Drehen.htm", "IM0701.SCM", app_rotate_freely},
    {169, "Die_Gradzahl_bestimmen.htm", "IM0702.SCM"},
    {590, "Text_spiegeln.htm", "IM0703.SCM"},
    {701, "SPIEGELN_180.htm", "IM0704.SCM"},
    {710, "Arbeitsfläche_spiegeln.htm", "IM070501.SCM"},
    {621, "Arbeitsfläche_drehen.htm", "IM070502.SCM"},
    {347, "Arbeitsfläche_drehen.htm", "IM070503.SCM"},
    {348, "Arbeitsfläche_drehen.htm", "IM070504.SCM"},
    {349, "Arbeitsfläche_drehen.htm", "IM070505.SCM"},
    {418, "Arbeitsfläche_drehen.htm", "IM070506.SCM"},
    {378, "Arbeitsfläche_drehen.htm", "IM070507.SCM"},
    {377, "Arbeitsfläche_drehen.htm", "IM070508.SCM"},
    {700, "willkommen.htm", "", nullptr, by_pointer},
    {760, "willkommen.htm", "", nullptr, by_pointer | page_only_clears},
    {770, "willkommen.htm", "", nullptr, by_pointer | page_only_clears, 700},
};
const std::span<const Command> align_commands = commands;
