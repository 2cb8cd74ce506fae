#include <gtest/gtest.h>

#include "mail/mapi_stand_in.h"
#include "mail/postvane.h"
#include "support/handles.h"
#include "support/message.h"
#include "support/paths.h"

class SimpleMapi : public testing::Test {
protected:
    SimpleMapi()
    {
        char program[MAX_PATH];
        GetModuleFileNameA(nullptr, program, sizeof program);
        SetDllDirectoryA((app_get_folder(program) + "\\stand_ins").c_str());
        library_.reset(LoadLibraryA("MAPI32.DLL"));
        mapi_ = reinterpret_cast<GetMapiStandIn>(GetProcAddress(library_.get(), "mapi_stand_in"))();
        *mapi_ = {};
        WriteProfileStringA("MAIL", "MAPI", "1");
    }
    ~SimpleMapi() { SetDllDirectoryA(nullptr); }

    UniqueLibrary library_;  // keeps its notes when the sender unloads it
    MapiStandIn* mapi_;
};

TEST_F(SimpleMapi, OpensComposeWindowWithAttachment)
{
    EXPECT_TRUE(zor_Sende_mail("max@muster.de", "C:\\Etiketten\\e_muster.zds", "Datei", "In der Anlage\n", 1));
    EXPECT_EQ(mapi_->calls,
              "send 0 9 Datei/In der Anlage\n\n"
              "to 1 max@muster.de -\n"
              "file -1 C:\\Etiketten\\e_muster.zds e_muster.zds\n");
    mapi_->calls.clear();
    EXPECT_TRUE(zor_Sende_mail(" ", "", "Datei", "", 1));
    EXPECT_EQ(mapi_->calls, "send 0 9 Datei/-\n") << "the user enters the recipient there";
}

TEST_F(SimpleMapi, JoinsOpenSessionAndTakesNamesOfTheAddressBook)
{
    mapi_->logon_result = MAPI_E_LOGON_FAILURE;
    mapi_->resolves = true;
    mapi_->known_name = "Max Muster";
    EXPECT_TRUE(zor_Sende_mail("muster", "", "Zwei\r\nZeilen", "", 2));
    EXPECT_EQ(mapi_->calls,
              "logon Zor 2\n"
              "logon - 0\n"
              "free\n"
              "send 7 1 Zwei  Zeilen/-\n"
              "to 1 Max Muster -\n"
              "logoff 7\n");

    mapi_->known_name = nullptr;  // success without an entry
    EXPECT_TRUE(zor_Sende_mail("muster", "", "", "", 2));
}

TEST_F(SimpleMapi, TellsWhenNothingWasSent)
{
    mapi_->send_result = MAPI_USER_ABORT;
    EXPECT_FALSE(zor_Sende_mail("max@muster.de", "", "", "", 1));
    EXPECT_EQ(GetLastError(), ERROR_CANCELLED);
    mapi_->send_result = MAPI_E_FAILURE;
    EXPECT_FALSE(zor_Sende_mail("max@muster.de", "", "", "", 1));
    EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
    mapi_->calls.clear();

    mapi_->logon_result = MAPI_USER_ABORT;
    EXPECT_FALSE(zor_Sende_mail("max@muster.de", "", "", "", 2));
    EXPECT_EQ(mapi_->calls, "logon Zor 2\n");
    mapi_->calls.clear();

    WriteProfileStringA("MAIL", "MAPI", "0");
    EXPECT_FALSE(zor_Sende_mail("max@muster.de", "", "", "", 1));
    EXPECT_EQ(mapi_->calls, "");
}

static std::string shown_message;

TEST_F(SimpleMapi, SendsAtOnceWithLogonDialog)
{
    EXPECT_EQ(xemail(nullptr, "max@muster.de", "Datei", "Text", "C:\\Etiketten\\a.zds"), 1);
    EXPECT_EQ(mapi_->calls,
              "logon - 3\n"
              "send 7 3 Datei/Text\n"
              "to 1 max@muster.de SMTP:max@muster.de\n"
              "file -1 C:\\Etiketten\\a.zds a.zds\n"
              "logoff 7\n");

    mapi_->joining_result = MAPI_E_LOGON_FAILURE;
    show_message_box = [](HWND, const std::wstring& text, const std::wstring&, UINT) {
        shown_message = from_wide(text);
        return IDOK;
    };
    EXPECT_EQ(xemail(nullptr, "", "Datei", "Text", ""), 0);
    EXPECT_EQ(shown_message, "E-Mail-Programm lässt sich nicht aufrufen!");
}
