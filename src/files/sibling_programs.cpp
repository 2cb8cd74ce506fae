#include "files/sibling_programs.h"

#include "strings_main.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/help.h"
#include "ui/main_window.h"

static void tell_missing(const char* program, const char* help_page)
{
    ui_message(g_hwnd_main, fill_in(txt::das_programm_ist_auf_diesem, {file_stem(program)}));
    help_show_topic(g_hwnd_main, help_page);
}

std::optional<std::string> xchg_find_catalogue_program()
{
    if (file_exists(join_path(folders.program, catalogue_program)))
        return folders.program;
    tell_missing(catalogue_program, "Katalog_internet_download.htm");
    return std::nullopt;
}

// The template program enters its folder in its own settings; at first it lies where this one does.
std::string xchg_template_folder()
{
    const std::string own = ini_read("Path", "LIB", "", template_program_ini());
    if (folder_exists(own))
        return own;
    const std::string shared = ini_read("Path", "LIB");
    if (!shared.empty())
        ini_write("Path", "LIB", shared, template_program_ini());
    return shared;
}

std::optional<std::string> xchg_find_template_program()
{
    const std::string folder = xchg_template_folder();
    if (!folder.empty() && file_exists(join_path(folder, template_program)))
        return folder;
    tell_missing(template_program, "Mervask_Internet_download.htm");
    return std::nullopt;
}

void xchg_start_template_program(bool with_template)
{
    if (!with_template)
        ini_write("Datei", "Start", "0", template_program_ini());
    const auto folder = xchg_find_template_program();
    if (folder && !start_program(join_path(*folder, template_program), ""))
        help_show_topic(g_hwnd_main, "Texteingabefelder_verwenden.htm");
}
