#include "medium.h"
#include "setup/controls.h"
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

static UiScript::Step finish_on(int control)
{
    return on_page(control, [](HWND page) { PostMessageA(GetParent(page), PSM_PRESSBUTTON, PSBTN_FINISH, 0); });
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
    medium.answers.folders = {share};
    bool next_was_offered = true;

    UiScript user({
        next_from(id_program_name),
        on_page(id_refuse, [](HWND) { post_key(VK_RETURN); }),  // stays, for nothing is agreed yet
        on_page(id_refuse,
                [&](HWND page) {
                    next_was_offered = IsWindowEnabled(GetDlgItem(GetParent(page), 12324));
                    tick(page, id_agree);
                }),
        [](HWND sheet) { return IsWindowEnabled(GetDlgItem(sheet, 12324)) != 0; },
        next_from(id_refuse),
        on_page(id_company,
                [](HWND page) {
                    SetDlgItemTextA(page, id_user_name, "Erika");
                    SetDlgItemTextA(page, id_company, "");
                    PostMessageA(GetParent(page), PSM_PRESSBUTTON, PSBTN_NEXT, 0);
                }),
        next_from(id_program_folder),
        next_from(id_group),
        next_from(id_copied_strip),
        next_from(id_finished_program),
        on_page(id_goes_on, [](HWND page) { tick(page, id_goes_on); }),
        [](HWND sheet) { return IsWindowVisible(GetDlgItem(sheet, 12324)) != 0; },
        next_from(id_goes_on),
        on_page(id_copy_strip, [](HWND page) { press(page, id_browse_copy); }),
        finish_on(id_copy_strip),  // refused: the proposal names only the computer
        [&](HWND) { return medium.answers.last() == "Bitte machen Sie eine Eingabe!"; },
        on_page(id_copy_strip, [](HWND page) { SetDlgItemTextA(page, id_share, "\\\\PC\\Etiketten"); }),
        finish_on(id_copy_strip),
    });
    inst_run_wizard(run);

    EXPECT_TRUE(user.finished());
    EXPECT_FALSE(next_was_offered);
    EXPECT_TRUE(file_exists(program + "Etiketten\\Quorvantel_Server_Demo.exe"));
    EXPECT_EQ(ini_read("Setup", "Name", "", medium.windows() + "m_s.ini"), "Erika");
    EXPECT_EQ(ini_read("Daten", "Path", "", program + "Etiketten\\inst.ini"), "\\\\PC\\Etiketten");
}

// First by the computer that has installed it, then by another one. Afterwards it can be left unasked.
TEST_F(Wizard, OffersWhatCanBeDoneWithAProgramThatItFinds)
{
    const auto install = [&](std::vector<UiScript::Step> steps, const char* proposed = "Programme") {
        InstallRun run = inst_find_product(medium.cd(), medium.windows()).value();
        ini_write("Version", "Path", medium.folder / proposed, run.settings_file());
        steps.insert(steps.begin(),
                     {next_from(id_program_name), on_page(id_refuse, [](HWND page) { tick(page, id_agree); }),
                      [](HWND sheet) { return IsWindowEnabled(GetDlgItem(sheet, 12324)) != 0; }, next_from(id_refuse),
                      next_from(id_company)});
        for (const int page : {id_program_folder, id_group, id_copied_strip})
            steps.push_back(next_from(page));
        steps.push_back(on_page(id_finished_program, [](HWND page) { press(GetParent(page), IDCANCEL); }));
        UiScript user(steps);
        inst_run_wizard(run);
        EXPECT_TRUE(user.finished());
        return run.kind;
    };
    const auto offers = [](int choice) {
        return on_page(id_program_folder, [=](HWND page) {
            EXPECT_TRUE(IsWindowVisible(GetDlgItem(page, id_update)));
            EXPECT_TRUE(IsDlgButtonChecked(page, choice));
        });
    };
    EXPECT_EQ(install({}), InstallKind::first);
    EXPECT_EQ(install({offers(id_update)}, "Andere"), InstallKind::update);
    medium.sit_at("Zweiter");
    EXPECT_EQ(install({offers(id_this_computer)}), InstallKind::this_computer);
    EXPECT_TRUE(medium.answers.told.empty()) << medium.answers.last();
}

TEST_F(Wizard, AsksBeforeItIsLeft)
{
    InstallRun run = medium.run();
    medium.answers.buttons = {IDNO, IDYES};
    UiScript user({on_page(id_program_name, [](HWND page) { press(GetParent(page), IDCANCEL); }),
                   on_page(id_program_name, [](HWND page) { press(GetParent(page), IDCANCEL); })});
    inst_run_wizard(run);
    EXPECT_EQ(medium.answers.told.size(), 2u);
}
