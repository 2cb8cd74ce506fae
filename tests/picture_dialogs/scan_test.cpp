#include "picture_dialogs/scan_dialog.h"

#include "kits/scanner/scanner.h"
#include "kits/scanner/twain.h"
#include "open_label.h"
#include "support/handles.h"

// A scanner that has one page ready as soon as its window is open. It counts what is open and refuses wrong steps.
struct TestScanner {
    static inline int open = 0;  // manager, source, window
    static inline bool is_there = true, user_cancels = false;

    static uint16_t WINAPI entry(TwainIdentity* program, TwainIdentity* source, uint32_t group, uint16_t data,
                                 uint16_t message, void* content)
    {
        EXPECT_EQ(sizeof *program, 156u);
        const auto step = [](int from, int to) -> uint16_t {
            EXPECT_EQ(open, from);
            open = to;
            return twain_success;
        };
        switch (message) {
        case twain_open_manager:
            return step(0, 1);
        case twain_close_manager:
            return step(1, 0);
        case twain_choose_source:
            return is_there ? twain_cancel : twain_failure;
        case twain_open_source:
            return is_there ? step(1, 2) : uint16_t{twain_failure};
        case twain_close_source:
            return step(2, 1);
        case twain_enable_source:
            PostThreadMessageA(GetCurrentThreadId(), WM_APP, 0, 0);
            return step(2, 3);
        case twain_disable_source:
            return step(3, 2);
        case twain_process_event: {
            auto& event = *static_cast<TwainEvent*>(content);
            if (event.message->message != WM_APP)
                return twain_other_event;
            event.notice = user_cancels ? twain_user_closes : twain_picture_ready;
            return twain_its_event;
        }
        case twain_get:
            EXPECT_EQ(group, uint32_t{twain_image});
            EXPECT_EQ(data, uint16_t{twain_whole_picture});
            *static_cast<HGLOBAL*>(content) = global_copy(DibDraft(60, 40, 1).finish().packed()).release();
            return twain_picture_done;
        }
        return twain_success;
    }
};

class ScanPicture : public OpenLabel {
protected:
    ScanPicture()
    {
        load_twain = []() -> TwainEntry { return TestScanner::entry; };
        TestScanner::is_there = true;
        TestScanner::user_cancels = false;
    }
    ~ScanPicture()
    {
        load_twain = before_;
        EXPECT_EQ(TestScanner::open, 0);
    }
    static bool press_scan(HWND dialog) { return press(dialog, 140), true; }

private:
    const decltype(load_twain) before_ = load_twain;
};

TEST_F(ScanPicture, SavedPageComesOnTheLabel)
{
    UiScript script({press_scan, press_scan, press_scan});
    user.files = {folder / "scan.png"};
    EXPECT_EQ(twain_show_scan_dialog(nullptr, ScanFor::label), folder / "scan.png");
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].source, folder / "scan.png");
    EXPECT_EQ(elements()[0].bitmap.width(), 60);

    EXPECT_FALSE(twain_show_scan_dialog(nullptr, ScanFor::label));  // not saved
    user.files = {folder / "other.png"};
    EXPECT_TRUE(twain_show_scan_dialog(nullptr, ScanFor::file));
    EXPECT_EQ(elements().size(), 1u);
}

TEST_F(ScanPicture, UserIsToldWhenThereIsNoScanner)
{
    TestScanner::is_there = false;
    EXPECT_FALSE(scanner_choose(nullptr));
    UiScript script({press_scan, press_scan, press_scan});
    EXPECT_FALSE(twain_show_scan_dialog(nullptr, ScanFor::label));
    EXPECT_TRUE(user.last().starts_with("Bitte installieren Sie einen Scanner!"));
    user.told.clear();
    load_twain = []() -> TwainEntry { return nullptr; };
    EXPECT_FALSE(twain_show_scan_dialog(nullptr, ScanFor::label));
    EXPECT_TRUE(user.last().starts_with("Bitte installieren Sie einen Scanner!"));

    user.told.clear();
    load_twain = []() -> TwainEntry { return TestScanner::entry; };
    TestScanner::is_there = TestScanner::user_cancels = true;
    EXPECT_FALSE(twain_show_scan_dialog(nullptr, ScanFor::label));
    EXPECT_TRUE(user.told.empty());
}
