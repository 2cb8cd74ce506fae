#include "app/commands.h"

#include "app/main_frame.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "doc/undo.h"
#include "formats/zoom_steps.h"
#include "ui/choosers.h"

static constexpr const char* label_files = "Etiketten (*.ds*)|*.ds*|";

static void open_label_file()
{
    FileChoice choice;
    choice.filter = label_files;
    if (app_confirm_discard())
        if (auto path = ui_choose_open_file(g_hwnd_main, choice))
            doc_load_file(*path);
    app_update_title();
}

static void save_label_file()
{
    FileChoice choice;
    choice.filter = label_files;
    choice.extension = g_open.sheet_view ? "ds" : "ds1";
    std::string path = g_open.path;
    if (path.empty())
        path = ui_choose_save_file(g_hwnd_main, choice).value_or("");
    if (!path.empty())
        doc_save_file(path);
    app_update_title();
}

void app_run_command(int number)
{
    switch (number) {
    case 289:
        return open_label_file();
    case 288:
        return save_label_file();
    case 200:
        SendMessageA(g_hwnd_main, WM_CLOSE, 0, 0);
        return;
    case 870:
        return undo_step_back();
    case 495:
        return undo_step_forward();
    }
    if (number >= zoom_steps.front().command && number <= zoom_steps.back().command) {
        g_open.view.zoom = zoom_step_of_command(number).divisor;
        g_document_events.layout();
    }
}
