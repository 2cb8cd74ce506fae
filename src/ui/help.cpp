#include "ui/help.h"

#include <htmlhelp.h>
#include <shellapi.h>

#include <utility>

#include "strings_main.h"
#include "support/clock.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

// ---- Pages

static void open_in_viewer(HWND owner, const std::string& help_file, const std::string& page)
{
    using HtmlHelpFunction = HWND(WINAPI*)(HWND, LPCSTR, UINT, DWORD_PTR);
    static const HMODULE viewer = LoadLibraryA("hhctrl.ocx");  // stays: its windows outlive this call
    const auto show = reinterpret_cast<HtmlHelpFunction>(viewer ? GetProcAddress(viewer, "HtmlHelpA") : nullptr);
    if (show)
        show(owner, help_file.c_str(), HH_DISPLAY_TOPIC, reinterpret_cast<DWORD_PTR>(page.c_str()));
}
void (*open_help_page)(HWND, const std::string&, const std::string&) = open_in_viewer;

// The viewer refuses pages on file servers, so a program started from one takes a copy on this computer.
static std::string readable_help_file(const std::string& help_file)
{
    if (!folders.program.starts_with('\\'))
        return help_file;
    std::string folder = ini_read("CHM", "Path");
    if (folder.empty() && help_show_remote_help_dialog())
        folder = ini_read("CHM", "Path");
    return folder.empty() ? "" : join_path(folder, app_get_file_name(help_file));
}

// Keys and clicks that came while the page opened: a second F1 must not open it again.
static void forget_waiting_input()
{
    MSG message;
    while (PeekMessageA(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE) ||
           PeekMessageA(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, PM_REMOVE)) {
    }
}

void help_show_topic(HWND owner, const char* page, const std::string& help_file)
{
    constexpr uint64_t pause_ms = 1900;
    static uint64_t last_shown_ms = 0;  // 0 = none in this run

    const std::string& wanted = help_file.empty() ? folders.help_file : help_file;
    const std::string readable = readable_help_file(wanted);
    if (readable.empty())
        return;
    if (!file_exists(readable)) {
        ui_message(owner, fill_in(txt::die_datei_prozent_s_ist_nicht, {wanted}));
        return;
    }
    if (last_shown_ms && clock_ms() - last_shown_ms < pause_ms)
        return forget_waiting_input();
    open_help_page(owner, readable, page);
    last_shown_ms = clock_ms();
    SetFocus(owner);
}

bool help_wanted() { return std::exchange(help_request.page, false); }

// ---- Movies

constexpr const char* player = "scplayer.exe";
constexpr const char* movie_help = "Die_Videohilfe.htm";

static bool start_with_shell(const std::string& program, const std::string& arguments)
{
    return reinterpret_cast<INT_PTR>(
               ShellExecuteA(nullptr, "open", program.c_str(), arguments.c_str(), nullptr, SW_SHOWNORMAL)) > 32;
}
bool (*start_program)(const std::string&, const std::string&) = start_with_shell;

bool help_has_movies() { return !ini_read("VideoHilfe", "Path").empty(); }

static bool has_movie(HWND owner, const std::string& movie)
{
    if (file_exists(folders.videos + movie))
        return true;
    ui_error(owner, fill_in(txt::die_datei_prozent_s_ist_nicht, {movie}));
    return false;
}

static void start_player(HWND owner, const std::string& movie)
{
    if (!start_program(folders.videos + player, "\"" + folders.videos + movie + "\" /H /S /C"))
        help_show_topic(owner, movie_help);
}

// ---- Question for the movie folder

constexpr int id_prompt = 100, id_folder_label = 101, id_folder = 300, id_browse = 200;

static constexpr DialogControl folder_controls[] = {{id_folder_label, txt::verzeichnis_7900},
                                                    {id_browse, txt::durchsuchen_32758}};
static constexpr DialogLook folder_look = {
    .title = txt::video_hilfe, .help_page = movie_help, .controls = folder_controls};

static void take_movie_folder(const std::string& folder)
{
    ini_write("VideoHilfe", "Path", folder);
    folders.videos = with_backslash(folder);
}

void help_browse_video_folder(HWND dialog)
{
    if (const auto folder = ui_choose_folder(dialog, ui_get_text(dialog, id_folder))) {
        ui_set_text(dialog, id_folder, *folder);
        take_movie_folder(*folder);
    }
}

static INT_PTR CALLBACK video_folder_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, folder_look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        ui_set_text(dialog, id_folder, folders.videos);
        ui_center_window(dialog);
        return TRUE;
    }
    if (message != WM_COMMAND)
        return FALSE;

    switch (LOWORD(wparam)) {
    case IDOK:
        take_movie_folder(ui_get_text(dialog, id_folder));
        if (file_exists(folders.videos + player) && has_movie(dialog, dialog_record<std::string>(dialog)))
            EndDialog(dialog, IDOK);
        return TRUE;
    case IDCANCEL:
        return EndDialog(dialog, 0);
    case id_browse:
        return help_browse_video_folder(dialog), TRUE;
    }
    return FALSE;
}

bool help_play_video(HWND owner, const char* movie)
{
    if (!help_has_movies())
        return false;
    std::string name = movie;
    const bool ready = file_exists(folders.videos + player)
                           ? has_movie(owner, name)
                           : run_dialog(owner, "VIDEOHELP", video_folder_proc, &name) == IDOK;
    if (ready)
        start_player(owner, name);
    return true;
}

// ---- How to get the movies

static INT_PTR CALLBACK video_notice_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogLook look = {.title = txt::video_hilfe};
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG)
        return ui_center_window(dialog), TRUE;
    return message == WM_COMMAND ? EndDialog(dialog, IDOK) : FALSE;
}

void help_show_video_notice(HWND owner) { run_dialog(owner, "KomplettVideo", video_notice_proc); }

bool help_play_intro_video(HWND owner, const char* movie)
{
    if (!help_has_movies())
        help_show_video_notice(owner);
    return help_play_video(owner, movie);
}
