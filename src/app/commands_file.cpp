#include "app/commands.h"
#include "app/main_frame.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "ui/choosers.h"

static constexpr const char* label_files = "Etiketten (*.ds*)|*.ds*|";

static void open_label_file(int)
{
    FileChoice choice;
    choice.filter = label_files;
    if (app_confirm_discard())
        if (auto path = ui_choose_open_file(g_hwnd_main, choice))
            doc_load_file(*path);
}

static void save_label_file(int)
{
    FileChoice choice;
    choice.filter = label_files;
    choice.extension = g_open.sheet_view ? "ds" : "ds1";
    std::string path = g_open.path;
    if (path.empty())
        path = ui_choose_save_file(g_hwnd_main, choice).value_or("");
    if (path.empty() || !doc_save_file(path))
        return;
    g_open.path = path;
    g_open.modified = false;
    app_update_menus();
}

static void leave_program(int) { SendMessageA(g_hwnd_main, WM_CLOSE, 0, 0); }

static constexpr Command commands[] = {
    {260, "Formatauswahl.htm", "IM010101.SCM"},
    {210, "Banner.htm", "IM010104.SCM"},
    {255, "Eigenes_Format_auswählen.htm", "IM010101.SCM"},
    {147, "Datei_neu.htm", "IM0102.SCM"},
    {445, "Beschreibungsdaten.htm", "IM01017.SCM"},
    {289, "Datei_öffnen.htm", "IM0103.SCM", open_label_file},
    {288, "Datei_speichern.htm", "IM0104.SCM", save_label_file},
    {161, "Datei_suchen.htm", "IM0105.SCM", nullptr, by_page | by_movie},
    {639, "Change_Jahrgang.htm", "IM010502.SCM", nullptr, by_page | by_movie},
    {284, "gespeichertes_Format_nachträglich_wechseln.htm", "IM0106.SCM"},
    {1581, "VariableDialogbox_ALLImport.htm", "IM0117.SCM", nullptr, by_page | by_movie},
    {1582, "VariableDialogbox_ALLExport.htm", "IM0118.SCM", nullptr, by_page | by_movie},
    {448, "Datei_per_E-Mail_versenden.htm", "IM0110.SCM", nullptr, by_page | by_movie},
    {642, "Datei_per_E-Mail_versenden.htm", "IM0110.SCM", nullptr, by_page | by_movie},
    {196, "Datei_kopieren.htm", "IM0109.SCM"},
    {220, "Datei_löschen.htm", "IM0111.SCM"},
    {1588, "VariableDialogbox_DruckVorschau.htm", "IM011303.SCM", nullptr, by_page | by_movie},
    {258, "Druckbogen_-_individuell_zusammenstellen.htm", "IM011301.SCM"},
    {650, "Druckbogen_-_Gesamtbogen_gestalten.htm", "IM011302.SCM", nullptr, by_pointer | by_movie | pointer_stays},
    {654, "Druckauftrag.htm", "IM0119.SCM"},
    {657, "Datenbank_Druckauftrag.htm", "IM0119.SCM"},
    {200, "Beenden.htm", "IM0115.SCM", leave_program},
    {150, "Datei_öffnen.htm", "IM0103.SCM", nullptr, by_page | by_movie},
    {216, "Datei_öffnen.htm", "IM0103.SCM", nullptr, by_page | by_movie},
    {167, "VariableDialogbox___Vorlage_laden.htm", "IM0120.SCM", nullptr, by_page | by_movie},
    {217, "VariableDialogbox___Vorlage_laden.htm", "IM0120.SCM", nullptr, by_page | by_movie},
    {160, "Datei_speichern.htm", "IM0104.SCM"},
    {168, "VariableDialogbox___Vorlage_speichern.htm", "IM0121.SCM", nullptr, by_page | by_movie},
    {170, "Datei_speichern.htm", "IM0104.SCM"},
    {171, "Vorhandenes_Design_wählen.htm", "IM010104.SCM"},
    {291, "Datei_speichern.htm", "IM0104.SCM"},
    {292, "Datei_speichern.htm", "IM0104.SCM"},
    {293, "Datei_speichern.htm", "IM0104.SCM"},
    {294, "Datei_speichern.htm", "IM0104.SCM"},
    {295, "Datei_öffnen.htm", "IM0103.SCM"},
    {296, "Datei_öffnen.htm", "IM0103.SCM"},
    {297, "Datei_öffnen.htm", "IM0103.SCM"},
    {298, "Datei_öffnen.htm", "IM0103.SCM"},
    {9001, "Verlauf.htm", "IM0116.SCM"},
    {9002, "Verlauf.htm", "IM0116.SCM"},
    {9003, "Verlauf.htm", "IM0116.SCM"},
    {9004, "Verlauf.htm", "IM0116.SCM"},
    {9005, "Verlauf.htm", "IM0116.SCM"},
    {9006, "Verlauf.htm", "IM0116.SCM"},
    {9007, "Verlauf.htm", "IM0116.SCM"},
    {9008, "Verlauf.htm", "IM0116.SCM"},
    {9009, "Verlauf.htm", "IM0116.SCM"},
    {9010, "Verlauf.htm", "IM0116.SCM"},
};
const std::span<const Command> file_commands = commands;
