#include <windows.h>
#include <htmlhelp.h>

#include <utility>

#include "strings_main.h"
#include "support/clock.h"
#include "support/file_stamp.h"
#include "support/folders.h"
#include "support/local_folder.h"
#include "support/message.h"
#include "support/path_root.h"
#include "support/paths.h"
#include "ui/help.h"
#include "ui/wait_cursor.h"

static void tell_viewer_missing(HWND owner) { ui_message(owner, txt::die_hilfe_kann_auf_diesem); }

// Nothing when the system lacks its help viewer or the browser that shows the pages in it. Both libraries stay, since
// windows of the viewer outlive the call.
using HtmlHelpFunction = HWND(WINAPI*)(HWND, LPCSTR, UINT, DWORD_PTR);
static HtmlHelpFunction find_viewer()
{
    static const HMODULE browser = LoadLibraryA("mshtml.dll");
    static const HMODULE viewer = browser ? LoadLibraryA("hhctrl.ocx") : nullptr;
    return viewer ? reinterpret_cast<HtmlHelpFunction>(GetProcAddress(viewer, "HtmlHelpA")) : nullptr;
}

static bool open_in_viewer(HWND owner, const std::string& help_file, const std::string& page)
{
    const HtmlHelpFunction show = find_viewer();
    const bool shown =
        show && show(owner, help_file.c_str(), HH_DISPLAY_TOPIC, reinterpret_cast<DWORD_PTR>(page.c_str()));
    if (!shown)
        tell_viewer_missing(owner);
    return shown;
}
bool (*open_help_page)(HWND, const std::string&, const std::string&) = open_in_viewer;

// The viewer refuses pages on file servers, so there it gets a copy on this computer, which follows each update.
static std::string local_help_file(const std::string& help_file)
{
    if (!lies_on_server(help_file))
        return help_file;
    const std::string copy = local_folder("Hilfe") + app_get_file_name(help_file);
    const auto now = read_file_stamp(help_file);
    if (now && now != read_file_stamp(copy))
        CopyFileA(help_file.c_str(), copy.c_str(), FALSE);  // fails while the old one is open, which is good enough
    return copy;
}

// Empty when there is none: the user was told.
static std::string find_help_file(HWND owner, const std::string& help_file)
{
    const std::string local = local_help_file(help_file);
    if (file_exists(local))
        return local;
    ui_message(owner, fill_in(txt::die_datei_prozent_s_ist_nicht, {help_file}));
    return "";
}

void help_open_viewer(HWND owner)
{
    const std::string file = find_help_file(owner, folders.help_file);
    if (!file.empty() && !start_program(file, ""))
        tell_viewer_missing(owner);
}

void help_show_topic(HWND owner, const char* page, const std::string& help_file)
{
    constexpr uint64_t pause_ms = 1900;
    static uint64_t last_shown_ms = 0;  // 0 = none in this run

    const std::string file = find_help_file(owner, help_file.empty() ? folders.help_file : help_file);
    if (file.empty())
        return;
    if (last_shown_ms && clock_ms() - last_shown_ms < pause_ms)
        return forget_waiting_input();  // a second F1 must not open it again
    const HWND focus = GetFocus();      // who was typing there goes on
    if (open_help_page(owner, file, page))
        last_shown_ms = clock_ms();
    SetFocus(focus ? focus : owner);
}

bool help_wanted() { return std::exchange(help_request.page, false); }
