#include "app/commands.h"

#include "app/catalogue_commands.h"
#include "app/database_commands.h"
#include "app/exchange_commands.h"
#include "app/template_commands.h"

static constexpr Command commands[] = {
    {250, "Serienmanager.htm", "IM0801.SCM", app_manage_series, by_all | not_for_parts},
    {261, "Datenbank_erstellen.htm", "IM0802.SCM", app_create_database},
    {270, "Datenbank_öffnen.htm", "IM0803.SCM", app_open_database},
    {661, "Datensätze_anzeigen.htm", "IM080404.SCM", app_show_records},
    {662, "Datensatz_bearbeiten.htm", "IM080405.SCM", app_edit_records},
    {360, "Seriengestaltung_bearbeiten.htm", "IM080403.SCM", app_arrange_fields, by_page | by_movie | needs_table},
    {370, "Datenbank_ändern.htm", "IM080402.SCM", app_change_database, by_all | needs_table},
    {287, "Aufkleber_in_einem_Katalog_erfassen.htm", "IM11001.SCM", app_enter_into_catalogue},
    {345, "Suchen.htm", "IM11002.SCM", app_search_catalogue},
    {277, "export_katalog.htm", "IM11003.SCM", app_export_catalogue_cd},
    {305, "katalog_export_extern.htm", "IM11004.SCM", app_copy_catalogue},
    {505, "Texteingabefelder_anlegen.htm", "IM1001.SCM", app_create_input_fields},
    {302, "mvx_export.htm", "IM1002.SCM", app_export_template},
    {506, "Texteingabefelder_verwenden.htm", "IM1003.SCM", app_start_template_program},
    {304, "mvx_export_start.htm", "IM1004.SCM", app_export_template_and_start},
    {636, "export_mervask.htm", "IM1005.SCM", app_export_template_cd},
    {303, "mvx_export_extern.htm", "IM1006.SCM", app_export_template_to_folder},
    {400, "DB_drucken.htm", "ID011325.SCM", app_print_records},
    {450, "DB_drucken.htm", "ID011325.SCM", app_print_records, by_all | needs_table},
    {1290, "Datenbank_konvertieren.htm", "IM080501.SCM", app_convert_database, by_page | by_movie},
    {628, "Texteingabefelder_verwenden.htm", "IM040201.SCM"},
    {631, "Vorlage_öffnen.htm", "", nullptr, by_pointer | by_page},
    {632, "Vorlage_importieren.htm", "", nullptr, by_page},
    {633, "Vorlage_bearbeiten.htm", "IM010104.SCM", app_show_own_page},
};
const std::span<const Command> table_commands = commands;
