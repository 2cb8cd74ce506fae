#include "app/commands.h"

#include <windows.h>
#include <shellapi.h>

#include "app/about.h"
#include "app/command_steps.h"
#include "app/settings.h"
#include "canvas/mouse.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/settings.h"
#include "ui/command_numbers.h"
#include "ui/help.h"
#include "ui/main_window.h"

static void show_contents(int) { help_show_topic(g_hwnd_main, "willkommen.htm"); }
static void point_at_command(int) { canvas_set_tool(ToolMode::help_pointer); }
static void play_introduction(int) { help_play_intro_video(g_hwnd_main, "IM1204.SCM"); }
static void tell_about_movies(int) { help_show_video_notice(g_hwnd_main); }

static void open_document(const std::string& path, int message, int caption)
{
    if (!start_program(path, ""))
        ui_message(g_hwnd_main, message, caption);
}
static void open_support_sheet(int)
{
    open_document(folders.manual_pdf_file, txt::starten_sie_bitte_s1_pdf, txt::support);
}
static void open_manual(int) { open_document(folders.manual_file, txt::starten_sie_bitte_handbuch_doc, txt::handbuch); }

// The addresses come with the installation.
static void open_page(const char* key)
{
    const std::string kept = ini_read("Homepage", key);
    const std::string address = kept.find("://") == std::string::npos ? "http://" + kept : kept;
    if (kept.empty() || !start_program(address, ""))
        help_show_topic(g_hwnd_main, "homepage.htm");
}
static void open_home_page(int) { open_page("Seite"); }
static void open_company_page(int) { open_page("Harnok"); }

static void switch_help_texts(int command)
{
    const SwitchRow& row = *app_find_switch(command);
    app_set_switch(row, !*row.value);
    doc_show_again();
}

static constexpr Command commands[] = {
    {command_help_contents, "willkommen.htm", "IM1201.SCM", show_contents},
    {command_help_pointer, "Die_Direkthilfe.htm", "IM1202.SCM", point_at_command},
    {command_about, "info.htm", "IM1203.SCM", opens<app_show_about>},
    {command_home_page, "homepage.htm", "IM1205.SCM", open_home_page},
    {command_support, "Support.htm", "IM1206.SCM", open_support_sheet},
    {command_introduction, "Die_Videohilfe.htm", nullptr, play_introduction},
    {command_help_start, "willkommen.htm", nullptr, show_contents},
    {command_about_movies, "willkommen.htm", nullptr, tell_about_movies},
    {command_manual, "willkommen.htm", nullptr, open_manual},
    {command_company_page, "homepage.htm", "IM1205.SCM", open_company_page},
    {command_help_texts, "willkommen.htm", "IM1204.SCM", switch_help_texts},
};
const std::span<const Command> help_commands = commands;
