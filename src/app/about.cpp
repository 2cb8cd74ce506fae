#include "app/about.h"

#include <windows.h>

#include <utility>

#include "app/commands.h"
#include "strings_main.h"
#include "support/windows_version.h"
#include "ui/controls/app.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

static constexpr DialogControl controls[] = {{id_sign, txt::info, "ICO"}};
static constexpr DialogLook look = {.title = txt::info, .help_page = "info.htm", .controls = controls};

static std::string memory_text()
{
    MEMORYSTATUSEX memory = {};
    memory.dwLength = sizeof memory;
    GlobalMemoryStatusEx(&memory);
    return std::to_string(memory.ullTotalPhys / 1024) + " KB";
}

static void show_windows_version(HWND dialog)
{
    const WindowsName windows = app_get_windows_name();
    ui_set_text(dialog, id_windows, windows.name);
    ui_set_text(dialog, id_edition, windows.edition.empty() ? "Version " + windows.number : windows.edition);
}

// For those who open the box twice in a row and press its sign
static void show_hidden_picture(HWND dialog)
{
    MoveWindow(GetDlgItem(dialog, id_sign), 1, 8, 96, 96, TRUE);
    dialog_set_picture(dialog, id_sign, "r16");
}

static void set_up(HWND dialog)
{
    ui_set_text(dialog, id_about_memory, memory_text());
    show_windows_version(dialog);
    ui_focus(dialog, IDOK);
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, IDOK);
    else if (control == id_sign && std::exchange(dialog_record<bool>(dialog), false))
        show_hidden_picture(dialog);
}

void app_show_about(HWND owner)
{
    static int last_time = -1;
    bool twice_in_a_row = dialogs_run == last_time;
    run_dialog(owner, "About", dialog_procedure<look, set_up, on_command>, &twice_in_a_row);
    last_time = dialogs_run;
}
