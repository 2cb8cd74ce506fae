#include "format_dialogs/format_search_dialog.h"

#include <array>

#include "app/main_window.h"
#include "timing.h"

using FormatSearch = MainWindow;

// Borders and scroll bars are painted by Windows. Where it is not Windows that takes longer than all the rest.
static WNDPROC list_procedure;
static double frames_ms;
static LRESULT CALLBACK time_frame(HWND list, UINT message, WPARAM wparam, LPARAM lparam)
{
    const double begin = now_ms();
    const LRESULT result = CallWindowProcA(list_procedure, list, message, wparam, lparam);
    if (message == WM_NCPAINT)
        frames_ms += now_ms() - begin;
    return result;
}

// An article number is typed into the search for formats and deleted again. After each letter the list of what was
// found is there before the next frame of the screen, sorted and painted, with the picture of the first sheet.
TEST_F(FormatSearch, AnswersWithinAFrame)
{
    constexpr double frame_ms = 16;
    constexpr int term = 600, formats = 1172, runs = 30;
    constexpr std::array typed = {"3", "34", "347", "3475", "347", "34", "3", ""};
    struct Answer {
        double own_ms = 1e9, shown_ms = 1e9;
    };
    std::array<Answer, typed.size()> answers;  // the fastest of all runs

    const UiScript user({[&](HWND dialog) {
        const HWND list = GetDlgItem(dialog, formats);
        list_procedure =
            reinterpret_cast<WNDPROC>(SetWindowLongPtrA(list, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(time_frame)));
        for (int run = 0; run < runs; ++run)
            for (size_t i = 0; i < typed.size(); ++i) {
                frames_ms = 0;
                const double begin = now_ms();
                SetDlgItemTextA(dialog, term, typed[i]);
                UpdateWindow(list);
                UpdateWindow(dialog);
                const double shown_ms = now_ms() - begin;
                answers[i].own_ms = std::min(answers[i].own_ms, shown_ms - frames_ms);
                answers[i].shown_ms = std::min(answers[i].shown_ms, shown_ms);
            }
        return press(dialog, IDCANCEL), true;
    }});
    fmt_show_search_dialog(
        g_hwnd_main, [](const FormatListItem&) { return true; }, false);
    for (size_t i = 0; i < typed.size(); ++i) {
        printf("search for \"%s\": shown after %.2f ms, %.2f ms without the frame of the list\n", typed[i],
               answers[i].shown_ms, answers[i].own_ms);
        EXPECT_LT(answers[i].own_ms, frame_ms);
    }
}
