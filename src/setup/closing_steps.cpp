#include "setup/closing_steps.h"

#include <shellapi.h>

#include <cstdio>

#include "setup/registration.h"
#include "setup/shell_links.h"
#include "support/clock.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/settings.h"

// Further files of a medium that get links, each only when it is there. A program that is the product itself has its
// own links already.
constexpr struct LinkedFile {
    int file, title, desktop_title = 0, description = 0;
    const char* own_product = "";
} linked_files[] = {
    {setup_txt::a1_pdf, setup_txt::arbeitsbuch_zum_etiketten_und, setup_txt::arbeitsbuch,
     setup_txt::arbeitsbuch_zum_etiketten_und},
    {setup_txt::s1_pdf, setup_txt::support},
    {setup_txt::kvt_exe, setup_txt::db_konverter, setup_txt::db_konverter, setup_txt::der_datenbankkonverter_fuer_ihre,
     "Kvt"},
    {setup_txt::kvt2_exe, setup_txt::db_konverter, setup_txt::db_konverter,
     setup_txt::der_datenbankkonverter_fuer_ihre},
    {setup_txt::zor_seticon_exe, setup_txt::stilles_setup},
    {setup_txt::zor_dbuser_exe, setup_txt::benutzerverwaltung},
    {setup_txt::quorvantel_user_exe, setup_txt::quorvantel_benutzerverwaltung},
    {setup_txt::pellow_exe, setup_txt::grafik_pellow, setup_txt::grafik_pellow, setup_txt::bringen_sie_ordnung_in_ihr,
     "Pellow"},
    {setup_txt::pellow2_exe, setup_txt::grafik_pellow, setup_txt::grafik_pellow, setup_txt::bringen_sie_ordnung_in_ihr},
    {setup_txt::sarvin_exe, setup_txt::zor_sarvin, setup_txt::zor_sarvin,
     setup_txt::leichter_schreiben_sie_keinen_brief, "Sarvin"},
    {setup_txt::sarvin2_exe, setup_txt::zor_sarvin, setup_txt::zor_sarvin,
     setup_txt::leichter_schreiben_sie_keinen_brief},
};

static void link_further_files(const InstallRun& run, const std::string& group)
{
    const std::string desktop = desktop_folder();
    for (const LinkedFile& file : linked_files) {
        const std::string name = ui_string(file.file), path = run.program_folder + name;
        if (!run.carries(name) || run.product.program_name == file.own_product)
            continue;
        inst_create_shell_link(group, run.link_title(ui_string(file.title)), path);
        if (file.desktop_title)
            inst_create_shell_link(desktop, run.link_title(ui_string(file.desktop_title)), path,
                                   ui_string(file.description));
    }
}

static void create_links(InstallRun& run)
{
    const std::string group = program_group_folder(run.group_name);
    create_folders(group);
    inst_create_shell_link(group, run.link_title(run.product.display_name), run.program_file());
    link_further_files(run, group);

    run.product.display_name = run.setting("Version", "Desktop", run.product.display_name);
    inst_create_shell_link(desktop_folder(), run.link_title(run.product.display_name), run.program_file(),
                           ui_string(run.product.description_id));
}

// The drivers look for each other, so some only register when the others are there.
static void register_converter_drivers(const InstallRun& run)
{
    const std::string& folder = run.program_folder;
    if (!inst_register_dao_drivers(folder, DriverStep::register_them))
        return;
    const unsigned failed = inst_register_dao_drivers(folder, DriverStep::register_them);
    if (failed && reinterpret_cast<INT_PTR>(ShellExecuteA(nullptr, "open", (folder + "regdao.bat").c_str(), nullptr,
                                                          folder.c_str(), SW_HIDE)) <= 32)
        ui_message(run.main_window, fill_in(setup_txt::starten_sie_bitte_regdao_bat_im, {folder}),
                   ui_string(setup_txt::installation_216) + ":" + std::to_string(failed));
}

// For the programs of a medium that brings the folder for their settings
static void inst_write_program_ini(const InstallRun& run, const std::string& program)
{
    const std::string folder = with_backslash(run.program_folder + settings_folder);
    if (!run.carries(program) || !folder_exists(folder))
        return;
    const std::string ini = folder + file_stem(program) + ".ini";
    const SYSTEMTIME now = local_time();
    char today[32];
    snprintf(today, sizeof today, "%02d.%02d.%04d", now.wDay, now.wMonth, now.wYear);
    ini_write("VideoHilfe", "Path", run.setting("VideoHilfe", "INI") == "1" ? run.program_folder : "", ini);
    ini_write("ANFANG", "ANZEIGEN", 1, ini);
    ini_write("Path", "LIB", run.program_folder, ini);
    ini_write("Datum", "Setup", today, ini);
}

// What a new program folder gets. In one that is there already users and the administrator have set all that by now.
static void set_up_program_folder(const InstallRun& run, const InstallLog& log)
{
    ini_write("Path", "PRG", run.program_folder, run.network_ini());
    inst_write_program_ini(run, run.product.program_name + ".exe");
    for (const int program : {setup_txt::mervask_exe, setup_txt::kvt_exe, setup_txt::kvt2_exe, setup_txt::pellow_exe,
                              setup_txt::pellow2_exe, setup_txt::sarvin_exe, setup_txt::sarvin2_exe})
        inst_write_program_ini(run, ui_string(program));
    for (const std::string& folder : logged_new_folders(log.path()))
        if (lies_in(with_backslash(folder), run.program_folder))
            let_users_write(folder);
}

void inst_finish_install(InstallRun& run, InstallLog& log)
{
    log.complete(run.version_stamp);
    ini_write("Path", "SETUP", run.program_folder, run.program_ini());
    if (run.kind == InstallKind::first)
        set_up_program_folder(run, log);
    for (const int converter : {setup_txt::kvt_exe, setup_txt::kvt2_exe})
        if (run.carries(ui_string(converter)))
            register_converter_drivers(run);
    create_links(run);
    list_program(run.link_title(run.product.display_name), run.program_file(), run.uninstaller());
    associate_documents(run.program_file());
}
