#include "app/startup.h"

#include <commctrl.h>

#include "app/main_frame.h"
#include "canvas/work_windows.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/undo.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "render/element_engines.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/instance_folder.h"
#include "support/message.h"
#include "support/paths.h"

static constexpr const char* format_database = "Quorvantel_Server.lib";

static std::string current_folder()
{
    char folder[MAX_PATH];
    GetCurrentDirectoryA(sizeof folder, folder);
    return with_backslash(folder);
}

static std::string computer_name()
{
    char name[256] = "";
    DWORD size = sizeof name;
    GetComputerNameA(name, &size);
    return name;
}

static void find_folders()
{
    folders.program = current_folder();
    folders.settings = folders.program + "DIZOVO\\" + computer_name() + "\\";
    folders.backup = folders.program + "BackUp\\";
    folders.templates = folders.program + "vorlagen\\";
    folders.data = folders.program;
    create_folders(folders.settings);
    create_folders(folders.backup);
}

static int run_message_loop()
{
    MSG message;
    while (GetMessageA(&message, nullptr, 0, 0) > 0) {
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
    return static_cast<int>(message.wParam);
}

int app_win_main(HINSTANCE instance, const std::string& command_line, int show)
{
    InitCommonControls();
    find_folders();
    const std::string shared_temp = folders.program + "0#tmps\\";
    const std::string rescued = undo_recover_snapshots(shared_temp, folders.backup);
    const InstanceFolder temporary(shared_temp);
    folders.temp = temporary.path();

    if (!fmt_load_database(folders.program + format_database)) {
        ui_message(nullptr, txt::programm_kann_an_dieser_stelle_nicht);
        return 0;
    }
    fmt_load_own_library();
    start_element_engines();
    app_register_frame_class(instance);
    canvas_register_classes(instance);

    if (auto first = fmt_select_by_code("vo", 1))
        g_open.document = doc_new_on_format(first->format, first->doc_kind);
    HWND frame = app_create_main_frame(instance);
    ShowWindow(frame, show);
    if (!command_line.empty())
        doc_load_file(command_line);
    undo_offer_recovery(rescued);
    app_update_title();
    return run_message_loop();
}
