#include <gtest/gtest.h>

#include "mail/postvane.h"
#include "mail/shade_button.h"
#include "support/paths.h"
#include "ui.h"
#include "ui/choosers.h"
#include "ui/help.h"

static std::string opened_page;

TEST(MailDialogs, AddressIsGivenBack)
{
    open_help_page = [](HWND, const std::string& file, const std::string& page) {
        return opened_page = file + "::" + page, true;
    };
    char address[16] = "old";
    {
        UiScript user({[](HWND dialog) {
            SetDlgItemTextA(dialog, 2018, "max.muster@muster.de");
            press(dialog, 1038);
            press(dialog, IDOK);
            return true;
        }});
        EXPECT_EQ(PostvaneBrowseDialog(nullptr, "E-Mail", address, sizeof address, "hilfe.chm"), 1);
    }
    EXPECT_STREQ(address, "max.muster@must");
    EXPECT_EQ(opened_page, "hilfe.chm::email.htm");

    UiScript user({press_button(IDCANCEL)});
    EXPECT_EQ(PostvaneBrowseDialog(nullptr, "E-Mail", address, sizeof address, ""), 0);
    EXPECT_STREQ(address, "");
}

TEST(MailDialogs, AttachmentIsChosenOrNothingChanges)
{
    char path[MAX_PATH] = "old", name[MAX_PATH] = "old";
    run_open_dialog = [](OPENFILENAMEW&) -> BOOL { return FALSE; };
    io_dlg_anhang(path, name);
    EXPECT_STREQ(path, "old");
    static const std::string chosen = program_path();
    run_open_dialog = [](OPENFILENAMEW& dialog) -> BOOL {
        return wcscpy(dialog.lpstrFile, wide_path(chosen).c_str()), TRUE;
    };
    io_dlg_anhang(path, name);
    EXPECT_EQ(path, chosen);
    EXPECT_EQ(name, app_get_file_name(chosen));
}

class CountedButton : public CHoverButton {
public:
    int paintings = 0;

protected:
    void draw_background(HDC dc, const RECT& area) override
    {
        ++paintings;
        CHoverButton::draw_background(dc, area);
    }
};

TEST(MailDialogs, ButtonLightsUpUnderTheMouse)
{
    static CountedButton button;
    const auto answer = [](HWND dialog, UINT message, WPARAM wparam, LPARAM lparam) CALLBACK -> INT_PTR {
        if (message == WM_INITDIALOG)
            button.take_over(GetDlgItem(dialog, IDOK));
        return CHoverButton::reflect(message, wparam, lparam).value_or(message == WM_INITDIALOG);
    };
    HWND dialog = CreateDialogParamA(GetModuleHandleA(nullptr), "ADDRESS_DIALOG", nullptr, answer, 0);
    ShowWindow(dialog, SW_SHOW);
    HWND window = GetDlgItem(dialog, IDOK);
    const auto paintings_with_mouse_at = [&](HWND target) {
        RECT area;
        GetWindowRect(target, &area);
        SetCursorPos(area.left + 5, area.top + 5);
        button.paintings = 0;
        for (int i = 0; i < 20; ++i) {
            SendMessageA(window, target == window ? WM_MOUSEMOVE : WM_MOUSELEAVE, 0, 0);
            handle_messages();
        }
        return button.paintings;
    };
    paintings_with_mouse_at(GetDlgItem(dialog, 2018));
    EXPECT_EQ(paintings_with_mouse_at(window), 1);
    EXPECT_EQ(paintings_with_mouse_at(GetDlgItem(dialog, 2018)), 1);

    SetFocus(window);
    EnableWindow(window, FALSE);
    EXPECT_EQ(GetFocus(), GetDlgItem(dialog, IDCANCEL));
    DestroyWindow(dialog);
}
