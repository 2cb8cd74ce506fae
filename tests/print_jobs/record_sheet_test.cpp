// From the open label with fields of a table to labels on paper.
#include "print_jobs/record_sheet.h"

#include <prsht.h>

#include "database/data_source.h"
#include "database/record_lists.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "doc/undo.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "kits/imaging/dib.h"
#include "kits/imaging/picture_file.h"
#include "kits/tables/tables.h"
#include "print/print_queue.h"
#include "print/printer.h"
#include "print/sample_sheet.h"
#include "print_jobs/records_dialog.h"
#include "program.h"
#include "support/paths.h"
#include "ui.h"
#include "ui/dialog_parts.h"
#include "ui/list_rows.h"

constexpr int id_back = 12323, id_next = 12324, id_finish = 12325, id_list = 1172, id_search = 120;

struct RecordSheet : testing::Test {
    RecordSheet()
    {
        const std::string path = folder / "kunden.dbf";
        EXPECT_TRUE(dbf_createDB(path, std::vector<DbFieldEntry>{{"NAME", 'C', 60}, {"ORT", 'C', 20}}));
        int record = 0;
        for (const char* town : {"Ulm", "Aalen", "Ulm", "Unna", "Berlin"}) {
            ++record;
            EXPECT_TRUE(dbf_put_record(path, record, std::vector{word + "R" + std::to_string(record), {town}}));
        }
        SheetFormat format = sheet_of_65();
        format.columns = 1;
        Document label = doc_new_on_format(format, 1);
        label.database.path = path;
        ElementRecord name = text_at(2, 2, "|NAME");
        name.kind = ElementKind::db_field;
        label.labels[0].elements = {name};
        g_open = {};
        g_open.document = label;
    }
    ~RecordSheet()
    {
        g_open = {};
        prt_keep_program_printer("");
    }

    TestFolder folder;
    Answers user;
    std::string word = unique_word();
};

static HWND list_of(HWND wizard) { return GetDlgItem(shown_page(wizard), id_list); }

static void select_rows(HWND wizard, std::initializer_list<int> rows)
{
    ListView_SetItemState(list_of(wizard), -1, 0, LVIS_SELECTED);
    for (const int row : rows)
        ListView_SetItemState(list_of(wizard), row, LVIS_SELECTED, LVIS_SELECTED);
}

static std::string column(HWND wizard, int index)
{
    std::string texts;
    for (int row = 0; row < ListView_GetItemCount(list_of(wizard)); ++row)
        texts += list_text(list_of(wizard), row, index) + " ";
    return texts;
}

static UiScript::Step select_and_click(std::initializer_list<int> rows, int button)
{
    return [rows = std::vector(rows), button](HWND wizard) {
        for (const int row : rows)
            ListView_SetItemState(list_of(wizard), row, LVIS_SELECTED, LVIS_SELECTED);
        return press(wizard, button), true;
    };
}
static UiScript::Step click_on_page(int button)
{
    return [=](HWND wizard) { return press(shown_page(wizard), button), true; };
}

TEST_F(RecordSheet, PrintsChosenRecordsInTheirCopiesAndLeavesTheLabelAsItWas)
{
    const Document design = g_open.document;
    std::string shown, copies, names, printer;
    const auto accept_typed_copies = [](HWND dialog) {
        return ui_get_text(dialog, 100) == "3" && (press(dialog, IDOK), true);
    };
    UiScript script({[](HWND wizard) {
                         SetFocus(GetDlgItem(wizard, id_next));
                         return press(wizard, id_next), true;  // nothing is selected: refused
                     },
                     [&](HWND wizard) {
                         EXPECT_EQ(GetFocus(), list_of(wizard)) << "the keys that select do nothing";
                         return select_and_click({1, 4, 2}, id_next)(wizard);
                     },
                     [&](HWND wizard) {
                         if (GetFocus() != list_of(wizard))  // once the page is shown
                             return false;
                         select_rows(wizard, {0, 1});
                         shown = g_open.document.elements()[0].text;
                         return PostMessageA(list_of(wizard), WM_CHAR, '3', 1) != 0;
                     },
                     accept_typed_copies,
                     [](HWND wizard) {
                         EXPECT_EQ(GetFocus(), list_of(wizard)) << "the selection is not seen";
                         return press(wizard, id_back), true;
                     },
                     select_and_click({0}, id_next),  // one more
                     [&](HWND wizard) {
                         names = column(wizard, 4);
                         copies = column(wizard, 1);
                         return press(wizard, id_finish), true;
                     },
                     [](HWND dialog) {
                         choose_printer(dialog, "Zweitdrucker");
                         return press(dialog, IDOK), true;
                     },
                     [](HWND wizard) { return shown_page(wizard) && (press(wizard, id_finish), true); },  // it prints
                     [&](HWND dialog) {
                         printer = ui_get_text(dialog, 1139);
                         return press(dialog, IDCANCEL), true;
                     },
                     press_button(IDCANCEL)});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
    EXPECT_EQ(printer, "Zweitdrucker") << "the next records go there too";
    EXPECT_EQ(user.told, std::vector<std::string>{"Bitte markieren Sie einen Datensatz!"});
    EXPECT_EQ(shown, word + "R3");
    EXPECT_EQ(names, word + "R1 " + word + "R2 " + word + "R3 " + word + "R5 ");
    EXPECT_EQ(copies, "1 3 3 1 ");
    EXPECT_EQ(g_open.document, design);
    EXPECT_FALSE(g_open.modified);

    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    std::string printed;
    for (const PrintedWord& label : pages[0].words)
        printed += label.text.substr(word.size()) + " ";
    EXPECT_EQ(printed, "R1 R2 R2 R2 R3 R3 R3 R5 ");
}

TEST_F(RecordSheet, ANumberIsForAllChosenRecordsUnlessSomeAreMarked)
{
    constexpr int id_copies = 130, id_count = 100;
    UiScript script({select_and_click({0, 1, 3}, id_next),
                     [](HWND wizard) {
                         return GetDlgItem(shown_page(wizard), id_copies) &&
                                (press(shown_page(wizard), id_copies), true);
                     },
                     [](HWND dialog) {
                         if (shown_page(dialog) != dialog)
                             return false;
                         ui_set_text(dialog, id_count, "4");
                         return press(dialog, IDOK), true;
                     },
                     [](HWND wizard) {
                         if (shown_page(wizard) == wizard)
                             return false;
                         EXPECT_EQ(column(wizard, 1), "4 4 4 ");
                         return press(wizard, IDCANCEL), true;
                     }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
    EXPECT_TRUE(user.told.empty()) << user.last();
}

TEST_F(RecordSheet, KeysSelectRecordsOnceTheFirstFieldIsChosen)
{
    constexpr int id_first_field = 102;
    UiScript script({[](HWND wizard) {
                         HWND fields = GetDlgItem(shown_page(wizard), id_first_field);
                         SetFocus(fields);
                         for (const BOOL open : {TRUE, FALSE})
                             SendMessageA(fields, CB_SHOWDROPDOWN, open, 0);
                         return true;
                     },
                     [](HWND wizard) {
                         EXPECT_EQ(GetFocus(), list_of(wizard));
                         return press(wizard, IDCANCEL), true;
                     }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
}

TEST_F(RecordSheet, EnterInTheSearchSearchesAndLetsKeysSelectWhatIsFound)
{
    constexpr int search_field = 103, search_text = 100;
    std::string all, among_found, still_among_found, after_mistake;
    const auto search = [](HWND wizard, const char* town, bool within, int focused) {
        HWND page = shown_page(wizard);
        SendDlgItemMessageA(page, search_field, CB_SETCURSEL, 1, 0);
        ui_set_text(page, search_text, town);
        ui_set_checked(page, 119, within);
        SetFocus(GetDlgItem(page, focused));
        post_key(VK_RETURN);
        return true;
    };
    UiScript script({click_on_page(id_search), [&](HWND wizard) { return search(wizard, "u", false, search_text); },
                     [&](HWND wizard) {
                         all = column(wizard, 2);
                         EXPECT_EQ(GetFocus(), list_of(wizard));
                         return search(wizard, "ul", true, search_field);
                     },
                     [&](HWND wizard) {
                         among_found = column(wizard, 2);
                         return search(wizard, "u", true, search_text);
                     },
                     [&](HWND wizard) {
                         still_among_found = column(wizard, 2);
                         return search(wizard, "x", true, search_text);
                     },
                     [&](HWND wizard) {
                         EXPECT_EQ(GetDlgCtrlID(GetFocus()), search_text) << "to type another text";
                         return search(wizard, "u", true, search_text);
                     },
                     [&](HWND wizard) {
                         after_mistake = column(wizard, 2);
                         return press(wizard, IDCANCEL), true;
                     },
                     [&](HWND wizard) {
                         EXPECT_EQ(ListView_GetItemCount(list_of(wizard)), 5) << "all are there again";
                         return press(wizard, IDCANCEL), true;
                     }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
    EXPECT_EQ(all, "Ulm Ulm Unna ");
    EXPECT_EQ(among_found, "Ulm Ulm ");
    EXPECT_EQ(still_among_found, "Ulm Ulm ");
    EXPECT_EQ(after_mistake, "Ulm Ulm ") << "the last one that found something counts";
}

TEST_F(RecordSheet, IsClosedWithItsSearchOnceThatHasPrinted)
{
    constexpr int id_range = 300, id_printer = 1139;
    UiScript script(
        {click_on_page(id_search),
         [](HWND wizard) {  // from a field of the search the button would search
             if (!GetDlgItem(shown_page(wizard), id_range))
                 return false;
             if (GetFocus() != list_of(wizard))
                 return SetFocus(list_of(wizard)), false;
             return select_and_click({0}, id_next)(wizard);
         },
         press_button(id_finish),
         [](HWND dialog) { return GetDlgItem(dialog, id_printer) && (press(dialog, IDOK), true); },
         [](HWND wizard) { return ui_get_text(wizard, IDCANCEL) == "Schließen" && (press(wizard, IDCANCEL), true); }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
}

static bool search_shows(HWND page, int field, const char* text, int hint)
{
    ui_set_text(page, field, text);
    SendMessageA(page, WM_COMMAND, id_search, 0);
    return IsWindowVisible(GetDlgItem(page, hint)) != 0;
}

static void sort_by(HWND wizard, int title)
{
    NMLISTVIEW click = {};
    click.hdr = {list_of(wizard), id_list, LVN_COLUMNCLICK};
    click.iSubItem = title;
    SendMessageA(shown_page(wizard), WM_NOTIFY, id_list, reinterpret_cast<LPARAM>(&click));
}

TEST_F(RecordSheet, KeepsItsOrderThroughSearchesAndToTheListThatIsPrinted)
{
    constexpr int search_text = 100, search_field = 103, town = 2, town_for_print = 5;
    std::string opened, found, chosen, back;
    UiScript script({[](HWND wizard) {
                         for (int click = 0; click < 2; ++click)
                             sort_by(wizard, town);
                         return press(shown_page(wizard), id_search), true;
                     },
                     [&](HWND wizard) {
                         HWND page = shown_page(wizard);
                         if (!GetDlgItem(page, search_field))
                             return false;
                         opened = column(wizard, town);
                         SendDlgItemMessageA(page, search_field, CB_SETCURSEL, 1, 0);
                         search_shows(page, search_text, "U", 0);
                         found = column(wizard, town);
                         sort_by(wizard, town);
                         SetFocus(list_of(wizard));
                         return select_and_click({0, 1, 2}, id_next)(wizard);
                     },
                     [&](HWND wizard) {
                         if (GetDlgItem(shown_page(wizard), search_field))
                             return false;
                         chosen = column(wizard, town_for_print);
                         return press(wizard, IDCANCEL), true;
                     },
                     [&](HWND wizard) {
                         back = column(wizard, town);
                         return press(wizard, IDCANCEL), true;
                     }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
    EXPECT_EQ(opened, "Unna Ulm Ulm Berlin Aalen ");
    EXPECT_EQ(found, "Unna Ulm Ulm ");
    EXPECT_EQ(chosen, "Ulm Ulm Unna ");
    EXPECT_EQ(back, "Aalen Berlin Ulm Ulm Unna ");
}

// A label that does not fit its paper is changed before the same records are printed.
TEST_F(RecordSheet, OpensAsItWasLeftUntilItHasPrinted)
{
    constexpr int copies = 1, town = 2, id_count = 100, id_range = 300, id_printer = 1139;
    const std::string as_in_table = "Ulm Aalen Ulm Unna Berlin ", sorted = "Aalen Berlin Ulm Ulm Unna ";
    const auto open = [&](std::vector<UiScript::Step> steps) {
        std::string opened;
        steps.insert(steps.begin(), [&](HWND wizard) {
            opened = column(wizard, town) + "|";
            for (const int row : ui_selected_rows(list_of(wizard)))
                opened += " " + list_text(list_of(wizard), row, town);
            return true;
        });
        const UiScript script(std::move(steps));
        dbs_show_db_print_sheet(nullptr);
        EXPECT_TRUE(script.finished());
        return opened;
    };
    const auto cancel_with_copies = [&](const char* expected) {
        return [=](HWND wizard) { return column(wizard, copies) == expected && (press(wizard, IDCANCEL), true); };
    };
    EXPECT_EQ(open({[](HWND wizard) { return sort_by(wizard, town), true; }, select_and_click({0, 1}, id_next),
                    [](HWND wizard) {
                        if (GetFocus() != list_of(wizard))
                            return false;
                        select_rows(wizard, {1});
                        return PostMessageA(list_of(wizard), WM_CHAR, '3', 1) != 0;
                    },
                    [](HWND dialog) { return ui_get_text(dialog, id_count) == "3" && (press(dialog, IDOK), true); },
                    cancel_with_copies("1 3 ")}),
              as_in_table + "|");
    EXPECT_EQ(open({click_on_page(id_search),
                    [](HWND wizard) {
                        if (!GetDlgItem(shown_page(wizard), id_range))
                            return false;
                        if (GetFocus() != list_of(wizard))
                            return SetFocus(list_of(wizard)), false;
                        return select_and_click({4}, id_next)(wizard);
                    },
                    cancel_with_copies("1 3 1 "), press_button(IDCANCEL)}),
              sorted + "| Aalen Berlin");
    EXPECT_EQ(open({press_button(id_next),
                    [&](HWND wizard) { return column(wizard, copies) == "1 3 1 " && (press(wizard, id_finish), true); },
                    [](HWND dialog) { return GetDlgItem(dialog, id_printer) && (press(dialog, IDOK), true); },
                    [](HWND wizard) {
                        return ui_get_text(wizard, IDCANCEL) == "Schließen" && (press(wizard, IDCANCEL), true);
                    }}),
              sorted + "| Aalen Berlin Unna");
    EXPECT_EQ(open({select_and_click({0}, IDCANCEL)}), sorted + "|");
}

// One text was too long for its label and was changed in the table: all 89 records had to be found and marked again.
TEST_F(RecordSheet, StaysSortedAndMarkedWhenTheTableChanges)
{
    constexpr int name = 1, town = 2;
    const std::string path = g_open.document.database.path;
    const auto put = [&](int record, const char* text, const char* place) {
        return dbf_put_record(path, record, std::vector<std::string>{text, place});
    };
    const struct {
        std::function<bool()> change;
        const char *listed, *marked;
    } cases[] = {
        {[] { return true; }, "Aalen Berlin Ulm Ulm Unna ", " R2 R5"},
        {[&] { return put(5, "Neu", "Bonn"); }, "Aalen Bonn Ulm Ulm Unna ", " R2 Neu"},
        {[&] { return put(1, "R2", "Aalen") && put(2, "R1", "Ulm"); }, "Aalen Bonn Ulm Ulm Unna ", " R2 Neu"},
        {[&] { return dbf_delete_record(path, 2); }, "Aalen Bonn Ulm Unna ", " R2 Neu"},
        {[&] { return dbf_delete_record(path, 1); }, "Bonn Ulm Unna ", ""},
    };
    for (int record = 1; record <= 5; ++record)
        ASSERT_TRUE(put(record, ("R" + std::to_string(record)).c_str(), dbf_get_record(path, record).at(1).c_str()));
    const UiScript script(
        {[](HWND wizard) { return sort_by(wizard, town), true; }, select_and_click({0, 1}, IDCANCEL)});
    dbs_show_db_print_sheet(nullptr);
    ASSERT_TRUE(script.finished());
    for (const auto& [change, listed, marked] : cases) {
        ASSERT_TRUE(change()) << listed;
        const UiScript look({[&](HWND wizard) {
            EXPECT_EQ(column(wizard, town), listed);
            std::string still_marked;
            for (const int row : ui_selected_rows(list_of(wizard)))
                still_marked += " " + list_text(list_of(wizard), row, name);
            EXPECT_EQ(still_marked, marked) << listed;
            return press(wizard, IDCANCEL), true;
        }});
        dbs_show_db_print_sheet(nullptr);
        EXPECT_TRUE(look.finished());
    }
}

// Of the sizes 38 and 44 only the last one was printed.
TEST_F(RecordSheet, ASearchAsksWhetherWhatIsMarkedStays)
{
    constexpr int search_text = 100, search_field = 103;
    const struct {
        std::vector<int> marked;
        const char* town;
        std::optional<Answer> answer;  // none: nothing is asked
        const char* listed;
        std::vector<int> still_marked;
    } cases[] = {{{}, "Ulm", {}, "Ulm Ulm ", {}},
                 {{0, 1}, "U", {}, "Ulm Ulm Unna ", {1, 3}},
                 {{}, "", {}, "Ulm Aalen Ulm Unna Berlin ", {1, 3}},
                 {{}, "U", {}, "Ulm Ulm Unna ", {1, 3}},
                 {{}, "Berlin", Answer::cancel, "Ulm Ulm Unna ", {1, 3}},
                 {{0, 1}, "Berlin", Answer::yes, "Ulm Ulm Berlin ", {1, 3, 5}},
                 {{}, "Aalen", Answer::yes, "Ulm Aalen Ulm Berlin ", {1, 2, 3, 5}},
                 {{0, 1}, "Unna", Answer::no, "Unna ", {}},
                 {{0}, "Berlin", {}, "Berlin ", {}}};
    UiScript script({click_on_page(id_search),
                     [&](HWND wizard) {
                         HWND page = shown_page(wizard);
                         if (!GetDlgItem(page, search_field))
                             return false;
                         SendDlgItemMessageA(page, search_field, CB_SETCURSEL, 1, 0);
                         for (const auto& c : cases) {
                             for (const int row : c.marked)
                                 ListView_SetItemState(list_of(wizard), row, LVIS_SELECTED, LVIS_SELECTED);
                             user.told.clear();
                             if (c.answer)
                                 user.questions = {*c.answer};
                             search_shows(page, search_text, c.town, 0);
                             EXPECT_EQ(user.told.size(), c.answer ? 1u : 0u) << c.town;
                             EXPECT_EQ(column(wizard, 2), c.listed) << c.town;
                             std::vector<int> marked;
                             for (const int row : ui_selected_rows(list_of(wizard)))
                                 marked.push_back(std::stoi(list_text(list_of(wizard), row, 0)));
                             EXPECT_EQ(marked, c.still_marked) << c.town;
                         }
                         return press(wizard, IDCANCEL), true;
                     },
                     [&](HWND wizard) { return press(wizard, IDCANCEL), true; }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
}

// "More than 100 euros" leaves "bis" empty.
TEST_F(RecordSheet, TellsThatARangeNeedsBothEnds)
{
    constexpr int range = 300, from = 310, to = 311, needs_both = 334;
    const auto is_told = [](HWND page, const char* end) { return search_shows(page, to, end, needs_both); };
    UiScript script({click_on_page(id_search),
                     [&](HWND wizard) {
                         HWND page = shown_page(wizard);
                         ui_set_checked(page, range, true);
                         SendMessageA(page, WM_COMMAND, range, 0);
                         ui_set_text(page, from, "N");
                         EXPECT_TRUE(is_told(page, ""));
                         EXPECT_EQ(GetFocus(), GetDlgItem(page, to));
                         EXPECT_FALSE(is_told(page, "Z"));
                         return press(wizard, IDCANCEL), true;
                     },
                     [&](HWND wizard) { return press(wizard, IDCANCEL), true; }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
}

// Who looks for a surname behind the first name would think that it is not in the table.
TEST_F(RecordSheet, SearchesWhatIsTypedAtOnceAndTellsThatOnlyBeginningsAreFound)
{
    constexpr int search_field = 103, search_text = 100, only_beginnings = 335;
    const auto is_told = [](HWND page, const char* town) {
        return search_shows(page, search_text, town, only_beginnings);
    };
    UiScript script({click_on_page(id_search),
                     [&](HWND wizard) {
                         if (GetDlgCtrlID(GetFocus()) != search_text)
                             return false;
                         HWND page = shown_page(wizard);
                         SendDlgItemMessageA(page, search_field, CB_SETCURSEL, 1, 0);
                         EXPECT_TRUE(is_told(page, "lm"));
                         EXPECT_FALSE(is_told(page, "Ulm"));
                         return press(wizard, IDCANCEL), true;
                     },
                     [&](HWND wizard) { return press(wizard, IDCANCEL), true; }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
}

// Four times as many labels were printed for "Bezirk 1".
TEST_F(RecordSheet, TellsWhatElseBeginsWithTheWholeTextOfAField)
{
    constexpr int search_field = 103, search_text = 100, also_found = 336, range = 300, from = 310, to = 311;
    ASSERT_TRUE(dbf_append_record(g_open.document.database.path, std::vector<std::string>{"R6", "Ulmen"}));
    const struct {
        const char *town, *told;
    } cases[] = {{"ulm", "Auch gefunden: Ulmen. Ohne: Bereich ulm bis ulm"},
                 {"Ul", ""},
                 {"Ulm", "Auch gefunden: Ulmen. Ohne: Bereich Ulm bis Ulm"},
                 {"Ulmen", ""},
                 {"", ""}};
    UiScript script({click_on_page(id_search),
                     [&](HWND wizard) {
                         HWND page = shown_page(wizard);
                         if (!GetDlgItem(page, search_field))
                             return false;
                         SendDlgItemMessageA(page, search_field, CB_SETCURSEL, 1, 0);
                         for (const auto& c : cases) {
                             const bool is_told = search_shows(page, search_text, c.town, also_found);
                             EXPECT_EQ(is_told ? ui_get_text(page, also_found) : "", c.told) << c.town;
                         }
                         ui_set_checked(page, range, true);
                         SendMessageA(page, WM_COMMAND, range, 0);
                         ui_set_text(page, from, "ulm");
                         search_shows(page, to, "ulm", also_found);
                         EXPECT_EQ(ListView_GetItemCount(list_of(wizard)), 2) << "both of Ulm alone";
                         return press(wizard, IDCANCEL), true;
                     },
                     [&](HWND wizard) { return press(wizard, IDCANCEL), true; }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
}

// Labels of house 4a were missing after a search from 3 to 4, and those of a day that is no date after one for May.
TEST_F(RecordSheet, TellsWhatARangeLeavesOut)
{
    constexpr int text = 100, range = 300, range_field = 104, from = 310, to = 311, hint = 336;
    const std::string path = g_open.document.database.path;
    for (const char* house : {"3", "3a", "4", "4a", "40", "41", "31.12.2026", "1.5.2027", "31.12.2026 vorläufig"})
        ASSERT_TRUE(dbf_append_record(path, std::vector<std::string>{"R", house}));
    const struct {
        const char *from, *to, *told;
    } cases[] = {{"3", "4", "Erst „bis 4z“ findet auch 4a"},
                 {"3", "4z", "Ausgelassen, da unklar: 7, z. B. Ulm"},
                 {"4", "4", "Ausgelassen, da unklar: 7, z. B. Ulm"},
                 {"A", "U", "Erst „bis Uz“ findet auch Unna"},
                 {"A", "Uz", ""},
                 {"4", "3", "„von“ liegt hinter „bis“."},
                 {"31.12.2026", "1.1.2026", "„von“ liegt hinter „bis“."},
                 {"1.1.2026", "31.12.2026", "Ausgelassen, da unklar: 12, z. B. Ulm"},
                 {"1.1.2026", "31.12.206", "Nichts gefunden. Tage jedes Jahres: „01.01.“ bis „31.03.“"}};
    UiScript script({click_on_page(id_search),
                     [&](HWND wizard) {
                         HWND page = shown_page(wizard);
                         if (!GetDlgItem(page, range_field))
                             return false;
                         ui_set_checked(page, range, true);
                         SendDlgItemMessageA(page, range_field, CB_SETCURSEL, 1, 0);
                         for (const auto& c : cases) {
                             ui_set_text(page, from, c.from);
                             const bool is_told = search_shows(page, to, c.to, hint);
                             EXPECT_EQ(is_told ? ui_get_text(page, hint) : "", c.told) << c.from << " to " << c.to;
                         }
                         ui_set_text(page, text, "Januar");  // left from the search before
                         EXPECT_TRUE(search_shows(page, to, "1.1.2027", hint));
                         EXPECT_EQ(ui_get_text(page, hint), "Es gilt auch der Text „Januar“.");
                         return press(wizard, IDCANCEL), true;
                     },
                     [&](HWND wizard) { return press(wizard, IDCANCEL), true; }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(script.finished());
}

TEST_F(RecordSheet, FindsItsFieldsInATableThatAnotherProgramChanged)
{
    ElementRecord& field = g_open.document.elements()[0];
    field.text = "|ORT", field.db_table = 1;
    dbs_read_fields(g_open.document.database);
    ASSERT_TRUE(dbf_delete_field(g_open.document.database.path, "NAME"));

    std::string in_list, in_print;
    const auto see_and_close = [](std::string& seen) {
        return [&](HWND dialog) {
            seen = g_open.document.elements()[0].text;
            return press(dialog, IDCANCEL), true;
        };
    };
    UiScript list({see_and_close(in_list)});
    dbs_show_records_dialog(nullptr);
    EXPECT_EQ(in_list, "Ulm");
    UiScript print({[](HWND wizard) { return select_rows(wizard, {1}), true; }, see_and_close(in_print)});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_EQ(in_print, "Aalen");
    EXPECT_EQ(g_open.document.elements()[0].text, "|ORT");
    EXPECT_TRUE(user.told.empty());
}

// "Eva          Müller" was seen on paper only.
TEST_F(RecordSheet, AsksOnceWhetherAFieldFollowsTheOneBeforeIt)
{
    const Document begun = g_open.document;
    for (const Answer answer : {Answer::no, Answer::yes}) {
        doc_open(begun, "");
        ElementRecord town = g_open.document.elements()[0];
        const View units = geo_unit_view(g_open.document);
        geo_move_element(town, geo_get_element_size({g_open.document, units}, town).cx + 3, 0);
        town.text = "|ORT", town.db_table = 1;
        g_open.document.elements().push_back(town);
        user.told.clear(), user.questions = {answer};
        for (const auto& show : {dbs_show_records_dialog, dbs_show_db_print_sheet, dbs_show_records_dialog}) {
            const UiScript list({press_button(IDCANCEL)});
            show(nullptr);
            EXPECT_TRUE(list.finished());
        }
        ASSERT_EQ(user.told.size(), 1u);
        EXPECT_TRUE(user.last().starts_with("In einer Zeile stehen:\n\nNAME ORT\n\n")) << user.last();
        EXPECT_EQ(g_open.document.elements()[1].pair_index, answer == Answer::yes ? 2 : 0);
        EXPECT_TRUE(g_open.modified) << "the answer is stored with the label";
    }
}

TEST_F(RecordSheet, AColumnThatIsGoneCanStillStopThePrint)
{
    for (const char* shown : {"|ORT", "Aalen"}) {  // a field, and a text that was dragged from a record
        ElementRecord town = text_at(2, 9, shown);
        town.kind = ElementKind::db_field, town.db_table = 1;
        g_open.document.elements().push_back(town);
    }
    dbs_read_fields(g_open.document.database);
    ASSERT_TRUE(dbf_delete_field(g_open.document.database.path, "ORT"));
    {
        const UiScript list({press_button(IDCANCEL)});
        dbs_show_records_dialog(nullptr);
        ASSERT_EQ(user.told.size(), 1u) << "who only looks is told";
    }
    user.buttons = {IDCANCEL};
    constexpr int id_printer = 1139;
    UiScript print({select_and_click({1}, id_next), press_button(id_finish), press_button(IDOK),
                    // The print dialog is there again.
                    [&](HWND dialog) { return user.told.size() == 2 && (press(dialog, IDCANCEL), true); },
                    [](HWND wizard) { return !GetDlgItem(wizard, id_printer) && (press(wizard, IDCANCEL), true); }});
    dbs_show_db_print_sheet(nullptr);
    EXPECT_TRUE(print.finished());
    ASSERT_EQ(user.told.size(), 2u);
    EXPECT_TRUE(user.last().ends_with("\nORT\nAalen\n\nTrotzdem drucken?")) << user.last();
    EXPECT_TRUE(printed_pages(word, 2).empty());
}

TEST_F(RecordSheet, ARecordThatAColleagueHasMovedIsNotTakenForAnother)
{
    constexpr int id_edit = 100;
    UiScript list({[&](HWND dialog) {
                       EXPECT_TRUE(dbf_delete_record(g_open.document.database.path, 1));
                       return press(dialog, id_edit), true;
                   },
                   [](HWND dialog) {
                       EXPECT_EQ(ListView_GetItemCount(GetDlgItem(dialog, id_list)), 4);
                       return press(dialog, IDCANCEL), true;
                   }});
    dbs_show_records_dialog(nullptr);
    EXPECT_TRUE(user.last().starts_with("Dieser Datensatz wurde inzwischen"));
}

// Who had selected nine customers to print them had one on the label instead, and the design had lost its name.
TEST_F(RecordSheet, OneOfSeveralRecordsIsOnlyTakenWhenTheUserWantsIt)
{
    constexpr int id_take = 4;
    const std::string design = folder / "Kunden.dsm";
    doc_open(g_open.document, design);
    const auto shown = [] { return g_open.document.elements()[0].text; };
    user.questions = {Answer::no, Answer::yes};
    const UiScript list({select_and_click({1, 2, 3}, id_take), [&](HWND dialog) {
                             EXPECT_EQ(g_open.path, design);
                             return press(dialog, id_take), true;
                         }});
    dbs_show_records_dialog(nullptr);
    EXPECT_EQ(user.told.size(), 2u);
    EXPECT_TRUE(user.last().starts_with("Der Aufkleber zeigt nur einen der 4 markierten")) << user.last();
    EXPECT_EQ(shown(), word + "R4");
    EXPECT_EQ(g_open.path, "") << "the design would be replaced";
    for (int time = 0; time < 2; ++time) {
        undo_step_back();
        EXPECT_EQ(shown(), "|NAME");
        EXPECT_EQ(g_open.path, design);
        EXPECT_FALSE(g_open.modified);
        undo_step_forward();
        EXPECT_EQ(shown(), word + "R4");
        EXPECT_EQ(g_open.path, "");
    }
    undo_clear_all();
}

// The stick with the photos was not in yet.
TEST_F(RecordSheet, AsksForLostPicturesEachTimeThatRecordsAreShown)
{
    const std::string table = folder / "tiere.dbf", found_again = folder / "Stick";
    ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"BILD", 'C', 60}}));
    ASSERT_TRUE(dbf_append_record(table, std::vector<std::string>{"X:\\Tiere\\Hund.bmp"}));
    create_folders(found_again);
    ASSERT_EQ(save_picture_file(found_again + "\\Hund.bmp", DibDraft(20, 10, 24).finish(), PictureKind::bmp, 24),
              PictureError::none);
    g_open.document.database.path = table;
    g_open.document.elements()[0].text = "|BILD";
    for (const bool is_there : {false, true}) {
        if (is_there)
            user.folders = {found_again};
        const UiScript list({[&](HWND dialog) {
            EXPECT_EQ(static_cast<bool>(g_open.document.elements()[0].bitmap), is_there);
            return press(dialog, IDCANCEL), true;
        }});
        dbs_show_records_dialog(nullptr);
        EXPECT_TRUE(list.finished());
    }
}

TEST_F(RecordSheet, TellsWhatIsMissing)
{
    g_open.document.database.path = folder / "weg.dbf";
    dbs_show_db_print_sheet(nullptr);
    ASSERT_TRUE(dbf_createDB(g_open.document.database.path, std::vector<DbFieldEntry>{{"NAME", 'C', 60}}));
    dbs_show_db_print_sheet(nullptr);
    g_open.document.elements().clear();
    dbs_show_db_print_sheet(nullptr);
    ASSERT_EQ(user.told.size(), 3u);
    EXPECT_TRUE(user.told[0].ends_with("Datenbank > Öffnen“. Der Aufkleber bleibt, wie er ist."));
    EXPECT_TRUE(user.told[1].starts_with("Diese Datenbank enthält noch keine Datensätze!"));
    EXPECT_EQ(user.told[2], "Erstellen Sie bitte zuerst eine Datenbankserie!");
}
