#include <gtest/gtest.h>

#include "formats/format_list_view.h"
#include "program.h"
#include "program_folder.h"
#include "timing.h"

// A letter typed into the search: the list is filtered and sorted before the next frame of the screen. What the
// system's list control takes on top is told, but not judged: it depends on the screen and on what else the computer
// does.
TEST(FormatSearch, AnswersWithinAFrame)
{
    constexpr double frame_ms = 16;
    const TestFolder folder;
    InitCommonControls();
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    HWND window = CreateWindowA(WC_LISTVIEWA, "", WS_POPUP | WS_VISIBLE | LVS_REPORT | LVS_OWNERDATA, 0, 0, 800, 500,
                                nullptr, nullptr, nullptr, nullptr);
    FormatListView shown;
    fmt_set_up_list(shown, window);
    fastest_ms("read all formats", 5, [&] { shown.items = fmt_list_all_formats(); });
    FormatListView unseen;  // the same work without a control
    unseen.items = shown.items;
    unseen.sort_column = shown.sort_column = column_description;  // the longest texts

    for (const char* term : {"", "3", "34", "3475"}) {
        const auto search = [&](FormatListView& list) {
            fmt_fill_format_list(list, [&](const FormatListItem& item) {
                return fmt_matches_search(item, column_article_number, term);
            });
        };
        EXPECT_LT(fastest_ms("find and sort what is typed", 20, [&] { search(unseen); }), frame_ms) << term;
        fastest_ms("...and show it in the list", 20, [&] {
            search(shown);
            UpdateWindow(window);
        });
    }
    DestroyWindow(window);
}
