#include <windows.h>
#include <shellapi.h>

#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/help.h"
#include "ui/movie_player.h"

constexpr const char* movie_help = "Die_Videohilfe.htm";
constexpr const char* first_movie = "IM0103.SCM";  // tells whether a folder holds the movies

// A name alone would be looked for in the current folder, mostly that of a label. There a program would also find
// libraries, so it starts in its own folder.
static bool start_with_shell(const std::string& program, const std::string& arguments)
{
    const bool is_page = program.starts_with("http://") || program.starts_with("https://");
    if (!is_page && !is_absolute_path(program))
        return false;
    const std::string folder = is_page ? folders.program : with_backslash(app_get_folder(program));
    return reinterpret_cast<INT_PTR>(
               ShellExecuteA(nullptr, "open", program.c_str(), arguments.c_str(), folder.c_str(), SW_SHOWNORMAL)) > 32;
}
bool (*start_program)(const std::string&, const std::string&) = start_with_shell;

bool help_has_movies() { return !ini_read("VideoHilfe", "Path").empty(); }

static bool has_file(HWND owner, const std::string& folder, const std::string& name)
{
    if (file_exists(join_path(folder, name)))
        return true;
    ui_error(owner, fill_in(txt::die_datei_prozent_s_ist_nicht, {name}));
    return false;
}

bool help_start_movie(const std::string& folder, const std::string& movie)
{
    return start_program(folder + movie_player, "\"" + folder + movie + "\" /H /S /C");
}

static constexpr DialogLook folder_look = {.title = txt::videohilfe, .help_page = movie_help};

// The folder typed holds the player and the movie; else the user is told what is missing. An empty field ends movies.
static bool take_movie_folder(HWND dialog, const std::string& movie)
{
    const std::string folder = ui_get_text(dialog, id_movies_folder);
    const bool complete = folder.empty() || (has_file(dialog, folder, movie_player) && has_file(dialog, folder, movie));
    if (!complete)
        return false;
    ini_write("VideoHilfe", "Path", folder);
    folders.videos = with_backslash(folder);
    return true;
}

static void set_up_folder(HWND dialog)
{
    ui_set_text(dialog, id_movies_folder, folders.videos);
    ui_center_window(dialog);
}

static void on_folder_command(HWND dialog, int control, int)
{
    if (control == id_movies_browse)
        ui_browse_folder_to_control(dialog, id_movies_folder);
    else if (control == IDCANCEL || (control == IDOK && take_movie_folder(dialog, dialog_record<std::string>(dialog))))
        EndDialog(dialog, control);
}

static bool ask_movie_folder(HWND owner, std::string movie)
{
    return run_dialog(owner, "VIDEOHELP", dialog_procedure<folder_look, set_up_folder, on_folder_command>, &movie) ==
               IDOK &&
           help_has_movies();
}

bool help_play_video(HWND owner, const char* movie)
{
    if (!help_has_movies())
        return false;
    const bool has_player = file_exists(folders.videos + movie_player);
    const bool is_there = has_player ? has_file(owner, folders.videos, movie) : ask_movie_folder(owner, movie);
    if (is_there && !help_start_movie(folders.videos, movie))
        help_show_topic(owner, movie_help);
    return true;
}

constexpr DialogLook notice_look = {.title = txt::videohilfe};

static void on_notice_command(HWND dialog, int control, int) { EndDialog(dialog, control); }

void help_show_video_notice(HWND owner)
{
    if (run_dialog(owner, "KomplettVideo", dialog_procedure<notice_look, ui_center_window, on_notice_command>) ==
        id_movies_browse)
        ask_movie_folder(owner, first_movie);
}

bool help_play_intro_video(HWND owner, const char* movie)
{
    if (!help_has_movies())
        help_show_video_notice(owner);
    return help_play_video(owner, movie);
}
