#include "support/clipboard.h"

#include <gtest/gtest.h>

#include <thread>

TEST(Clipboard, AnotherProgramOnlyDelaysACopy)
{
    HWND other = CreateWindowA("STATIC", "", 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
    ASSERT_TRUE(OpenClipboard(other));
    bool copied = false;
    std::jthread copying([&] { copied = write_clipboard_text(nullptr, "Größe"); });
    Sleep(60);
    CloseClipboard();
    DestroyWindow(other);
    copying.join();
    EXPECT_TRUE(copied);
    EXPECT_EQ(read_clipboard_text(nullptr), "Größe");
}
