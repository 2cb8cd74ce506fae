#include "ui/questions.h"

#include "program.h"
#include "support/clock.h"
#include "support/foreign_text.h"
#include "support/message.h"
#include "support/shared_file.h"
#include "ui.h"
#include "ui/controls/ui.h"
#include "ui/long_work.h"
#include "ui/turn_waiting.h"

TEST(Questions, EachButtonGivesItsAnswer)
{
    const TestFolder folder;
    struct {
        int button;
        Answer answer;
    } const cases[] = {{101, Answer::yes}, {102, Answer::no}, {103, Answer::cancel}, {IDCANCEL, Answer::cancel}};
    for (const auto& c : cases) {
        UiScript user({press_button(c.button)});
        EXPECT_EQ(ui_ask_yes_no_cancel(nullptr, "Möchten Sie abspeichern?", "Speichern"), c.answer);
    }
    UiScript user({press_button(101), press_button(IDCANCEL)});
    EXPECT_TRUE(ui_ask_yes_no(nullptr, "Ein langer Text braucht mehrere Zeilen.\nUnd noch eine.\nUnd noch eine.", "?"));
    EXPECT_FALSE(ui_ask_yes_no(nullptr, "Wirklich?", "?"));
}

// Enter twice behind the name of a file replaced the one that had it.
TEST(Questions, EnterAloneGivesNothingAway)
{
    const TestFolder folder;
    const auto press_enter = [](HWND) { return post_key(VK_RETURN), true; };
    UiScript user({press_enter, press_button(101), press_enter, press_enter});
    EXPECT_FALSE(ui_may_be_lost(nullptr, "Überschreiben?", "Hinweis"));
    EXPECT_TRUE(ui_may_be_lost(nullptr, "Überschreiben?", "Hinweis"));
    EXPECT_TRUE(ui_ask_yes_no(nullptr, "Speichern?", "Hinweis"));
    EXPECT_FALSE(ui_may_drop_entries(nullptr));
}

// "Mantel" for the next label answered whether there should be one: its n meant Nein.
TEST(Questions, AreAnsweredByLettersOnlyAfterAPause)
{
    const TestFolder folder;
    DWORD begin = 0;
    UiScript user({[&](HWND) { return begin = GetTickCount(), post_key('N'), true; },
                   [&](HWND) { return GetTickCount() - begin > 1000 && (post_key('N'), true); }});
    EXPECT_FALSE(ui_ask_yes_no(nullptr, "Ins Bogenformat wechseln?", "Hinweis"));
    EXPECT_TRUE(user.finished());
}

// Its menus worked, the same dialog could be opened again and the program left under it.
TEST(Questions, FromWithinADialogLeaveTheMainWindowLocked)
{
    const TestFolder folder;
    HWND main_window = CreateWindowA("STATIC", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 200, 80, nullptr, nullptr,
                                     nullptr, nullptr);
    bool is_locked = false;
    const auto ask_again = [&](HWND) {
        ui_ask_yes_no(main_window, "Möchten Sie speichern?", "?");
        is_locked = !IsWindowEnabled(main_window);
        return true;
    };
    UiScript user({ask_again, press_button(102), press_button(101)});
    EXPECT_TRUE(ui_ask_yes_no(main_window, "Importieren?", "?"));
    EXPECT_TRUE(is_locked);
    EXPECT_TRUE(IsWindowEnabled(main_window));
    DestroyWindow(main_window);
}

// The program seemed dead: its buttons lay below the screen.
TEST(Questions, KeepTheirButtonsOnTheScreenWhateverTheyQuote)
{
    const TestFolder folder;
    std::string quoted;
    for (int line = 0; line < 300; ++line)
        quoted += "Ein Text, den jemand auf das Etikett geschrieben hat\n";
    std::string shown;
    const auto answer = [&](HWND dialog) {
        RECT button, screen;
        GetWindowRect(GetDlgItem(dialog, 101), &button);
        SystemParametersInfoA(SPI_GETWORKAREA, 0, &screen, 0);
        EXPECT_LE(button.bottom, screen.bottom);
        shown = ui_get_window_text(GetDlgItem(dialog, id_text));
        return press(dialog, 101), true;
    };
    UiScript user({answer});
    EXPECT_TRUE(ui_ask_yes_no(nullptr, quoted + "Trotzdem drucken?", "Drucken"));
    EXPECT_TRUE(shown.starts_with("Ein Text") && shown.ends_with("Trotzdem drucken?")) << shown;
}

TEST(Questions, ANoticeClosesItself)
{
    const TestFolder folder;
    const uint64_t start = clock_ms();
    ui_show_notice("Fertig");
    EXPECT_GE(clock_ms() - start, 1500u);
}

static uint64_t now_ms = 0;

TEST(LongWork, WaitsForAnotherUserUntilItIsCancelled)
{
    const TestFolder folder;
    const auto patient = wait_for_turn;
    const auto real_clock = std::exchange(clock_ms, [] { return now_ms += 500; });
    ui_show_waiting_for_turns();
    int asked = 0;
    wait_for_turn(folder / "k.dbf", [&] {
        if (HWND window = FindWindowA("#32770", "Bitte warten!"))
            press(window, IDCANCEL);
        return ++asked == 10;
    });
    clock_ms = real_clock;
    wait_for_turn = patient;
    EXPECT_EQ(asked, 3);
}

TEST(LongWork, LocksTheProgramUntilItIsCancelled)
{
    const TestFolder folder;
    const Answers user;
    HWND main_window = CreateWindowA("STATIC", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 200, 80, nullptr, nullptr,
                                     nullptr, nullptr);
    PostMessageA(main_window, WM_APP, 0, 0);
    const auto real_clock = std::exchange(clock_ms, [] { return now_ms += 500; });  // long enough to show a window
    {
        LongWork work(main_window, "Lade", "%d von %d geladen");
        EXPECT_FALSE(IsWindowEnabled(main_window));
        EXPECT_TRUE(work.go_on(1, 10));
        HWND window = FindWindowA("#32770", "Bitte warten!");
        ASSERT_TRUE(window);
        {
            LongWork inner(main_window, "Lade Bild", "");
            press(window, IDCANCEL);
            EXPECT_FALSE(inner.go_on());
        }
        EXPECT_FALSE(IsWindowEnabled(main_window));
        EXPECT_FALSE(work.go_on(2, 10));
    }
    clock_ms = real_clock;
    EXPECT_EQ(user.told, std::vector<std::string>{"2 von 10 geladen"});
    EXPECT_TRUE(IsWindowEnabled(main_window));
    MSG message;
    EXPECT_TRUE(PeekMessageA(&message, main_window, WM_APP, WM_APP, PM_REMOVE)) << "other messages keep their turn";
    DestroyWindow(main_window);
}

// The Enter that began the work is often pressed twice or held a little, and must not cancel it.
TEST(LongWork, IsCancelledByNoKeyButEscape)
{
    const TestFolder folder;
    const Answers user;
    HWND window = CreateWindowA("EDIT", "", WS_POPUP | WS_VISIBLE, 0, 0, 200, 80, nullptr, nullptr, nullptr, nullptr);
    SetForegroundWindow(window);
    const auto real_clock = std::exchange(clock_ms, [] { return now_ms += 500; });
    {
        LongWork work(window, "Lade", "%d von %d geladen");
        EXPECT_TRUE(work.go_on(1, 10));
        for (const BYTE key : {VK_RETURN, VK_RETURN, VK_SPACE, int{'W'}})
            for (const DWORD flags : {0, KEYEVENTF_KEYUP})
                keybd_event(key, 0, flags, 0);
        EXPECT_TRUE(work.go_on(2, 10));
        EXPECT_TRUE(work.go_on(10, 10));
    }
    EXPECT_TRUE(user.told.empty());
    handle_messages();
    char typed[8] = "";
    GetWindowTextA(window, typed, sizeof typed);
    EXPECT_STREQ(typed, " w") << "what is typed meanwhile keeps its turn, and Enter is forgotten";
    {
        LongWork work(window, "Lade", "%d von %d geladen");
        EXPECT_TRUE(work.go_on(3, 10));
        for (const DWORD flags : {0, KEYEVENTF_KEYUP})
            keybd_event(VK_ESCAPE, 0, flags, 0);
        EXPECT_FALSE(work.go_on(4, 10));
    }
    clock_ms = real_clock;
    EXPECT_EQ(user.told, std::vector<std::string>{"4 von 10 geladen"});
    DestroyWindow(window);
}

// Whoever left the catalogue with Esc was told that he had cancelled loading.
TEST(LongWork, IsNotCancelledByTheEscapeThatBeganIt)
{
    const TestFolder folder;
    const Answers user;
    HWND window = CreateWindowA("EDIT", "", WS_POPUP | WS_VISIBLE, 0, 0, 200, 80, nullptr, nullptr, nullptr, nullptr);
    SetForegroundWindow(window);
    for (int i = 0; i < 30; ++i)  // a window that comes to the front finds no key held, which it notices a little later
        Sleep(10), handle_messages();
    const auto real_clock = std::exchange(clock_ms, [] { return now_ms += 100; });
    keybd_event(VK_ESCAPE, 0, 0, 0);
    {
        LongWork work(window, "Lade", "%d von %d geladen");
        EXPECT_TRUE(work.go_on(1, 10));
        keybd_event(VK_ESCAPE, 0, KEYEVENTF_KEYUP, 0);
        EXPECT_TRUE(work.go_on(2, 10));
        keybd_event(VK_ESCAPE, 0, 0, 0);
        EXPECT_FALSE(work.go_on(3, 10));
        keybd_event(VK_ESCAPE, 0, KEYEVENTF_KEYUP, 0);
    }
    clock_ms = real_clock;
    EXPECT_EQ(user.told, std::vector<std::string>{"3 von 10 geladen"});
    DestroyWindow(window);
}

// Sheets with a thousand labels took seconds to open, most of them for the numbers in this window.
TEST(LongWork, CountsNoFasterThanOneCanRead)
{
    const TestFolder folder;
    const auto real_clock = std::exchange(clock_ms, [] { return now_ms; });
    {
        LongWork work(nullptr, "Lade", "");
        now_ms += 500;
        EXPECT_TRUE(work.go_on());
        const HWND window = FindWindowA("#32770", "Bitte warten!");
        ASSERT_TRUE(window);
        std::set<UINT> shown;
        for (int done = 1; done <= 1000; ++done, ++now_ms) {
            EXPECT_TRUE(work.go_on(done, 1000));
            shown.insert(GetDlgItemInt(window, 100, nullptr, FALSE));
        }
        EXPECT_LE(shown.size(), 21u);
        EXPECT_GT(*shown.rbegin(), 900u);
    }
    clock_ms = real_clock;
}

TEST(Messages, LieInFrontOfADialogThatIsOpen)
{
    HWND frame = CreateWindowA("STATIC", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 300, 200, nullptr, nullptr,
                               nullptr, nullptr);
    HWND question = nullptr;
    UiScript user({[&](HWND dialog) {
                       question = dialog;
                       ui_message(frame, "Der Barcode ist schmal.", "Hinweis");
                       press(dialog, IDCANCEL);
                       return true;
                   },
                   [&](HWND box) {
                       EXPECT_EQ(GetWindow(box, GW_OWNER), question);
                       press(box, IDOK);
                       return true;
                   }});
    ui_ask_yes_no(frame, "Ersetzen?", "Hinweis");
    DestroyWindow(frame);
}
