#include <gtest/gtest.h>

#include "mail/postvane.h"
#include "mail/shade_button.h"
#include "ui.h"
#include "ui/choosers.h"
#include "ui/help.h"

static std::string opened_page;

TEST(MailDialogs, AddressIsGivenBack)
{
    open_help_page = [](HWND, const std::string& file, const std::string& page) { opened_page = file + "::" + page; };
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

    UiScript user({[](HWND dialog) { return press(dialog, IDCANCEL), true; }});
    EXPECT_EQ(PostvaneBrowseDialog(nullptr, "E-Mail", address, sizeof address, ""), 0);
    EXPECT_STREQ(address, "");
}

TEST(MailDialogs, AttachmentIsChosenOrNothingChanges)
{
    char path[MAX_PATH] = "old", name[MAX_PATH] = "old";
    run_open_dialog = [](OPENFILENAMEA&) -> BOOL { return FALSE; };
    io_dlg_anhang(path, name);
    EXPECT_STREQ(path, "old");
    run_open_dialog = [](OPENFILENAMEA& dialog) -> BOOL { return strcpy(dialog.lpstrFile, "C:\\Bilder\\a.png"), TRUE; };
    io_dlg_anhang(path, name);
    EXPECT_STREQ(path, "C:\\Bilder\\a.png");
    EXPECT_STREQ(name, "a.png");
}
