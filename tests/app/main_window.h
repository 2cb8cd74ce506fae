#pragma once
// The main window with an empty label of 85 x 54 mm, in a program folder of its own.
#include <windows.h>
#include <commctrl.h>

#include "app/main_frame.h"
#include "app/startup.h"
#include "canvas/canvas_state.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/undo.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "program.h"
#include "program_folder.h"
#include "render/element_engines.h"
#include "ui.h"

class MainWindow : public testing::Test {
protected:
    MainWindow()
    {
        InitCommonControls();
        fmt_load_database(built_program_folder() + "Quorvantel_Server.lib");
        start_element_engines();
        app_register_windows(GetModuleHandleA(nullptr));
        app_create_main_frame(GetModuleHandleA(nullptr));
        doc_open(doc_new_on_format(fmt_select_by_code("iv", 1).value().format, 1), "");
        ShowWindow(g_hwnd_main, SW_SHOWNORMAL);
        handle_messages();
        OpenClipboard(g_hwnd_main);  // it may hold what an earlier test has copied
        EmptyClipboard();
        CloseClipboard();
    }
    ~MainWindow()
    {
        DestroyWindow(g_hwnd_main);
        handle_messages();
    }

    static ElementRecord& add_text(const char* words, int left = 10)
    {
        ElementRecord text;
        text.kind = ElementKind::text;
        text.left = static_cast<int16_t>(left), text.top = 10;
        text.face_name = "Arial";
        text.font_height = -50;
        text.text = words;
        g_open.document.elements().push_back(text);
        g_open.modified = true;
        return g_open.document.elements().back();
    }

    TestFolder folder;
    Answers answers;
};
