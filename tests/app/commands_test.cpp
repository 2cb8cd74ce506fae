// The command table against everything that names a command: menus, keys, toolbars.
#include <algorithm>
#include <functional>
#include <set>

#include "app/commands.h"
#include "app/menus.h"
#include "canvas/label_change.h"
#include "canvas/selecting.h"
#include "canvas/text_input.h"
#include "canvas/text_place.h"
#include "doc/recent_files.h"
#include "files/document_files.h"
#include "geometry/every_kind.h"
#include "main_window.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/files.h"
#include "support/paths.h"
#include "ui/command_numbers.h"
#include "ui/controls/files.h"
#include "ui/frame_parts.h"
#include "ui/help.h"

constexpr int end_of_recent_files = 279;  // an empty item that marks their place

static std::vector<Command> all_commands()
{
    std::vector<Command> all;
    for (auto group : {file_commands, print_commands, settings_commands, edit_commands, view_commands, surface_commands,
                       insert_commands, text_commands, object_commands, change_commands, align_commands, table_commands,
                       help_commands, tool_window_commands})
        all.insert(all.end(), group.begin(), group.end());
    return all;
}

static void for_each_item(HMENU menu, const std::function<void(int number, const std::string& text)>& look)
{
    for (int i = 0; i < GetMenuItemCount(menu); ++i) {
        char text[256] = "";
        GetMenuStringA(menu, i, text, sizeof text, MF_BYPOSITION);
        if (HMENU popup = GetSubMenu(menu, i))
            for_each_item(popup, look);
        else if (const int number = static_cast<int>(GetMenuItemID(menu, i)))
            look(number, text);
    }
}

TEST(CommandTable, HasEachCommandOnceWithItsHelp)
{
    std::set<int> numbers;
    for (const Command& command : all_commands()) {
        EXPECT_TRUE(numbers.insert(command.number).second) << command.number << " has two rows";
        EXPECT_TRUE(!command.page || std::string(command.page).ends_with(".htm")) << command.number;
        EXPECT_TRUE(!command.movie || std::string(command.movie).ends_with(".SCM")) << command.number;
        const Command* acting = app_find_acting(command.number);
        ASSERT_TRUE(acting && app_find_acting(acting->number) == acting) << command.number;
        EXPECT_TRUE(!command.run || acting->number == command.number) << command.number << ": its function never runs";
    }
}

// Numbers that stored templates may name, but nothing here sends. No other command may lack its function.
constexpr int without_function[] = {628, 631, 632};

TEST(CommandTable, LacksNoFunctionUnnoticed)
{
    for (const Command& command : all_commands()) {
        const bool may_lack_it = std::ranges::find(without_function, command.number) != std::end(without_function);
        EXPECT_TRUE(may_lack_it || app_command_is_built(command.number)) << command.number;
    }
}

TEST(CommandTable, KnowsWhatMenusAndKeysSend)
{
    for (const char* name : {"MENU_STANDARD", "IDR_MENU1"}) {
        HMENU menu = LoadMenuA(GetModuleHandleA(nullptr), name);
        ASSERT_TRUE(menu) << name;
        for_each_item(menu, [&](int number, const std::string& text) {
            EXPECT_TRUE(app_find_command(number) || number == end_of_recent_files) << name << ": " << number << text;
        });
        DestroyMenu(menu);
    }
    ACCEL keys[100];
    const int count =
        CopyAcceleratorTableA(LoadAcceleratorsA(GetModuleHandleA(nullptr), "MYACCELS"), keys, std::size(keys));
    EXPECT_GT(count, 40);
    std::set<std::pair<int, int>> known;
    for (int i = 0; i < count; ++i) {
        EXPECT_TRUE(app_find_command(keys[i].cmd)) << "key " << keys[i].key << " sends " << keys[i].cmd;
        EXPECT_TRUE(known.emplace(keys[i].fVirt & 0x1f, keys[i].key).second) << keys[i].key << " has two commands";
    }
}

static UINT state_of(HMENU menu, int number)
{
    const int count = GetMenuItemCount(menu);
    for (int i = 0; i < count; ++i)
        if (HMENU popup = GetSubMenu(menu, i)) {
            SendMessageA(g_hwnd_main, WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(popup), 0);
            if (const UINT state = state_of(popup, number); state != static_cast<UINT>(-1))
                return state;
        } else if (static_cast<int>(GetMenuItemID(menu, i)) == number) {
            return GetMenuState(menu, i, MF_BYPOSITION);
        }
    return static_cast<UINT>(-1);
}

static std::string text_of(HMENU menu, int number)
{
    char text[512] = "";
    GetMenuStringA(menu, number, text, sizeof text, MF_BYCOMMAND);
    return text;
}

TEST_F(MainWindow, RecentFilesCanBeTold)
{
    doc_add_recent_file("C:\\Müller & Söhne\\Preise.ds");
    doc_add_recent_file("C:\\" + std::string(200, 'x') + "\\Preise 2.5.ds");
    const HMENU menu = GetMenu(g_hwnd_main);
    state_of(menu, 9001);
    EXPECT_EQ(text_of(menu, 9002), " 2. C:\\Müller && Söhne\\Preise.ds");
    EXPECT_LT(text_of(menu, 9001).size(), 110u);
    EXPECT_TRUE(text_of(menu, 9001).ends_with("\\Preise 2.5.ds"));
}

TEST_F(MainWindow, MenusShowTheKeysOfTheirCommands)
{
    const HMENU menu = GetMenu(g_hwnd_main);
    const struct {
        int command;
        const char* text;
    } cases[] = {
        {command_save, "&Speichern\tStrg+S"},
        {command_save_as, "Speichern &unter\tStrg+Umschalt+S"},
        {command_copy_to_this_label, "aktueller Aufkleber/Karte\tAlt+K"},
        {command_delete, "markiertes Element löschen\tEntf"},
        {command_lock, "Festsetzen\tStrg+Alt+<"},
        {command_maximize, "maximale Größe\tF8"},
        {command_zoom_33, "33 %"},
    };
    for (const auto& c : cases)
        for (int opened = 0; opened < 2; ++opened) {
            state_of(menu, c.command);
            EXPECT_EQ(text_of(menu, c.command), c.text);
        }
}

TEST_F(MainWindow, SavingAsksForANameOnlyOnce)
{
    const std::string path = folder / "Wein.ds1";
    add_text("Wein");
    ASSERT_TRUE(file_save_document(path));
    for (const char* words : {"Bier", "Saft"}) {  // a dialog would wait for an answer
        add_text(words, 100);
        app_run_command(command_save);
        EXPECT_FALSE(g_open.modified);
    }
    EXPECT_EQ(doc_read_label_file(path).document.elements().size(), 3u);
}

TEST_F(MainWindow, SavingLeavesOutATextThatHasOnlyBegunAndTypingGoesOnThere)
{
    const std::string path = folder / "Wein.ds1";
    add_text("Wein");
    ASSERT_TRUE(file_save_document(path));
    canvas_place_caret(0, 4);
    canvas_type_character('\r');
    app_run_command(command_save);
    EXPECT_EQ(doc_read_label_file(path).document.elements().size(), 1u);
    canvas_type_character('x');
    EXPECT_EQ(g_open.document.elements().at(1).text, "x");
}

TEST_F(MainWindow, TypingGoesOnInATitleThatAStepBackMovesAsWell)
{
    add_text("Vase");
    g_open.selection = {0};
    app_run_command(command_centre_across);
    canvas_select({});
    canvas_place_caret(0, 4);
    for (const char letter : std::string(" aus Glas"))
        canvas_type_character(letter);
    app_run_command(command_undo);
    canvas_type_character('n');
    ASSERT_EQ(g_open.document.elements().size(), 1u);
    EXPECT_EQ(g_open.document.elements()[0].text, "Vasen");
}

TEST_F(MainWindow, CentringTellsWhatNowLiesOnAnother)
{
    add_text("Wein").top = 0;
    add_text("Saft").top = 50;
    g_open.selection = {1};
    app_run_command(command_centre_down);
    EXPECT_TRUE(answers.told.empty());
    g_open.selection = {0};
    app_run_command(command_centre_down);
    EXPECT_EQ(answers.last(), fill_in(txt::liegen_jetzt_uebereinander, {"Wein", "Saft"}));
}

TEST_F(MainWindow, TypingGoesOnInItsTextWhenAStepBackBringsWhatLayBelowIt)
{
    add_text("Wein", 10);
    add_text("Saft", 100);
    add_text("Bier", 200);
    g_open.selection = {0};
    app_run_command(command_delete);
    canvas_place_caret(0, 4);
    app_run_command(command_undo);
    canvas_type_character('!');
    ASSERT_EQ(g_open.document.elements().size(), 3u);
    EXPECT_EQ(g_open.document.elements()[1].text, "Saft!");
}

TEST_F(MainWindow, SavingAsksForANameWhereTheWorkOfOthersStays)
{
    const std::string path = folder / "Wein.ds1", theirs = "vom Kollegen";
    add_text("Wein");
    ASSERT_TRUE(file_save_document(path));
    add_text("Bier", 100);
    write_file(path, theirs);
    answers.buttons = {IDNO};
    const UiScript user({press_button(IDCANCEL)});
    app_run_command(command_save);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(read_file(path)->size(), theirs.size());
    EXPECT_TRUE(g_open.modified);
}

// As labels out of e-mails and .zip files are, in folders that are soon gone
TEST_F(MainWindow, SavingAWriteProtectedLabelLeadsToThePlaceForLabels)
{
    const std::string path = folder / "Temp\\Wein.ds1", home = join_path(folders.data, "Wein.ds1");
    create_folders(folder / "Temp");
    add_text("Wein");
    ASSERT_TRUE(file_save_document(path));
    SetFileAttributesA(path.c_str(), FILE_ATTRIBUTE_READONLY);
    add_text("Bier", 100);
    const UiScript user({[](HWND sheet) {
        const HWND page = shown_page(sheet);
        return page != sheet && (press(page, id_manager_save), true);
    }});
    app_run_command(command_save);
    SetFileAttributesA(path.c_str(), FILE_ATTRIBUTE_NORMAL);
    EXPECT_TRUE(answers.told.at(0).ends_with("schreibgeschützt.")) << answers.last();
    EXPECT_EQ(doc_read_label_file(home).document.elements().size(), 2u);
    EXPECT_EQ(g_open.path, home);
}

TEST_F(MainWindow, WhoTakesBackAllSinceSavingNeedNotSave)
{
    add_text("Wein");
    ASSERT_TRUE(file_save_document(folder / "Wein.ds1"));
    change_label([](Document& document) { document.elements()[0].left = 30; });
    EXPECT_TRUE(g_open.modified);
    app_run_command(command_undo);
    EXPECT_FALSE(g_open.modified);
    app_run_command(command_redo);
    EXPECT_TRUE(g_open.modified);
}

TEST_F(MainWindow, TheMenuOfItsWindowStaysUsable)
{
    const HMENU menu = GetSystemMenu(g_hwnd_main, FALSE);
    SendMessageA(g_hwnd_main, WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(menu), MAKELPARAM(0, TRUE));
    EXPECT_FALSE(GetMenuState(menu, SC_CLOSE, MF_BYCOMMAND) & MF_GRAYED);
}

TEST_F(MainWindow, MenusFollowTheDocument)
{
    const HMENU menu = GetMenu(g_hwnd_main);
    EXPECT_TRUE(state_of(menu, 641 /* Duplizieren */) != static_cast<UINT>(-1));
    EXPECT_TRUE(state_of(menu, 460 /* Kopieren */) & MF_GRAYED);
    EXPECT_TRUE(state_of(menu, 870 /* Rückgängig */) & MF_GRAYED);
    add_text("Wein");
    canvas_select({0});
    undo_take_step(g_open.document);
    EXPECT_FALSE(state_of(menu, 460) & MF_GRAYED);
    EXPECT_FALSE(state_of(menu, 870) & MF_GRAYED);

    app_run_command(1520);
    EXPECT_TRUE(state_of(menu, 1520) & MF_CHECKED);
    EXPECT_FALSE(state_of(menu, 1540) & MF_CHECKED);
    app_run_command(194);
    EXPECT_TRUE(state_of(menu, 194) & MF_CHECKED);
    EXPECT_FALSE(state_of(menu, 1520) & MF_CHECKED);

    g_open.document.format.max_zoom = 200;
    EXPECT_FALSE(state_of(menu, 1540 /* 200 % */) & MF_GRAYED);
    EXPECT_TRUE(state_of(menu, 1550 /* 300 % */) & MF_GRAYED);
    app_run_command(1540);
    app_run_command(1478 /* larger */);
    EXPECT_TRUE(state_of(menu, 1540) & MF_CHECKED);
}

TEST_F(MainWindow, OffersWhatTheOpenLabelAllows)
{
    constexpr int copy_to_library = 230, take_from_library = 497, copy_here = 460, copy_to_others = 940,
                  edit_table = 370;
    EXPECT_FALSE(app_command_available(copy_to_library));
    EXPECT_FALSE(app_command_available(command_insert_turned_copies_as_well)) << "as the one that it acts as";
    EXPECT_TRUE(app_command_available(take_from_library));
    EXPECT_FALSE(app_command_available(edit_table));
    add_text("Wein");
    g_open.document.labels.resize(2);
    EXPECT_TRUE(app_command_available(copy_to_library));
    EXPECT_TRUE(app_command_available(copy_to_others));

    g_open.document.parts.resize(1);
    g_open.document.current_part = 0;
    add_text("Wein");
    EXPECT_FALSE(app_command_available(copy_here));
    canvas_select({0});
    EXPECT_TRUE(app_command_available(copy_here));
    EXPECT_FALSE(app_command_available(copy_to_others));
    EXPECT_FALSE(app_command_available(command_define_work_area));  // it would lie on the label behind
}

TEST_F(MainWindow, OffersWhatSuitsTheSelection)
{
    Document every = doc_new_on_format(fmt_select_by_code("0e", 1).value().format, 1);
    every.elements() = EveryKind().document.elements();
    const int pdf417 = static_cast<int>(every.elements().size());
    every.elements().emplace_back().kind = ElementKind::pdf417;
    doc_open(every, "");
    UpdateWindow(g_canvas.canvas);  // which centres what is to be kept so
    const Document opened = g_open.document;
    constexpr int text = 0, other_text = 1, picture = 12, cut_picture = 14, barcode = 16;
    struct {
        int command;
        Selection offered, greyed;
    } cases[] = {{command_align_left, {text, picture}, {text}},
                 {command_duplicate, {barcode}, {}},
                 {command_color, {text, other_text}, {text, picture}},
                 {command_color, {text}, {cut_picture}},
                 {command_transparent_color, {text, picture}, {text, barcode}},
                 {command_transparent_color, {picture}, {pdf417}},
                 {command_join_texts, {text, other_text}, {text, barcode}},
                 {command_maximize, {picture}, {barcode}},
                 {command_stretch_up, {picture}, {text}},
                 {command_text_attributes, {text, barcode}, {barcode}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.command);
        canvas_select(c.offered);
        EXPECT_TRUE(app_command_available(c.command));
        canvas_select(c.greyed);
        EXPECT_FALSE(app_command_available(c.command));
        answers.told.clear();
        app_run_command(c.command);  // by its key
        EXPECT_EQ(answers.told.size(), 1u);
        EXPECT_TRUE(g_open.document == opened);
    }
    canvas_select({picture});
    for (const int new_one : {command_code39, command_year, command_month_series, command_code25_for_cd})
        EXPECT_TRUE(app_command_available(new_one)) << new_one;
    g_canvas.tool = {ToolMode::help_pointer};  // explains what cannot be run now
    EXPECT_TRUE(app_command_available(command_align_left));
    g_canvas.tool = {ToolMode::select};
}

TEST_F(MainWindow, APdf417SaysWhatTheMarkedTextsDo)
{
    add_text("Kiste 7");
    add_text("Ulm");
    g_open.selection = {0, 1};
    const UiScript user({press_button(IDOK)});
    app_run_command(command_pdf417);
    EXPECT_EQ("Kiste 7\r\nUlm\r\n", g_open.document.elements().back().memo);
}

// What the user asked for with the pointer, F1 or F2 is shown once, in place of the command.
struct ShownHelp {
    ShownHelp()
    {
        shown.clear();
        open_help_page = [](HWND, const std::string&, const std::string& page) { return shown += page + " ", true; };
        clock_before = clock_ms;
        clock_ms = [] { return now += 10000; };  // pages that follow fast on another one are left out
    }
    ~ShownHelp() { open_help_page = page_before, clock_ms = clock_before; }
    static inline std::string shown;
    static inline uint64_t now = 0;
    decltype(open_help_page) page_before = open_help_page;
    uint64_t (*clock_before)();
};

TEST_F(MainWindow, CommandsShowTheirHelpWhenAsked)
{
    folders.help_file = built_program_folder() + "Quorvantel.chm";
    const ShownHelp help;
    g_open.view.zoom = 1;
    struct {
        int command;
        bool pointer, page;
        const char* shown;
        bool runs;
    } cases[] = {
        {1500, false, false, "", true},
        {1500, true, false, "Men\xFC_Ansicht.htm ", false},
        {1500, false, true, "Men\xFC_Ansicht.htm ", false},
        {command_search_files, true, false, "Datei_suchen.htm ", false},
        {command_shape_centre_block_across, false, true, "Grafikblock_zur_horizontalen_Aufklebermitte.htm ", false},
        {1478, true, true, "", true},  // a key for the zoom has no help
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.command);
        app_run_command(1520);
        ShownHelp::shown.clear();
        g_canvas.tool = {c.pointer ? ToolMode::help_pointer : ToolMode::select};
        help_request = {.page = c.page};
        app_run_command(c.command);
        EXPECT_EQ(c.shown, ShownHelp::shown);
        EXPECT_EQ(c.runs, g_open.view.zoom != 1);
        EXPECT_TRUE(!*c.shown || g_canvas.tool.mode != ToolMode::help_pointer) << "once only";
        EXPECT_FALSE(help_request.page) << "the next command runs";
        g_canvas.tool = {ToolMode::select};
    }
    ShownHelp::shown.clear();
    g_canvas.tool = {ToolMode::help_pointer};
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_ESCAPE, 0);
    EXPECT_EQ(ShownHelp::shown, "");
    EXPECT_FALSE(g_canvas.tool.is_armed());
}

TEST_F(MainWindow, F1InAMenuExplainsTheHighlightedCommand)
{
    folders.help_file = built_program_folder() + "Quorvantel.chm";
    const ShownHelp help;
    ui_watch_help_keys();
    g_open.view.zoom = 1;
    SendMessageA(g_hwnd_main, WM_MENUSELECT, 1500, 0);
    MSG key = {};
    key.message = WM_KEYDOWN;
    key.wParam = VK_F1;
    EXPECT_TRUE(CallMsgFilterA(&key, MSGF_MENU)) << "the menu must not see the key";
    EXPECT_EQ("", ShownHelp::shown) << "it is still open";
    SendMessageA(g_hwnd_main, WM_EXITMENULOOP, 0, 0);
    handle_messages();
    EXPECT_EQ("Men\xFC_Ansicht.htm ", ShownHelp::shown);
    EXPECT_EQ(1, g_open.view.zoom) << "the command has not run";
}

TEST_F(MainWindow, F3GoesFromATextToItsFrameAndBack)
{
    add_text("Wein");
    canvas_place_caret(0, 4);
    for (const char letter : {'e', 's'}) {
        SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_F3, 1);
        EXPECT_EQ(g_open.selection, Selection({0}));
        SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_F3, 1);
        SendMessageA(g_canvas.canvas, WM_CHAR, letter, 1);
    }
    EXPECT_EQ(g_open.document.elements()[0].text, "Weines");

    add_text("Saft");
    canvas_select({0, 1});
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_F3, 1);
    SendMessageA(g_canvas.canvas, WM_CHAR, 's', 1);
    EXPECT_EQ(g_open.document.elements()[1].text, "Safts") << "the last of several";

    app_run_command(command_select);
    canvas_select({});
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_F3, 1);
    SendMessageA(g_canvas.canvas, WM_CHAR, '!', 1);
    EXPECT_EQ(g_open.document.elements()[1].text, "Safts!") << "none is selected";

    g_open.document.elements()[0].text.clear();
    canvas_place_caret(0, 0);
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_F3, 1);
    ASSERT_EQ(g_open.document.elements().size(), 1u);
    EXPECT_EQ(g_open.selection, Selection()) << "not the other text, which has come to its place";
}

TEST_F(MainWindow, F3OnAMarkedNumberOpensItsDialogAndWritesIntoNoOtherText)
{
    ElementRecord& number = add_text("17");
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.source = "17", number.series_count = number.series_step = 1;
    add_text("Damen", 100);
    canvas_select({0});
    const UiScript user({press_button(IDCANCEL)});
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_F3, 1);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(g_open.selection, Selection({0}));
    EXPECT_FALSE(g_canvas.caret_shown);
}

TEST_F(MainWindow, WhoTakesBackWhatHeHasDrawnDrawsItAgain)
{
    app_run_command(command_draw_rectangle);
    const ElementRecord shape = g_canvas.tool.shape;
    change_label([&](Document& document) { document.elements().push_back(shape); });
    app_run_command(command_undo);
    EXPECT_TRUE(g_open.document.elements().empty());
    EXPECT_EQ(g_canvas.tool.mode, ToolMode::draw_shape);
    EXPECT_EQ(g_canvas.tool.shape, shape);
}

TEST_F(MainWindow, ScalingTakesAllWhereNothingIsMarkedAndTypingReplacesNothing)
{
    add_text("Wein");
    add_text("Saft", 100);
    canvas_select({});
    app_run_command(command_scale_by_mouse);
    EXPECT_EQ(g_open.selection, Selection({0, 1}));
    app_run_command(command_type);
    EXPECT_EQ(g_open.selection, Selection());
}

TEST_F(MainWindow, LettersTypedOnWhileAQuestionAppearsDoNotAnswerIt)
{
    ui_watch_help_keys();
    const HWND button = CreateWindowA("BUTTON", "&Nein", WS_POPUP, 0, 0, 50, 20, nullptr, nullptr, nullptr, nullptr);
    const auto reaches_it = [&](UINT message, WPARAM key, DWORD time) {
        MSG sent = {button, message, key, 1, time, {}};
        return !CallMsgFilterA(&sent, MSGF_DIALOGBOX);
    };
    EXPECT_TRUE(reaches_it(WM_PAINT, 0, 1000));
    EXPECT_TRUE(reaches_it(WM_KEYDOWN, VK_RETURN, 1050)) << "who knows the question answers it at once";
    for (const DWORD time : {1100, 1400, 1700})
        EXPECT_FALSE(reaches_it(WM_CHAR, 'n', time)) << time;
    EXPECT_FALSE(reaches_it(WM_KEYDOWN, VK_RETURN, 1900)) << "it ends the word";
    EXPECT_TRUE(reaches_it(WM_KEYDOWN, VK_RETURN, 2600)) << "the user has read the question";
    EXPECT_TRUE(reaches_it(WM_CHAR, 'n', 2700));
    DestroyWindow(button);
}

// ---- All commands, run as by users who look around and then think better of it

struct Group {
    const char* name;
    std::span<const Command> commands;
};
class EveryCommand : public MainWindow, public testing::WithParamInterface<std::tuple<Group, Selection>> {
protected:
    ~EveryCommand() override
    {
        open_help_page = before_.page;
        start_program = before_.start;
    }

private:
    struct {
        decltype(open_help_page) page =
            std::exchange(open_help_page, [](HWND, const std::string&, const std::string&) { return true; });
        decltype(start_program) start =
            std::exchange(start_program, [](const std::string&, const std::string&) { return true; });
    } before_;
};
static std::string run_name(const testing::TestParamInfo<EveryCommand::ParamType>& info)
{
    const auto& [group, selection] = info.param;
    return std::string(group.name) + "With" + std::to_string(selection.size()) + "Selected";
}
INSTANTIATE_TEST_SUITE_P(
    , EveryCommand,
    testing::Combine(testing::Values(Group{"File", file_commands}, Group{"Print", print_commands},
                                     Group{"Settings", settings_commands}, Group{"Edit", edit_commands},
                                     Group{"View", view_commands}, Group{"Surface", surface_commands},
                                     Group{"Insert", insert_commands}, Group{"Text", text_commands},
                                     Group{"Object", object_commands}, Group{"Change", change_commands},
                                     Group{"Align", align_commands}, Group{"Table", table_commands},
                                     Group{"Help", help_commands}),
                     testing::Values(Selection{}, Selection{0}, Selection{0, 1})),
    run_name);

TEST_P(EveryCommand, CanBeGivenUpAndTakenBack)
{
    constexpr int leave = 200, object_menu = 299;  // the menu would wait for a choice
    add_text("Wein", 10);
    add_text("Bier", 120).top = 60;
    const Document before = g_open.document;
    const auto& [group, selection] = GetParam();
    for (const Command& command : group.commands) {
        if (command.number == leave || command.number == object_menu || !command.run)
            continue;
        SCOPED_TRACE(command.number);
        doc_open(before, "");
        g_open.modified = true;
        g_open.selection = selection;
        answers.questions.assign(9, Answer::cancel);
        answers.buttons.assign(9, IDCANCEL);
        if (selection.empty())
            canvas_place_caret(1, 2);
        {
            const UiScript user({[](HWND dialog) { return press(dialog, IDCANCEL), false; }});
            app_run_command(command.number);
            handle_messages();
        }
        const bool goes_on = selection.empty() && g_open.selection.empty() && !g_canvas.tool.is_armed() &&
                             !g_canvas.take_text && before.elements() == g_open.document.elements() &&
                             !(command.traits & ends_typing);
        if (goes_on) {
            canvas_type_character('!');
            EXPECT_EQ("Bi!er", g_open.document.elements()[1].text);
        }
        while (undo_step_count() > 0)
            undo_step_back();
        EXPECT_EQ(before.elements(), g_open.document.elements());
    }
}

// ---- Commands that change the label, run as by users who agree to everything

class ChangingCommand : public EveryCommand {};
INSTANTIATE_TEST_SUITE_P(
    , ChangingCommand,
    testing::Combine(testing::Values(Group{"Surface", surface_commands}, Group{"Insert", insert_commands},
                                     Group{"Text", text_commands}, Group{"Object", object_commands},
                                     Group{"Change", change_commands}, Group{"Align", align_commands}),
                     testing::Values(Selection{0}, Selection{0, 1}, Selection{12})));

TEST_P(ChangingCommand, IsOneStepBackAndForth)
{
    Document before = doc_new_on_format(fmt_select_by_code("0e", 1).value().format, 1);
    before.elements() = EveryKind().document.elements();
    const auto& [group, selection] = GetParam();
    for (const Command& command : group.commands) {
        if (!command.run)
            continue;
        SCOPED_TRACE(command.number);
        doc_open(before, "");
        UpdateWindow(g_canvas.canvas);  // which centres what is to be kept so
        const Document opened = g_open.document;
        canvas_select(selection);
        const bool is_offered = app_command_available(command.number);
        answers.told.clear();
        {
            std::set<HWND> agreed;
            const UiScript user(
                {[&](HWND dialog) { return press(dialog, agreed.insert(dialog).second ? IDOK : IDCANCEL), false; }});
            app_run_command(command.number);
            handle_messages();
        }
        g_document_events.leave_tool_mode();
        EXPECT_FALSE(is_offered && answers.last() == ui_string(txt::diese_funktion_wird_fuer_dieses_32508));
        const Document changed = g_open.document;
        EXPECT_EQ(changed == opened ? 0 : 1, undo_step_count());
        EXPECT_EQ(changed != opened, g_open.modified);
        undo_step_back();
        EXPECT_TRUE(opened == g_open.document);
        undo_step_forward();
        EXPECT_TRUE(changed == g_open.document);
    }
}
