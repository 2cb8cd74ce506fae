#include "barcode_dialogs/scan_dialog.h"
#include "barcode/scanner.h"
#include "barcode_dialogs/barcode_maker.h"
#include "geometry/element_box.h"
#include "host_shell.h"
#include "open_label.h"
#include "support/files.h"
#include "text/text_metrics.h"
#include "ui/dialog_parts.h"

class ScanDialogTest : public OpenLabel {
protected:
    ScanDialogTest() { text_measure_default_font("xx", 1); }
};

TEST_F(ScanDialogTest, TypedLinesBecomeTextsBelowOneAnother)
{
    EXPECT_EQ(scan_add_lines("AB\r\nC\tD\r\n"), "");
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[0].text, "AB");
    EXPECT_EQ(elements()[1].text, "C D");
    EXPECT_GE(geo_get_element_box(g_open.scene(), elements()[1]).top,
              geo_get_element_box(g_open.scene(), elements()[0]).bottom - 2);
    EXPECT_EQ(undo_step_count(), 1);

    std::string many;
    for (int i = 10; i < 60; ++i)
        many += std::to_string(i) + "\r\n";
    elements().clear();
    const std::string rest = scan_add_lines(many);
    const int next = 10 + static_cast<int>(elements().size());
    EXPECT_EQ(rest.substr(0, 4), std::to_string(next) + "\r\n");
}

TEST_F(ScanDialogTest, AScannedArticleNumberBecomesTheSameBarcode)
{
    struct {
        int kind;
        const char *text, *data;  // data: none = refused
    } cases[] = {{501, "4006381333931\r\n", "4006381333931"},
                 {501, "614141000036", "0614141000036"},
                 {501, "4006381333932", nullptr},
                 {501, "4006381333931\r\n4006381333931\r\n", nullptr},
                 {500, "40170725", "40170725"},
                 {503, "AB-12", "AB-12"},
                 {506, "1234", "1234"},
                 {510, "01234565", "01234565"}};
    for (const auto& c : cases) {
        elements().clear();
        UiScript script({[&](HWND dialog) {
            click(dialog, c.kind);
            SetDlgItemTextA(dialog, 100, c.text);
            press(dialog, IDOK);
            if (!c.data)
                press(dialog, IDCANCEL);
            return true;
        }});
        scan_show_scan_dialog(nullptr);
        ASSERT_EQ(elements().size(), c.data ? 1u : 0u) << c.text;
        EXPECT_EQ(c.data ? elements()[0].source : "", c.data ? c.data : "");
    }
}

TEST_F(ScanDialogTest, AfternoonsOfCodesAreNotCut)
{
    std::string codes;
    for (int i = 0; i < 5000; ++i)
        codes += "4006381333931\r\n";
    UiScript script({[&](HWND dialog) {
        SendDlgItemMessageA(dialog, 100, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(codes.c_str()));
        EXPECT_EQ(ui_get_text(dialog, 100).size(), codes.size());
        press(dialog, IDCANCEL);
        return true;
    }});
    scan_show_scan_dialog(nullptr);
}

// A pseudo terminal takes the place of the port COM1 and sends the same code again and again, in pieces.
class FakeScanner {
public:
    FakeScanner()
    {
        char link[MAX_PATH] = "";
        DWORD size = sizeof link;
        RegGetValueA(HKEY_LOCAL_MACHINE, "Software\\Wine\\Ports", "COM1", RRF_RT_REG_SZ, nullptr, link, &size);
        link_ = link;
        write_file("Z:" + script_, R"(
import os, pty, sys, time, tty
master, port = pty.openpty()
tty.setraw(port)
if os.path.lexists(sys.argv[1]):
    os.unlink(sys.argv[1])
os.symlink(os.ttyname(port), sys.argv[1])
os.unlink(__file__)
for i in range(100):
    for piece in b'40063', b'81333931\r\n':
        os.write(master, piece)
        time.sleep(0.05)
    if not os.path.lexists(sys.argv[1]):
        break
)");
        run_on_host("(python3 " + script_ + " " + link_ + " > /dev/null 2>&1 &)");
        for (int wait = 0; wait < 1000 && !is_there(); ++wait)  // it goes when the port is there
            Sleep(10);
    }
    ~FakeScanner() { run_on_host("rm -f " + link_ + " " + script_); }
    bool is_there() const { return !file_exists("Z:" + script_); }

private:
    std::string link_, script_ = "/tmp/fake-scanner-" + std::to_string(GetCurrentProcessId()) + ".py";
};

TEST(Scanner, TellsWhatItReads)
{
    const FakeScanner fake;
    if (!fake.is_there())
        GTEST_SKIP() << "this machine has no Python to play the scanner";
    HWND listener = CreateWindowA("STATIC", "", 0, 0, 0, 0, 0, HWND_MESSAGE, nullptr, nullptr, nullptr);
    ScanConnection connection;
    EXPECT_FALSE(connection.open({.number = 5}, listener));
    ASSERT_TRUE(connection.open({}, listener));
    std::string received;
    bool told = false;
    for (int wait = 0; wait < 500 && received.find("4006381333931\r\n") == std::string::npos; ++wait) {
        received += connection.take_received();
        MSG message;  // came before what it tells could be taken
        told |= PeekMessageA(&message, listener, scan_received, scan_received, PM_REMOVE) != 0;
        Sleep(10);
    }
    EXPECT_TRUE(told);
    EXPECT_NE(received.find("4006381333931\r\n"), std::string::npos) << received;
    connection.close();
    EXPECT_FALSE(connection.is_open());
    DestroyWindow(listener);
}
