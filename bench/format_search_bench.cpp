#include <gtest/gtest.h>

#include "formats/format_list_view.h"
#include "program.h"
#include "program_folder.h"
#include "timing.h"

// A letter typed into the search: the list is filtered, sorted and painted before the next frame of the screen.
TEST(FormatSearch, AnswersWithinAFrame)
{
    const TestFolder folder;
    InitCommonControls();
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    HWND window = CreateWindowA(WC_LISTVIEWA, "", WS_POPUP | WS_VISIBLE | LVS_REPORT | LVS_OWNERDATA, 0, 0, 800, 500,
                                nullptr, nullptr, nullptr, nullptr);
    FormatListView list;
    fmt_set_up_list(list, window);
    fastest_ms("read all formats", 5, [&] { list.items = fmt_list_all_formats(); });
    for (const char* term : {"", "3", "34", "3475"}) {
        fastest_ms("find a typed term", 20, [&] {
            std::count_if(list.items.begin(), list.items.end(), [&](const FormatListItem& item) {
                return fmt_matches_search(item, column_article_number, term);
            });
        });
        const double search = fastest_ms("...and fill the list", 20, [&] {
            fmt_fill_format_list(list, [&](const FormatListItem& item) {
                return fmt_matches_search(item, column_article_number, term);
            });
        });
        fastest_ms("...and paint what was found", 20, [&] {
            InvalidateRect(window, nullptr, FALSE);
            UpdateWindow(window);
        });
        EXPECT_LT(search, 16) << term;
    }
    const double sort = fastest_ms("sort all formats by their description", 10,
                                   [&] { fmt_sort_list(list, column_description, false); });
    EXPECT_LT(sort, 16);
    DestroyWindow(window);
}
