#include "medium.h"
#include "setup/installation_wizard.h"
#include "setup/wizard_pages.h"
#include "support/settings.h"
#include "ui.h"

// Waits for the page that has the control, then does something there.
static UiScript::Step on_page(int control, std::function<void(HWND)> act)
{
    return [=](HWND sheet) {
        HWND page = shown_page(sheet);
        if (!GetDlgItem(page, control) || !IsWindowVisible(page))
            return false;
        act(page);
        return true;
    };
}
static UiScript::Step next_from(int control)
{
    return on_page(control, [](HWND page) { PostMessageA(GetParent(page), PSM_PRESSBUTTON, PSBTN_NEXT, 0); });
}

static void tick(HWND page, int box) { PostMessageA(GetDlgItem(page, box), BM_CLICK, 0, 0); }

class Wizard : public testing::Test {
protected:
    TestMedium medium;
};

TEST_F(Wizard, InstallsWhatTheUserChoseAndSetsUpTheNetwork)
{
    InstallRun run = inst_find_product(medium.cd(), medium.windows()).value();
    const std::string program = medium.folder / "Programme\\", share = medium.folder / "Freigabe";
    ini_write("Version", "Path", program + "Etiketten", run.settings_file());
    create_folders(share);
    write_file(medium.cd() + "EXE\\Quorvantel.chm", std::string("Hilfe"));
    medium.answers.folders = {share, share};
    bool next_was_offered = true;

    UiScript user({
        next_from(117),
        on_page(501, [](HWND) { post_key(VK_RETURN); }),  // stays, for nothing is agreed yet
        on_page(501,
                [&](HWND page) {
                    next_was_offered = IsWindowEnabled(GetDlgItem(GetParent(page), 12324));
                    tick(page, 500);
                }),
        [](HWND sheet) { return IsWindowEnabled(GetDlgItem(sheet, 12324)) != 0; },
        next_from(501),
        on_page(201,
                [](HWND page) {
                    SetDlgItemTextA(page, 200, "Erika");
                    SetDlgItemTextA(page, 201, "");
                    PostMessageA(GetParent(page), PSM_PRESSBUTTON, PSBTN_NEXT, 0);
                }),
        next_from(600),
        next_from(601),
        next_from(108),
        next_from(1040),
        on_page(501, [](HWND page) { tick(page, 501); }),
        [](HWND sheet) { return IsWindowVisible(GetDlgItem(sheet, 12324)) != 0; },
        next_from(501),
        on_page(2222, [](HWND page) { press(page, 200); }),
        next_from(2222),  // refused: the proposal names only the computer
        [&](HWND) { return medium.answers.last() == "Bitte machen Sie eine Eingabe!"; },
        on_page(2222, [](HWND page) { SetDlgItemTextA(page, 601, "\\\\PC\\Etiketten"); }),
        next_from(2222),
        on_page(501, [](HWND page) { tick(page, 501); }),
        [](HWND sheet) { return IsWindowVisible(GetDlgItem(sheet, 12324)) != 0; },
        next_from(501),
        on_page(201, [](HWND page) { press(page, 200); }),
        on_page(201, [](HWND page) { press(page, 201); }),
        on_page(201,
                [](HWND page) {
                    SetDlgItemTextA(page, 601, "\\\\PC\\Hilfe");
                    PostMessageA(GetParent(page), PSM_PRESSBUTTON, PSBTN_FINISH, 0);
                }),
    });
    inst_run_wizard(run);

    EXPECT_TRUE(user.finished());
    EXPECT_FALSE(next_was_offered);
    EXPECT_TRUE(file_exists(program + "Etiketten\\Quorvantel_Server_Demo.exe"));
    EXPECT_EQ(ini_read("Setup", "Name", "", medium.windows() + "m_s.ini"), "Erika");
    EXPECT_EQ(ini_read("Daten", "Path", "", program + "Etiketten\\inst.ini"), "\\\\PC\\Etiketten");
    EXPECT_EQ(ini_read("CHM", "Path", "", program + "Etiketten\\inst.ini"), "\\\\PC\\Hilfe");
    EXPECT_TRUE(file_exists(share + "\\Quorvantel.chm"));
}

TEST_F(Wizard, AsksBeforeItIsLeft)
{
    InstallRun run = medium.run();
    medium.answers.buttons = {IDNO, IDYES};
    UiScript user({on_page(117, [](HWND page) { press(GetParent(page), IDCANCEL); }),
                   on_page(117, [](HWND page) { press(GetParent(page), IDCANCEL); })});
    inst_run_wizard(run);
    EXPECT_EQ(medium.answers.told.size(), 2u);
}
