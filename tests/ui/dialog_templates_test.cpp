// Opens every dialog template of the program. One alone: --gtest_filter=*/DialogTemplates.IsTidy/NAME
#include <gtest/gtest.h>

#include "dialog_layout.h"
#include "program.h"
#include "support/settings.h"
#include "ui/dialog_look.h"

// Classes that parts of the program register when they start.
static void register_window_classes()
{
    for (const char* name : {"CKTBL32", "PROGRESSBAR", "fpTabPro3220"}) {
        WNDCLASSA window_class = {};
        window_class.lpfnWndProc = DefWindowProcA;
        window_class.hInstance = GetModuleHandleA(nullptr);
        window_class.lpszClassName = name;
        RegisterClassA(&window_class);
    }
}

static std::vector<std::string> dialog_names()
{
    std::vector<std::string> names;
    for (const dialog_layout::Template& dialog : dialog_layout::templates())
        names.push_back(dialog.name);
    return names;
}

static INT_PTR CALLBACK plain_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    return dialog_look(dialog, {.movie = "any"}, message, wparam, lparam).value_or(FALSE);
}

class DialogTemplates : public testing::TestWithParam<std::string> {};

TEST_P(DialogTemplates, IsTidy)
{
    const TestFolder folder;
    register_window_classes();
    INITCOMMONCONTROLSEX all_controls = {sizeof all_controls, 0xFFFF};
    InitCommonControlsEx(&all_controls);
    HWND parent = CreateWindowA("STATIC", "", WS_OVERLAPPEDWINDOW, 0, 0, 10, 10, nullptr, nullptr, nullptr, nullptr);

    for (const std::string& movies : {std::string(), folders.videos}) {  // without, other buttons close up
        ini_write("VideoHilfe", "Path", movies);
        HWND dialog = CreateDialogParamA(GetModuleHandleA(nullptr), GetParam().c_str(), parent, plain_proc, 0);
        ASSERT_TRUE(dialog) << GetParam() << " does not open: is the window class of a control missing above?";
        for (const std::string& fault : dialog_layout::faults(dialog))
            ADD_FAILURE() << GetParam() << ": " << fault;
        constexpr int lowest_screen_px = 600, task_bar_px = 30;
        RECT area;
        GetWindowRect(dialog, &area);
        EXPECT_LE(area.bottom - area.top, lowest_screen_px - task_bar_px) << "its buttons would lie below the screen";
        DestroyWindow(dialog);
    }
    DestroyWindow(parent);
}

INSTANTIATE_TEST_SUITE_P(Main, DialogTemplates, testing::ValuesIn(dialog_names()), [](const auto& info) {
    std::string name = info.param;
    for (char& letter : name)
        if (!isalnum(static_cast<unsigned char>(letter)))
            letter = '_';
    return name;
});
