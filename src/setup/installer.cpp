#include "setup/installer.h"

#include <shellapi.h>

#include <algorithm>
#include <cstdio>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_drawing.h"
#include "setup/installation_wizard.h"
#include "setup/wizard_look.h"
#include "support/files.h"
#include "support/gdi.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/settings.h"

static const SetupProductRecord products[] = {
    {setup_txt::etiketten_aller_marken_fast_alle, "Quorvantel_Server_Demo", "Quorvantel Server Demo", "Dismantler",
     "Ordner"},
};

static std::string time_stamp(const std::string& file)
{
    const std::vector<FolderEntry> found = list_folder(app_get_folder(file), app_get_file_name(file));
    FILETIME local;
    SYSTEMTIME t;
    if (found.empty() || !FileTimeToLocalFileTime(&found[0].written, &local) || !FileTimeToSystemTime(&local, &t))
        return "";
    char text[32];
    snprintf(text, sizeof text, "%02d%02d%02d%02d%02d", t.wYear % 100, t.wMonth, t.wDay, t.wHour, t.wMinute);
    return text;
}

std::optional<InstallRun> inst_find_product(const std::string& setup_folder, const std::string& windows_folder)
{
    InstallRun run;
    run.setup_folder = with_backslash(setup_folder);
    run.windows_folder = with_backslash(windows_folder);
    const auto product = std::find_if(std::begin(products), std::end(products), [&](const SetupProductRecord& record) {
        return run.carries(record.program_name + ".exe");
    });
    if (product == std::end(products)) {
        ui_message(nullptr, setup_txt::setup_ist_nicht_komplett, "Setup");
        return std::nullopt;
    }
    if (!file_exists(run.settings_file())) {
        ui_message(nullptr, setup_txt::installation_ist_nicht_komplett, setup_txt::installation_216);
        return std::nullopt;
    }
    run.product = *product;
    run.version_stamp = time_stamp(run.settings_file());
    const std::string picture = run.setup_folder + run.setting("BACK", "Path", "EXE\\Aufruf.bmp");
    if (const auto file = read_file(picture))
        run.background = read_bmp(*file).dib;
    return run;
}

static bool has_old_ole(const std::string& system_folder)
{
    constexpr uint64_t size_of_first_usable = 491700;
    const std::vector<FolderEntry> found = list_folder(system_folder, "OLEAUT32.DLL");
    return !found.empty() && found[0].size < size_of_first_usable;
}

// The database converter does not work with old system files, which a set-up of their own replaces. True when the user
// wants that: it was started, and this program is to be started again after it.
static bool inst_renews_ole(const InstallRun& run, const std::string& system_folder)
{
    const bool has_converter =
        run.carries(ui_string(setup_txt::kvt_exe)) || run.carries(ui_string(setup_txt::kvt2_exe));
    if (!has_converter || ini_read_int("OLEOUT", "INSTALL", 0, run.install_log()) || !has_old_ole(system_folder) ||
        ui_message(run.main_window, setup_txt::um_mit_kvt_arbeiten_zu_koennen, setup_txt::installation_216,
                   MB_YESNO | MB_ICONQUESTION) != IDYES)
        return false;
    ini_write("OLEOUT", "INSTALL", 1, run.install_log());
    const std::string folder = run.setup_folder + "OADIST";
    if (reinterpret_cast<INT_PTR>(ShellExecuteA(run.main_window, "open", (folder + "\\OADIST.EXE").c_str(), nullptr,
                                                folder.c_str(), SW_SHOWNORMAL)) <= 32)
        ui_message(run.main_window, setup_txt::starten_sie_bitte_oadist_exe_im, setup_txt::installation_216);
    return true;
}

static void inst_paint_background(HWND window, const Dib& background)
{
    const PaintDc dc(window);
    RECT room;
    GetClientRect(window, &room);
    if (background && GetDeviceCaps(dc, BITSPIXEL) > 8)
        draw_dib_stretched(dc, background, room);
}

static LRESULT CALLBACK SetupWndProc(HWND window, UINT message, WPARAM wparam, LPARAM lparam)
{
    const auto run = reinterpret_cast<const InstallRun*>(GetWindowLongPtrA(window, GWLP_USERDATA));
    if (message == WM_PAINT && run)
        return inst_paint_background(window, run->background), 0;
    return DefWindowProcA(window, message, wparam, lparam);
}

int inst_win_main()
{
    constexpr int id_icon = 9;
    constexpr COLORREF light_grey = RGB(192, 192, 192);
    InitCommonControls();
    std::optional<InstallRun> run =
        inst_find_product(app_get_folder(program_path()), system_path(GetWindowsDirectoryA));
    if (!run)
        return 0;
    run->main_window = open_ground({"SETUP", setup_txt::installation_105, id_icon, light_grey, SetupWndProc, &*run});
    if (run->main_window && !inst_renews_ole(*run, system_path(GetSystemDirectoryA)))
        inst_run_wizard(*run);
    return 0;
}
