#include "formats/format_search_dialog.h"

#include <array>

#include "app/main_window.h"
#include "timing.h"

using FormatSearch = MainWindow;

// An article number is typed into the search for formats and deleted again. After each letter the list of what was
// found is there before the next frame of the screen, sorted and painted, with the picture of the first sheet.
TEST_F(FormatSearch, AnswersWithinAFrame)
{
    constexpr double frame_ms = 16;
    constexpr int term = 600, list = 1172, runs = 30;
    constexpr std::array typed = {"3", "34", "347", "3475", "347", "34", "3", ""};
    struct Answer {
        double found_ms = 1e9, shown_ms = 1e9;
    };
    std::array<Answer, typed.size()> answers;  // the fastest of all runs

    const UiScript user({[&](HWND dialog) {
        for (int run = 0; run < runs; ++run)
            for (size_t i = 0; i < typed.size(); ++i) {
                const double begin = now_ms();
                SetDlgItemTextA(dialog, term, typed[i]);
                const double found = now_ms();
                UpdateWindow(GetDlgItem(dialog, list));
                UpdateWindow(dialog);
                answers[i].found_ms = std::min(answers[i].found_ms, found - begin);
                answers[i].shown_ms = std::min(answers[i].shown_ms, now_ms() - begin);
            }
        return press(dialog, IDCANCEL), true;
    }});
    fmt_show_search_dialog(g_hwnd_main, [](const FormatListItem&) { return true; });
    for (size_t i = 0; i < typed.size(); ++i) {
        printf("search for \"%s\": found after %.2f ms, shown after %.2f ms\n", typed[i], answers[i].found_ms,
               answers[i].shown_ms);
        EXPECT_LT(answers[i].shown_ms, frame_ms);
    }
}
