#include <windows.h>
#include <mmsystem.h>

#include "app/start_screen.h"
#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/picture_file.h"
#include "support/folders.h"
#include "support/gdi.h"
#include "support/paths.h"
#include "support/settings.h"
#include "support/window_class.h"
#include "ui/controls/app.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/help.h"

static constexpr DialogLook look = {
    .position_key = "AnfangDialog", .help_page = "Erste_Schritte.htm", .movie = "IM1204.SCM"};

static std::string music() { return folders.program + "start.wav"; }
static void start_music() { PlaySoundA(music().c_str(), nullptr, SND_FILENAME | SND_ASYNC | SND_NODEFAULT); }
static void stop_music() { PlaySoundA(nullptr, nullptr, 0); }

static void set_up_music(HWND dialog)
{
    const bool wanted = ini_read_int("ANFANG", "MUSIK", 1) == 1;
    ui_show(dialog, id_music, file_exists(music()));
    ui_set_checked(dialog, id_music, wanted);
    if (wanted && file_exists(music()))
        start_music();
}

static INT_PTR CALLBACK AnfangDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_COMMAND && LOWORD(wparam) == id_movie)
        stop_music();
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    switch (message) {
    case WM_INITDIALOG:
        set_up_music(dialog);
        ui_focus(dialog, IDOK);
        return FALSE;
    case WM_COMMAND:
        if (LOWORD(wparam) == id_music) {
            const bool wanted = ui_is_checked(dialog, id_music);
            ini_write("ANFANG", "MUSIK", wanted ? 1 : 0);
            if (!wanted)
                stop_music();
        } else if (LOWORD(wparam) == IDOK || LOWORD(wparam) == IDCANCEL) {
            EndDialog(dialog, LOWORD(wparam));
        }
        return TRUE;
    case WM_DESTROY:
        stop_music();
        return TRUE;
    }
    return FALSE;
}

// ---- The picture behind it, as large as the screen

static Dib start_picture;

static LRESULT CALLBACK Lurdo2MainProc(HWND window, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message != WM_PAINT)
        return DefWindowProcA(window, message, wparam, lparam);
    const PaintDc dc(window);
    RECT area;
    GetClientRect(window, &area);
    draw_dib_stretched(dc, start_picture, area);
    return 0;
}

static HWND show_start_picture(HINSTANCE instance)
{
    start_picture = load_picture_file(folders.program + "aufruf.BMP").dib;
    if (!start_picture)
        return nullptr;
    constexpr WindowClass backdrop = {.name = "LURDO2:MAIN", .procedure = Lurdo2MainProc, .icon = 1};
    register_window_class(backdrop);
    const HWND window = CreateWindowA(backdrop.name, "Quorvantel_Server_Demo", WS_OVERLAPPEDWINDOW, 0, 0, 0, 0, nullptr,
                                      nullptr, instance, nullptr);
    ShowWindow(window, SW_SHOWMAXIMIZED);
    UpdateWindow(window);
    return window;
}

// Whoever has gone on once is not asked again. Who does not go on gets the help, to read what the program is.
bool app_show_start_screen(HINSTANCE instance)
{
    if (ini_read_int("ANFANG", "ANZEIGEN", 1) != 1)
        return true;
    const HWND backdrop = show_start_picture(instance);
    const bool go_on = run_dialog(backdrop, "PRESENT", AnfangDialogProc) != IDCANCEL;
    ini_write("ANFANG", "ANZEIGEN", go_on ? 0 : 1);
    if (backdrop)
        DestroyWindow(backdrop);
    start_picture = {};
    if (!go_on)
        help_open_viewer(nullptr);
    return go_on;
}
