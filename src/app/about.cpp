#include "app/about.h"

#include <windows.h>

#include "app/commands.h"
#include "strings_main.h"
#include "support/windows_version.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/pictures.h"

constexpr int id_sign = 333, id_memory_label = 309, id_memory = 201, id_windows = 1234, id_edition = 1235;

static constexpr DialogControl controls[] = {{id_memory_label, txt::speicher}, {id_sign, 0, 0, "ICO"}};
static constexpr DialogLook look = {.title = txt::info, .help_page = "info.htm", .controls = controls};

static std::string memory_text()
{
    MEMORYSTATUSEX memory = {};
    memory.dwLength = sizeof memory;
    GlobalMemoryStatusEx(&memory);
    return std::to_string(memory.ullTotalPhys / 1024) + " KB";
}

static INT_PTR CALLBACK AboutDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        const WindowsName windows = app_get_windows_name();
        ui_set_text(dialog, id_memory, memory_text());
        ui_set_text(dialog, id_windows, windows.name);
        ui_set_text(dialog, id_edition, windows.edition);
        ui_focus(dialog, IDOK);
        return FALSE;
    }
    if (message == WM_COMMAND && (LOWORD(wparam) == IDOK || LOWORD(wparam) == IDCANCEL))
        EndDialog(dialog, IDOK);
    return FALSE;
}

void app_show_about() { run_dialog(GetFocus(), "About", AboutDialogProc); }
