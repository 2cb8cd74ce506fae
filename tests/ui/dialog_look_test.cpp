#include "ui/dialog_look.h"

#include <commctrl.h>

#include "program.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/files.h"
#include "support/settings.h"
#include "ui.h"
#include "ui/dialog_parts.h"
#include "ui/mnemonics.h"
#include "ui/painting.h"

// A dialog of the program with a question's template: text 100, buttons 101 and 102.
static constexpr DialogControl controls[] = {
    {.control = 100, .text = txt::hinweis}, {.control = 101, .text = txt::ja}, {.control = 102, .text = txt::nein}};
static constexpr DialogLook look = {
    .position_key = "Probe", .title = txt::hinweis, .help_page = "Probe.htm", .controls = controls};

static INT_PTR CALLBACK proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    if (message == WM_COMMAND)
        return EndDialog(dialog, LOWORD(wparam));
    return message == WM_INITDIALOG;
}

class DialogLookTest : public testing::Test {
protected:
    INT_PTR run(std::vector<UiScript::Step> steps)
    {
        UiScript user(std::move(steps));
        return run_dialog(nullptr, "YesNoDlg", proc);
    }

    TestFolder folder_;
    Answers answers_;
};

TEST_F(DialogLookTest, KeepsItsPositionAndIsPulledBackOntoTheScreen)
{
    RECT area = {};
    auto move = [](HWND dialog) { return SetWindowPos(dialog, nullptr, 30, 40, 0, 0, SWP_NOSIZE | SWP_NOZORDER) != 0; };
    auto look_at = [&](HWND dialog) { return GetWindowRect(dialog, &area) != 0; };

    run({move, press_button(102)});
    run({look_at, press_button(102)});
    EXPECT_EQ(area.left, 30);
    EXPECT_EQ(area.top, 40);

    ini_write("Probe", "XPos", 9000, "iPOSDIALOG.ini");
    run({look_at, press_button(102)});
    EXPECT_EQ(area.right, GetSystemMetrics(SM_CXSCREEN));

    ini_write("Probe", "YPos", -900, "iPOSDIALOG.ini");  // on a screen that was taken away
    run({look_at, press_button(102)});
    EXPECT_NEAR(area.left + area.right, GetSystemMetrics(SM_CXSCREEN), 2);
}

TEST_F(DialogLookTest, WindowsBesideTheLabelOpenWithinReach)
{
    HWND window = CreateWindowA("STATIC", "", WS_POPUP, 0, 0, 200, 80, nullptr, nullptr, nullptr, nullptr);
    RECT screen, area;
    SystemParametersInfoA(SPI_GETWORKAREA, 0, &screen, 0);
    ui_place_window_from_ini(window, "Feldfenster");
    GetWindowRect(window, &area);
    EXPECT_EQ(area.right, screen.right);
    EXPECT_EQ(area.top, screen.top);

    ini_write("Feldfenster", "XPos", -3000);  // on a screen that was taken away
    ini_write("Feldfenster", "YPos", 9000);
    ui_place_window_from_ini(window, "Feldfenster");
    GetWindowRect(window, &area);
    EXPECT_EQ(area.left, screen.left);
    EXPECT_EQ(area.bottom, screen.bottom);

    SetWindowPos(window, nullptr, 0, 0, 200, screen.bottom + 100, SWP_NOMOVE | SWP_NOZORDER);
    ui_center_window(window);
    GetWindowRect(window, &area);
    EXPECT_EQ(area.top, screen.top);  // where its title is
    DestroyWindow(window);
}

TEST_F(DialogLookTest, KeysReachThePaintedButtons)
{
    auto key = [](int key, int control) {
        return [=](HWND dialog) { return SetFocus(GetDlgItem(dialog, control)), post_key(key), true; };
    };
    EXPECT_EQ(run({key(VK_RETURN, 102)}), 102);
    EXPECT_EQ(run({[](HWND dialog) {
                  SetFocus(GetDlgItem(dialog, 102));
                  PostMessageA(GetFocus(), WM_KEYDOWN, VK_SPACE, 1);
                  PostMessageA(GetFocus(), WM_KEYUP, VK_SPACE, 0xC0000001);
                  return true;
              }}),
              102);
    EXPECT_EQ(run({key(VK_ESCAPE, 101)}), IDCANCEL);
    EXPECT_EQ(run({[](HWND dialog) {  // Alt+N
                  SetFocus(GetDlgItem(dialog, 101));
                  PostMessageA(GetFocus(), WM_SYSCHAR, 'n', 1 << 29);
                  return true;
              }}),
              102);
    HWND next = nullptr;
    run({key(VK_TAB, 101), [&](HWND dialog) { return next = GetFocus(), next == GetDlgItem(dialog, 102); },
         press_button(101)});
    EXPECT_TRUE(next);
}

TEST_F(DialogLookTest, AControlThatGoesPassesTheFocusOn)
{
    for (void (*take_away)(HWND, int, bool) : {ui_enable, ui_show})
        run({[=](HWND dialog) {
            SetFocus(GetDlgItem(dialog, 102));
            take_away(dialog, 102, false);
            EXPECT_EQ(GetFocus(), GetDlgItem(dialog, 101));
            return press(dialog, 101), true;
        }});
}

TEST_F(DialogLookTest, TheFocusIsSeen)
{
    constexpr COLORREF pink = RGB(200, 111, 175);
    int with_focus = 0, without = 0;
    run({[&](HWND dialog) {
        HWND button = GetDlgItem(dialog, 102);
        without = WindowPicture(button).count(pink);
        SetFocus(button);
        with_focus = WindowPicture(button).count(pink);

        HWND list = CreateWindowA(WC_LISTVIEWA, "", WS_CHILD | WS_VISIBLE | LVS_REPORT, 0, 0, 90, 40, dialog, nullptr,
                                  nullptr, nullptr);
        LVITEMA row = {};
        ListView_InsertItem(list, &row), ListView_InsertItem(list, &row);
        SetFocus(list);
        EXPECT_EQ(ListView_GetNextItem(list, -1, LVNI_FOCUSED), 0);
        EXPECT_EQ(ListView_GetSelectedCount(list), 0u) << "seen is not marked";
        for (const int marked : {0, 1}) {
            SendMessageA(list, WM_KEYDOWN, VK_DOWN, 1);
            EXPECT_EQ(ListView_GetNextItem(list, -1, LVNI_SELECTED), marked);
        }
        return press(dialog, 102), true;
    }});
    EXPECT_EQ(without, 0);
    EXPECT_GT(with_focus, 50);
}

static INT_PTR CALLBACK with_movie_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    return dialog_look(dialog, {.movie = "any"}, message, wparam, lparam).value_or(FALSE);
}

TEST_F(DialogLookTest, ButtonsCloseUpWhereNoFilmsAre)
{
    constexpr int help = 1038, movie = 2038;
    const struct {
        const char* dialog;
        std::vector<int> row;  // from the right
    } cases[] = {{"Jahrgang", {help}}, {"BANNERdlg", {help, IDCANCEL, IDOK}}};
    for (const auto& c : cases) {
        HWND dialog = open_dialog(nullptr, c.dialog, with_movie_proc);
        const auto area = [=](int control) {
            RECT area;
            GetWindowRect(GetDlgItem(dialog, control), &area);
            return area;
        };
        LONG end = area(movie).right;
        EXPECT_EQ(area(c.row[0]).right, end) << c.dialog;
        for (const int button : c.row) {
            EXPECT_LE(area(button).right, end) << c.dialog;
            EXPECT_GE(area(button).right, end - 15) << c.dialog;
            end = area(button).left;
        }
        DestroyWindow(dialog);
    }
}

static INT_PTR CALLBACK with_labels_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogControl labels[] = {{.control = 302, .text = txt::artikelnummer},
                                               {.control = 500, .text = txt::artikelnummer}};
    return dialog_look(dialog, {.controls = labels}, message, wparam, lparam).value_or(FALSE);
}

TEST_F(DialogLookTest, NamesOfFieldsEndWithAColon)
{
    HWND dialog = open_dialog(nullptr, "VideoSaveAVI", with_labels_proc);
    EXPECT_EQ(ui_get_text(dialog, 302), ui_string(txt::artikelnummer) + ":");
    EXPECT_EQ(ui_get_text(dialog, 500), ui_string(txt::artikelnummer));  // stands behind its field
    DestroyWindow(dialog);
}

static std::vector<std::string> shown_pages;
static bool keep_page(HWND, const std::string&, const std::string& page) { return shown_pages.push_back(page), true; }

TEST_F(DialogLookTest, F1OpensTheHelpPageAndTheDialogStaysOpen)
{
    static uint64_t now = 1000000;
    write_file(folders.help_file, "x");
    const auto page_before = std::exchange(open_help_page, keep_page);
    const auto clock_before = std::exchange(clock_ms, [] { return now += 5000; });
    shown_pages.clear();
    const INT_PTR result = run({[](HWND) {  // what the system makes of F1
                                    HELPINFO info = {};
                                    info.cbSize = sizeof info;
                                    SendMessageA(GetFocus(), WM_HELP, 0, reinterpret_cast<LPARAM>(&info));
                                    return true;
                                },
                                [](HWND) { return !shown_pages.empty(); },
                                [](HWND dialog) {
                                    help_request.page = true;  // as F1 in a menu leaves it
                                    return press(dialog, 101), true;
                                },
                                [](HWND) { return shown_pages.size() == 2; }, press_button(102)});
    EXPECT_EQ(result, 102);
    EXPECT_EQ(shown_pages, std::vector<std::string>(2, "Probe.htm"));
    open_help_page = page_before;
    clock_ms = clock_before;
}

TEST(Mnemonics, EachControlGetsItsOwnLetter)
{
    const std::vector<std::string> texts = {"&Länge", "&Löschen", "kein", "Maß && &Gewicht", "&Größe", "&L"};
    const std::vector<std::string> unique = {"&Länge", "L&öschen", "kein", "Maß && &Gewicht", "G&röße", "L"};
    EXPECT_EQ(unique_mnemonics(texts), unique);
}
