#include "app/program_folders.h"

#include <windows.h>
#include <shlobj.h>

#include "strings_main.h"
#include "support/copy_file.h"
#include "support/folders.h"
#include "support/instance_folder.h"
#include "support/local_folder.h"
#include "support/paths.h"
#include "support/settings.h"
#include "support/text.h"
#include "ui/file_errors.h"
#include "ui/folder_dialogs.h"

static std::string current_folder()
{
    wchar_t folder[MAX_PATH] = L"";
    GetCurrentDirectoryW(std::size(folder), folder);
    return with_backslash(take_path(folder));
}

static std::string installed_folder()  // the installation leaves it in a settings file of the Windows folder
{
    char folder[MAX_PATH] = "";
    GetPrivateProfileStringA("Path", "SETUP", "c:\\zor\\zor_vrel", folder, sizeof folder, program_ini);
    return with_backslash(folder);
}

static bool has_formats(const std::string& folder)
{
    const auto found = list_folder(folder, format_database);
    return !found.empty() && found.front().size > 0;
}

std::string app_find_program_folder(const std::string& own, const std::string& installed, const std::string& current)
{
    for (const std::string& folder : {own, installed, current})
        if (!folder.empty() && has_formats(folder))
            return folder;
    return "";
}

std::string app_writable_folder(const std::string& program, const std::string& name)
{
    const std::string folder = program + name + "\\";
    if (create_folders(folder) && can_write_in(folder))
        return folder;
    return local_folder(name);
}

static void copy_entries(const std::string& from, const std::string& to, const std::string& pattern)
{
    for (const FolderEntry& entry : list_folder(from, pattern))
        if (!entry.is_folder)
            copy_file(from + entry.name, to + entry.name);
        else if (create_folders(to + entry.name))
            copy_entries(from + entry.name + "\\", to + entry.name + "\\", "*");
}

// Each user's own begins with what all have seen there so far.
std::string app_user_files_folder(const std::string& program)
{
    if (can_write_in(program))
        return program;
    const std::string own = local_folder("Eigene Dateien");
    if (list_folder(own).empty())
        for (const char* pattern :
             {"redevuve.vur", "*zor*rgb*.lib", "elemente*", "char_col", "Hilfslinien", "*Druckauftrag", "Kataloge"})
            copy_entries(program, own, pattern);
    return own;
}

bool app_find_folders(bool opens_file)
{
    const std::string own = with_backslash(app_get_folder(program_path()));
    const std::string program = app_find_program_folder(own, installed_folder(), opens_file ? "" : current_folder());
    if (program.empty())
        return false;
    SetCurrentDirectoryA(program.c_str());  // so nothing beside a label is taken for a part of the program
    folders.program = program;
    const std::string computer = computer_name();
    folders.settings =
        app_writable_folder(program, computer.empty() ? settings_folder : join_path(settings_folder, computer));
    folders.user_files = app_user_files_folder(program);
    folders.backup = local_folder("BackUp");
    folders.templates = program + "vorlagen\\";
    folders.pictures = program + "bilder";
    folders.catalogues = folders.user_files + "Kataloge";
    folders.help_file = program + "Quorvantel.chm";
    folders.first_steps_help_file = program + "E1.chm";
    folders.manual_file = program + "handbuch.doc";
    folders.manual_pdf_file = program + ui_string(txt::s1_pdf);
    folders.videos = with_backslash(ini_read("VideoHilfe", "Path", program + "videos"));
    folders.data = program;
    return true;
}

static bool ask_for_data_folder()
{
    if (!can_write_in(folders.program))
        folders.data = with_backslash(known_folder(CSIDL_PERSONAL));  // proposed, and used until the user has chosen
    return app_choose_data_folder();
}

// What the installation has set up holds until the user chooses another folder, and again when it is changed there.
void app_find_data_folder()
{
    const std::string installed = ini_read("Daten", "Path", "", folders.program + "inst.ini");
    const std::string own = ini_read("Daten", "Path"), usual = folders.program + "Ordner";
    const bool may_use_usual = can_write_in(with_backslash(usual));
    if (installed != ini_read("Daten", "Installation") && folder_exists(installed) &&
        (may_use_usual || !equal_ignoring_case(installed, usual))) {
        folders.data = installed;
        ini_write("Daten", "Installation", installed);
    } else if (!own.empty())
        folders.data = own;
    else if (may_use_usual)
        folders.data = usual;
    else if (!ask_for_data_folder())
        return;
    if (folders.data != own)
        ini_write("Daten", "Path", folders.data);
}
