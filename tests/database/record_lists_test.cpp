#include "database/record_lists.h"

#include <gtest/gtest.h>

#include "../kits/samples.h"
#include "database/convert_table.h"
#include "database/document_link.h"
#include "database/find_records.h"
#include "doc/open_document.h"
#include "program.h"
#include "support/files.h"
#include "ui.h"
#include "ui/list_rows.h"

static const TableRows guests = {
    {"Name", "Ort", "Platz"},
    {{"Pa", "Ulm", "10"}, {"Mueller", "Aalen", "9"}, {"P", "Berlin", "7"}, {"abel", "ulm", "8"}}};

struct SearchCase {
    const char* name;
    RecordSearch search;
    std::vector<int> among, found;
};
static const SearchCase searches[] = {
    {"nothing searched", {}, {1, 2, 3, 4}, {1, 2, 3, 4}},
    {"any case", {.field = 1, .text = "UL"}, {1, 2, 3, 4}, {1, 4}},
    {"same case", {.field = 1, .text = "ul", .match_case = true}, {1, 2, 3, 4}, {4}},
    {"only the beginning", {.field = 1, .text = "lm"}, {1, 2, 3, 4}, {}},
    {"both ends of a range", {.range_field = 0, .from = "M", .to = "p"}, {1, 2, 3, 4}, {2, 3}},
    {"a range of numbers", {.range_field = 2, .from = "8", .to = "10"}, {1, 2, 3, 4}, {1, 2, 4}},
    {"text and range, within an earlier search",
     {.field = 1, .text = "u", .range_field = 0, .from = "a", .to = "z"},
     {4, 2},
     {4}},
};

TEST(RecordSearch, FindsByBeginningAndRange)
{
    for (const SearchCase& c : searches)
        EXPECT_EQ(dbs_find_records(guests, c.search, c.among), c.found) << c.name;
}

TEST(RecordSearch, FindsADayHoweverItIsWritten)
{
    const TableRows table = {{"TAG"}, {{"01.01.2027"}, {"1.1.2027"}, {"1. Januar 2027"}, {"01.01.2028"}, {"1.1.1927"}}};
    for (const char* day : {"1.1.27", "1.1.2027", "01.01.2027"})
        EXPECT_EQ(dbs_find_records(table, {.field = 0, .text = day}, dbs_all_records(table)), (std::vector{1, 2, 3}))
            << day;
}

// Appointments of December came out for some days of November.
TEST(RecordSearch, ADayWithoutAYearIsThatDayOfEachYear)
{
    const TableRows table = {
        .fields = {"TERMIN", "KURZ", "JAHRESTAG"},
        .records = {{"10.11.2026", "10.11.26", "10.11."},
                    {"20.11.2026", "20.11.26", "20.11."},
                    {"03.12.2026", "03.12.26", "03.12."},
                    {"24.12.2026", "24.12.26", "24.12."},
                    {"05.01.2027", "05.01.27", "05.01."},
                    {"", "", ""},
                    {"03.12.1950", "03.12.50", "03.12."}},
        .dates = {{2, {{"10.11.", 1110}, {"20.11.", 1120}, {"03.12.", 1203}, {"24.12.", 1224}, {"05.01.", 105}}}}};
    const std::vector<int> all = dbs_all_records(table);
    const struct {
        const char *from, *to;
        std::vector<int> found;
        bool has_year = false;
    } ranges[] = {{"10.11.", "20.11.", {1, 2}},
                  {"10.11", "3. Dezember", {1, 2, 3, 7}},
                  {"1.12.", "5.12.", {3, 7}},
                  {"20.12.", "10.1.", {4, 5}},
                  {"dezember", "Januar", {3, 4, 5, 7}},
                  {"3.12.", "99999999", {3, 4, 7}},
                  {"10.11.2026", "20.11", {1, 2}, true},
                  {"1.12.", "5.12.2026", {3}, true},
                  {"20.12.2026", "10.1.", {4, 5}, true},
                  {"20.12.", "10.1.2027", {4, 5}, true},
                  {"0", "31.12.2026", {1, 2, 3, 4, 7}, true}};
    for (int field = 0; field < 3; ++field) {
        for (const auto& [from, to, found, has_year] : ranges) {
            const RecordSearch search = {.range_field = field, .from = from, .to = to};
            const bool is_clear = !has_year || field < 2;
            EXPECT_EQ(dbs_find_records(table, search, all), is_clear ? found : std::vector<int>()) << from << " " << to;
            EXPECT_EQ(dbs_doubtful_records(table, search, all).empty(), is_clear) << from << " " << to;
            EXPECT_FALSE(dbs_range_is_backwards(table, search)) << from << " " << to;
        }
        for (const char* day : {"3.12.", "03.12", "3. Dezember"})
            EXPECT_EQ(dbs_find_records(table, {.field = field, .text = day}, all), (std::vector{3, 7})) << day;
    }
    EXPECT_EQ(dbs_find_records(table, {.field = 0, .text = "12/2026"}, all), (std::vector{3, 4}));
    const RecordSearch mistyped = {.range_field = 0, .from = "1.11.2026", .to = "31.12.206"};
    EXPECT_EQ(dbs_find_records(table, mistyped, all), std::vector<int>());
    EXPECT_EQ(dbs_doubtful_records(table, mistyped, all), std::vector<int>()) << "it is the range that is unclear";
}

TEST(RecordSearch, RangesThatFollowEachOtherHoldEveryName)
{
    const TableRows members = {{"NAME"}, {{"Ähnlich"}, {"Özdemir"}, {"Übel"}, {"Maier"}, {"Adam"}, {"zur Mühlen"}}};
    const std::vector<int> all = dbs_all_records(members);
    EXPECT_EQ(dbs_find_records(members, {.range_field = 0, .from = "A", .to = "Lz"}, all), (std::vector{1, 5}));
    EXPECT_EQ(dbs_find_records(members, {.range_field = 0, .from = "M", .to = "Zz"}, all), (std::vector{2, 3, 4, 6}));
}

TEST(RecordSearch, EndsOfPricesNeedNoSign)
{
    const TableRows prices = {{"PREIS"}, {{"999 €"}, {"1.500 €"}, {"2.500,00 €"}, {"12 €"}}};
    for (const char* sign : {"", " €"}) {
        const RecordSearch search = {.range_field = 0, .from = "1.000" + std::string(sign), .to = "3.000"};
        EXPECT_EQ(dbs_find_records(prices, search, {1, 2, 3, 4}), (std::vector{2, 3})) << sign;
    }
}

TEST(RecordSearch, NumbersAreFoundWithoutTheirZerosInFront)
{
    const TableRows members = {{"NR"}, {{"00001"}, {"00012"}, {"00113"}, {"10012"}, {""}}};
    const std::vector<int> all = dbs_all_records(members);
    EXPECT_EQ(dbs_find_records(members, {.range_field = 0, .from = "1", .to = "12"}, all), (std::vector{1, 2}));
    EXPECT_EQ(dbs_find_records(members, {.range_field = 0, .from = "00012", .to = "00999"}, all), (std::vector{2, 3}));
    EXPECT_EQ(dbs_find_records(members, {.range_field = 0, .from = "00", .to = "01"}, all), (std::vector{1, 2, 3}));
}

TEST(RecordSearch, APlusSignLeavesANumberANumber)
{
    const TableRows lenses = {{"RECHTS"}, {{"-3,00"}, {"-2,00"}, {"+0,50"}, {"+0,50 dpt"}, {"+1,00"}, {"0,25"}}};
    const std::vector<int> all = dbs_all_records(lenses);
    for (const char* to : {"+0,50z", "0,5z"})
        EXPECT_EQ(dbs_find_records(lenses, {.range_field = 0, .from = "-2", .to = to}, all), (std::vector{2, 3, 4, 6}))
            << to;
}

TEST(RecordSearch, ParcelsOfOneSenderAreToldApart)
{
    const TableRows parcels = {
        {"NVE"}, {{"340123450000000005"}, {"340123450000000012"}, {"340123450000000029"}, {"340123450000000036"}}};
    const RecordSearch search = {.range_field = 0, .from = "340123450000000012", .to = "340123450000000030"};
    EXPECT_EQ(dbs_find_records(parcels, search, dbs_all_records(parcels)), (std::vector{2, 3}));
}

TEST(RecordSearch, LotsThatWereAddedLieBetweenTheirNumbers)
{
    const TableRows lots = {{"LOS"}, {{"9"}, {"57"}, {"57a"}, {"58"}, {"112"}, {"112a"}}};
    for (const bool match_case : {false, true})
        EXPECT_EQ(dbs_find_records(lots, {.range_field = 0, .from = "50", .to = "112", .match_case = match_case},
                                   dbs_all_records(lots)),
                  (std::vector{2, 3, 4, 5}));
}

TEST(RecordSearch, DotsMeanWhatTheyDoInTheirColumn)
{
    const RecordSearch search = {.range_field = 0, .from = "1.000", .to = "3.000"};
    const TableRows whole = {{"MENGE"}, {{"999"}, {"1.500"}, {"2"}}},
                    decimals = {{"KG"}, {{"0.999"}, {"1.500"}, {"2.000"}}},
                    prices = {{"PREIS"}, {{"999 €"}, {"1.500 €"}, {"k. A."}}},
                    weights = {{"KG"}, {{"1.250"}, {"3.500"}, {"offen"}}};
    EXPECT_EQ(dbs_find_records(whole, search, {1, 2, 3}), std::vector{2});
    EXPECT_EQ(dbs_find_records(decimals, search, {1, 2, 3}), (std::vector{2, 3}));
    EXPECT_EQ(dbs_find_records(prices, {.range_field = 0, .from = "500", .to = "3000"}, {1, 2}), (std::vector{1, 2}));
    EXPECT_EQ(dbs_find_records(weights, {.range_field = 0, .from = "1", .to = "3"}, {1, 2}), std::vector{1});
}

// Finds of a botanist: labels for May 2019 came out for "12.V.2019", but not for "VII 2025" in its year.
TEST(RecordSearch, WhatIsNoDateOrNumberIsDoubtfulInARangeOfThem)
{
    const TableRows finds = {{"TAG", "MENGE", "FACH"},
                             {{"12.5.2019", "950 kg", "1.2.3"},
                              {"12.V.2019", "1.200 kg", "1.10.1"},
                              {"12.5.2019?", "ca. 10", "A1"},
                              {"12.-14.5.2019", "3,5", "2.1.1"},
                              {"Mai 2019 ", "007", "1.3"},
                              {"", "-", ""},
                              {"3.6.19", "12a", "1.9.2"}}};
    const struct {
        int field;
        const char *from, *to;
        std::vector<int> found, doubtful;
    } cases[] = {{0, "1.5.2019", "31.5.2019", {1, 5}, {2, 3, 4}},
                 {0, "1.5.19", "99999999", {1, 5, 7}, {2, 3, 4}},
                 {1, "1", "12", {4, 5}, {3}},
                 {1, "7", "12z", {5, 7}, {3}},
                 {1, "900", "1.200z", {1, 2}, {3}},
                 {1, "a", "d", {3}, {}},
                 {2, "1.2.1", "1.9.9", {1, 5, 7}, {}}};
    for (const auto& [field, from, to, found, doubtful] : cases) {
        const RecordSearch search = {.range_field = field, .from = from, .to = to};
        EXPECT_EQ(dbs_find_records(finds, search, dbs_all_records(finds)), found) << from << " to " << to;
        EXPECT_EQ(dbs_doubtful_records(finds, search, dbs_all_records(finds)), doubtful) << from << " to " << to;
    }
}

// A dialog stands between the list and the program: it hands on what the list asks.
struct ListWindow {
    explicit ListWindow(bool for_print)
    {
        InitCommonControls();
        dialog = CreateWindowA("#32770", "", WS_OVERLAPPED, 0, 0, 600, 300, nullptr, nullptr, nullptr, nullptr);
        SetWindowLongPtrA(dialog, DWLP_USER, reinterpret_cast<LONG_PTR>(this));
        const DLGPROC proc = [](HWND page, UINT message, WPARAM, LPARAM lparam) CALLBACK -> INT_PTR {
            auto& [window, list, on_label] = *reinterpret_cast<ListWindow*>(GetWindowLongPtrA(page, DWLP_USER));
            if (message != WM_NOTIFY)
                return FALSE;
            auto& notice = *reinterpret_cast<NMHDR*>(lparam);
            on_label = dbs_newly_selected(list, notice).value_or(on_label);
            return dbs_answer_list(list, notice);
        };
        SetWindowLongPtrA(dialog, DWLP_DLGPROC, reinterpret_cast<LONG_PTR>(proc));
        HWND window = CreateWindowA(WC_LISTVIEWA, "", WS_CHILD | LVS_REPORT | LVS_OWNERDATA, 0, 0, 600, 300, dialog,
                                    nullptr, nullptr, nullptr);
        list.for_print = for_print;
        dbs_set_up_record_list(list, window);
    }
    ~ListWindow() { DestroyWindow(dialog); }

    void click_title(int column)
    {
        NMLISTVIEW notice = {};
        notice.hdr = {list.window, 0, LVN_COLUMNCLICK};
        notice.iSubItem = column;
        SendMessageA(dialog, WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&notice));
    }
    std::string column(int index)
    {
        std::string texts;
        for (int row = 0; row < ListView_GetItemCount(list.window); ++row)
            texts += list_text(list.window, row, index) + ",";
        return texts;
    }

    void click_row(int row, WPARAM keys = 0)
    {
        RECT place;
        ListView_GetItemRect(list.window, row, &place, LVIR_LABEL);
        const LPARAM point = MAKELPARAM(place.left + 5, place.top + 5);
        PostMessageA(list.window, WM_LBUTTONUP, keys, point);  // the list waits for it
        SendMessageA(list.window, WM_LBUTTONDOWN, keys | MK_LBUTTON, point);
    }

    HWND dialog;
    RecordList list;
    int on_label = 0;  // the record that it shows
};

TEST(RecordList, TellsThatATableWasCutOff)
{
    const TestFolder folder;
    Answers user;
    Document label;
    const std::string path = label.database.path = folder / "k.dbf";
    ASSERT_TRUE(dbf_createDB(path, std::vector<DbFieldEntry>{{"NAME", 'C', 10}}));
    for (int record = 1; record <= 4; ++record)
        ASSERT_TRUE(dbf_put_record(path, record, std::vector<std::string>{"R"}));
    const Bytes whole = *read_file(path);
    ASSERT_TRUE(write_file(path, std::span(whole).first(whole.size() - 20)));
    EXPECT_EQ(dbs_read_records(nullptr, label)->records.size(), 2u);
    EXPECT_TRUE(user.last().starts_with("Die Datenbank ist beschädigt: 2 Datensätze fehlen!"));

    user.told.clear();
    g_open = {};
    g_open.document = label;
    EXPECT_FALSE(dbs_convert_database(nullptr)) << "the user names no file for the new table";
    g_open = {};
    EXPECT_EQ(user.told.size(), 1u) << "he knows before that it would lack them";
}

TEST(RecordList, ShowsTheChosenFieldFirstAndSortsByWhatIsShown)
{
    ListWindow window(true);
    dbs_show_table(window.list, std::make_shared<TableRows>(guests), 2);
    dbs_show_records(window.list, {{4, 2, {}}, {1, 10, "C:\\Rück\\seite.ds1"}, {2, 1, {}}});
    EXPECT_EQ(window.column(0), "    1,    2,    3,");
    EXPECT_EQ(window.column(2), ",seite.ds1,,");
    EXPECT_EQ(window.column(4), "8,10,9,");
    EXPECT_EQ(window.column(6), "ulm,Ulm,Aalen,");

    ListView_SetItemState(window.list.window, 1, LVIS_SELECTED, LVIS_SELECTED);
    window.click_title(5);  // names
    EXPECT_EQ(window.column(5), "abel,Mueller,Pa,");
    EXPECT_EQ(ui_selected_rows(window.list.window), std::vector<int>{2});  // still "Pa"
    window.click_title(5);
    EXPECT_EQ(window.column(5), "Pa,Mueller,abel,");
    window.click_title(1);  // copies are numbers
    EXPECT_EQ(window.column(1), "1,2,10,");
    window.click_title(5);
    EXPECT_EQ(window.column(5), "abel,Mueller,Pa,");
}

// Whoever delivers street by street would have to sort anew after each search.
TEST(RecordList, WhateverItShowsStandsInTheOrderThatTheUserHasChosen)
{
    ListWindow window(false), for_print(true);
    const auto table = std::make_shared<TableRows>(guests);
    for (ListWindow* shown : {&window, &for_print})
        dbs_show_table(shown->list, table, 0);
    dbs_show_records(window.list, dbs_all_records(guests));
    window.click_title(3);  // places
    window.click_title(2);  // towns
    dbs_show_records(window.list, std::vector{1, 2, 4}, {1});
    EXPECT_EQ(window.column(0), "    2,    4,    1,") << "in each town by places";
    EXPECT_EQ(dbs_selected_records(window.list), std::vector{1});

    dbs_show_records(for_print.list, std::vector{1, 2, 3, 4}, {3});
    dbs_show_in_order(for_print.list, window.list.order);
    EXPECT_EQ(for_print.column(4), "Mueller,P,abel,Pa,");
    EXPECT_EQ(dbs_selected_records(for_print.list), std::vector{3});

    dbs_show_field_first(window.list, 1);
    window.click_title(1);  // towns again
    EXPECT_EQ(window.column(0), "    4,    1,    2,");

    const TableRows other = {{"Café"}, {{"Nord"}, {"Mitte"}}};
    dbs_show_table(window.list, std::make_shared<TableRows>(other), 0);
    dbs_show_records(window.list, dbs_all_records(other));
    EXPECT_EQ(window.column(1), "Nord,Mitte,");
}

struct SortCase {
    const char* name;
    std::vector<std::string> texts;
    const char* sorted;
};
static const SortCase sorts[] = {
    {"German prices", {"102,64", "9,90", "", "1.050,00", "11,11"}, ",9,90,11,11,102,64,1.050,00,"},
    {"numbers of dBase", {"10.50", "-3", "9.90"}, "-3,9.90,10.50,"},
    {"lenses", {"+10,25", "+2,00", "-0,50", "0,00", "+1,25"}, "-0,50,0,00,+1,25,+2,00,+10,25,"},
    {"prices with their sign", {"10,50 €", "9 €"}, "9 €,10,50 €,"},
    {"whole prices", {"1.050 €", "999 €", "1.200.000 €"}, "999 €,1.050 €,1.200.000 €,"},
    {"shares", {"19%", "7 %", "100,5%"}, "7 %,19%,100,5%,"},
    {"whole numbers of Excel", {"1.050", "999", "1.200.000", ""}, ",999,1.050,1.200.000,"},
    {"three decimals", {"1.050", "12.000", "", "0.999"}, ",0.999,1.050,12.000,"},
    {"weights below one", {"0.75", "10.50", "9.90"}, "0.75,9.90,10.50,"},
    {"years of two digits", {"01.02.05", "31.12.99"}, "31.12.99,01.02.05,"},
    {"dates", {"02.01.2005", "01.02.2005", "31.12.99"}, "31.12.99,02.01.2005,01.02.2005,"},
    {"dates and guesses",
     {"ca. 2019", "12.6.2019", "3.VI.2019", "1.7.2018", ""},
     ",1.7.2018,12.6.2019,3.VI.2019,ca. 2019,"},
    {"zip codes, some shorter", {"97070", "01067", "1010"}, "01067,1010,97070,"},
    {"chapters, some like dates", {"2.13.1", "10.1.2"}, "2.13.1,10.1.2,"},
    {"places of a run", {"10", "Nan", "DNF", "9", ""}, ",9,10,DNF,Nan,"},
    {"house numbers", {"9", "10", "4a"}, "4a,9,10,"},
    {"lots", {"Los 112", "Los 57b", "Los 9", "Los 57", "Los 57a"}, "Los 9,Los 57,Los 57a,Los 57b,Los 112,"},
    {"bottles", {"0,5 l", "0,33 l", "10 l", "1,5 l"}, "0,33 l,0,5 l,1,5 l,10 l,"},
    {"long numbers", {"1000000000", "999999999", "99999999a"}, "99999999a,999999999,1000000000,"},
};

TEST(RecordList, SortsNumbersAndDatesByTheirValues)
{
    for (const SortCase& c : sorts) {
        TableRows table = {{"Feld"}, {}};
        for (const std::string& text : c.texts)
            table.records.push_back({text});
        ListWindow window(false);
        dbs_show_table(window.list, std::make_shared<TableRows>(table), 0);
        dbs_show_records(window.list, dbs_all_records(table));
        window.click_title(1);
        EXPECT_EQ(window.column(1), c.sorted) << c.name;
    }
}

// The sheet shows 15.03.28 where somebody was born in 1928, and 01.02.31 for a day to come.
TEST(RecordList, FindsAndSortsDatesByYearsThatTheyDoNotShow)
{
    const auto table = Tablora_GetDB(sample("geburtstage-calc.xls"), "geburtstage-calc", 1);
    ASSERT_TRUE(table);
    const std::vector<int> all = dbs_all_records(*table);
    EXPECT_EQ(dbs_find_records(*table, {.range_field = 1, .from = "01.01.1900", .to = "29.12.1956"}, all),
              (std::vector{1, 3}));
    ListWindow window(false);
    dbs_show_table(window.list, std::make_shared<TableRows>(*table), 0);
    dbs_show_records(window.list, all);
    window.click_title(2);
    EXPECT_EQ(window.column(2), "15.03.28,24.12.41,05.06.25,01.02.31,");
}

// Devices of 14.2.2024, 5.1.2026, 31.3.2026, 1.2.2025 and 1.4.2026
TEST(RecordList, FindsAndSortsDatesInWhateverFormTheSheetShowsThem)
{
    const auto table = Tablora_GetDB(sample("garantie-calc.xls"), "garantie-calc", 1);
    ASSERT_TRUE(table);
    const std::vector<int> all = dbs_all_records(*table);
    const struct {
        const char *from, *to;
    } quarters[] = {{"01.01.2026", "31.03.2026"}, {"01.2026", "03.2026"},  {"01/2026", "3/2026"},
                    {"Januar 2026", "März 2026"}, {"01.01.26", "03.2026"}, {"1. Januar 2026", "31. März 2026"}};
    for (int field = 0; field < 4; ++field) {
        for (const auto& [from, to] : quarters)
            EXPECT_EQ(dbs_find_records(*table, {.range_field = field, .from = from, .to = to}, all),
                      (std::vector{2, 3}))
                << table->records[0][field] << " from " << from;
        ListWindow window(false);
        dbs_show_table(window.list, std::make_shared<TableRows>(*table), 0);
        dbs_show_records(window.list, all);
        window.click_title(field + 1);
        EXPECT_EQ(window.column(0), "    1,    4,    2,    3,    5,") << table->records[0][field];
    }
}

TEST(RecordList, FindsAndSortsMonthsThatAreTexts)
{
    const auto batches = std::make_shared<TableRows>(TableRows{
        {"Verfall", "Artikel"},
        {{"05/2028", "5.2028"}, {"06/2027", "12.2024"}, {"", ""}, {"12/2026", "6.2027"}, {"1/2027", "1.2027"}}});
    const std::vector<int> all = dbs_all_records(*batches);
    for (const auto& [from, to] : {std::pair("01/2027", "06/2027"), std::pair("1.1.2027", "30.06.2027")})
        EXPECT_EQ(dbs_find_records(*batches, {.range_field = 0, .from = from, .to = to}, all), (std::vector{2, 5}));
    ListWindow window(false);
    dbs_show_table(window.list, batches, 0);
    dbs_show_records(window.list, all);
    window.click_title(1);
    EXPECT_EQ(window.column(1), ",12/2026,1/2027,06/2027,05/2028,");
    window.click_title(2);
    EXPECT_EQ(window.column(2), ",1.2027,5.2028,6.2027,12.2024,") << "numbers of articles";
}

TEST(RecordList, AYearAmongDatesIsAllItsDays)
{
    const TableRows graves = {{"Ruhezeit", "Nummer"},
                              {{"31.12.2027", "1250"},
                               {"01.01.2027", "12500"},
                               {"31.12.2026", "31.12.2027"},
                               {"2027", "57"},
                               {"unbefristet", "2027"},
                               {"-", ""},
                               {"01.01.2028", "900"}}};
    const std::vector<int> all = dbs_all_records(graves);
    const struct {
        int field;
        const char *from, *to;
        std::vector<int> found;
    } cases[] = {{0, "2027", "2027", {1, 2, 4}},
                 {0, "2026", "2027", {1, 2, 3, 4}},
                 {0, "2027", "01/2028", {1, 2, 4, 7}},
                 {0, "12/2027", "12/2027", {1}},
                 {1, "1000", "20000", {1, 2, 5}}};  // numbers, though one is a date by mistake
    for (const auto& [field, from, to, found] : cases)
        EXPECT_EQ(dbs_find_records(graves, {.range_field = field, .from = from, .to = to}, all), found)
            << from << " to " << to;
}

// With the year that the sheet tells for them
TEST(RecordList, TimesWithDotsAreNoDates)
{
    const auto table = std::make_shared<TableRows>(TableRows{.fields = {"Zeit"},
                                                             .records = {{"09.05.00"}, {"08.10.30"}},
                                                             .dates = {{0, {{"09.05.00", 0}, {"08.10.30", 0}}}}});
    EXPECT_EQ(dbs_find_records(*table, {.field = 0, .text = "09.05.00"}, {1, 2}), std::vector{1});
    ListWindow window(false);
    dbs_show_table(window.list, table, 0);
    dbs_show_records(window.list, dbs_all_records(*table));
    window.click_title(1);
    EXPECT_EQ(window.column(1), "08.10.30,09.05.00,");
}

TEST(RecordList, TheFirstTitleSelectsAllOrNone)
{
    ListWindow window(false);
    dbs_show_table(window.list, std::make_shared<TableRows>(guests), 0);
    dbs_show_records(window.list, std::vector<int>{1, 3, 4});
    EXPECT_EQ(window.column(0), "    1,    3,    4,");
    window.click_title(0);
    EXPECT_EQ(ui_selected_rows(window.list.window), (std::vector<int>{0, 1, 2}));
    window.click_title(0);
    EXPECT_TRUE(ui_selected_rows(window.list.window).empty());
}

TEST(RecordList, OnlyAmongSeveralRecordsTheUserHasToSelectOne)
{
    const Answers answers;
    ListWindow window(true);
    dbs_show_table(window.list, std::make_shared<TableRows>(guests), 0);
    dbs_show_records(window.list, std::vector<int>{1, 3});
    EXPECT_FALSE(dbs_something_selected(window.list));
    EXPECT_EQ(answers.told.size(), 1u);
    dbs_show_records(window.list, std::vector<int>{3});
    EXPECT_TRUE(dbs_something_selected(window.list));
    EXPECT_EQ(ui_selected_rows(window.list.window), std::vector<int>{0});
    EXPECT_EQ(answers.told.size(), 1u);
}

TEST(RecordList, TheLabelShowsTheRecordThatWasClickedLast)
{
    ListWindow window(false);
    dbs_show_table(window.list, std::make_shared<TableRows>(guests), 0);
    dbs_show_records(window.list, std::vector<int>{1, 2, 3, 4});
    window.click_row(1);
    EXPECT_EQ(window.on_label, 2);
    window.click_row(3, MK_SHIFT);
    EXPECT_EQ(window.on_label, 4);
    window.click_row(0, MK_SHIFT);
    EXPECT_EQ(window.on_label, 1);
    EXPECT_EQ(ui_selected_rows(window.list.window), (std::vector{0, 1}));
}
