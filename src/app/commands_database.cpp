#include "app/commands.h"

#include "app/catalogue_commands.h"
#include "app/database_commands.h"
#include "app/exchange_commands.h"
#include "app/template_commands.h"
#include "ui/command_numbers.h"

static constexpr Command commands[] = {
    {command_manage_series, "Serienmanager.htm", "IM0801.SCM", app_manage_series, nullptr, not_for_parts},
    {command_create_database, "Datenbank_erstellen.htm", "IM0802.SCM", app_create_database},
    {command_open_database, "Datenbank_öffnen.htm", "IM0803.SCM", app_open_database},
    {command_show_records, "Datensätze_anzeigen.htm", "IM080404.SCM", app_show_records},
    {command_edit_records, "Datensatz_bearbeiten.htm", "IM080405.SCM", app_edit_records, nullptr, needs_table},
    {command_arrange_fields, "Seriengestaltung_bearbeiten.htm", "IM080403.SCM", app_arrange_fields, nullptr,
     needs_table},
    {command_change_database, "Datenbank_ändern.htm", "IM080402.SCM", app_change_database, nullptr, needs_table},
    {command_enter_into_catalogue, "Aufkleber_in_einem_Katalog_erfassen.htm", "IM11001.SCM", app_enter_into_catalogue},
    {command_search_catalogue, "Suchen.htm", "IM11002.SCM", app_search_catalogue},
    {command_export_catalogue_cd, "export_katalog.htm", "IM11003.SCM", app_export_catalogue_cd},
    {command_copy_catalogue, "katalog_export_extern.htm", "IM11004.SCM", app_copy_catalogue},
    {command_create_input_fields, "Texteingabefelder_anlegen.htm", "IM1001.SCM", app_create_input_fields},
    {command_export_template, "mvx_export.htm", "IM1002.SCM", app_export_template},
    {command_start_template_program, "Texteingabefelder_verwenden.htm", "IM1003.SCM", app_start_template_program},
    {command_export_template_and_start, "mvx_export_start.htm", "IM1004.SCM", app_export_template_and_start},
    {command_export_template_cd, "export_mervask.htm", "IM1005.SCM", app_export_template_cd},
    {command_export_template_to_folder, "mvx_export_extern.htm", "IM1006.SCM", app_export_template_to_folder},
    {command_print_records, "DB_drucken.htm", "ID011325.SCM", app_print_records},
    {command_print_records_of_table, "DB_drucken.htm", "ID011325.SCM", app_print_records, nullptr, needs_table},
    {command_convert_database, "Datenbank_konvertieren.htm", "IM080501.SCM", app_convert_database, nullptr,
     needs_table},
    {command_use_input_fields, "Texteingabefelder_verwenden.htm", "IM040201.SCM"},
    {command_open_template, "Vorlage_öffnen.htm"},
    {command_import_template, "Vorlage_importieren.htm"},
    {command_edit_template, "Vorlage_bearbeiten.htm", "IM010104.SCM", app_show_own_page},
};
const std::span<const Command> table_commands = commands;
