#include "support/foreign_text.h"

#include <gtest/gtest.h>

#include <array>

#include "support/clipboard.h"
#include "support/message.h"
#include "support/text.h"

class ForeignText : public testing::Test {
protected:
    ForeignText()
    {
        told_.clear();
        show_message_box = [](HWND, const std::wstring& text, const std::wstring&, UINT) {
            told_ += text;
            return IDOK;
        };
    }
    ~ForeignText() { show_message_box = before_; }

    static bool is_told(std::wstring_view letters) { return told_.find(letters) != std::wstring::npos; }

    static void copy(const std::wstring& text)
    {
        write_clipboard(nullptr, CF_UNICODETEXT,
                        {reinterpret_cast<const uint8_t*>(text.c_str()), (text.size() + 1) * sizeof(wchar_t)});
    }

    static inline std::wstring told_;
    decltype(show_message_box) before_ = show_message_box;
};

TEST_F(ForeignText, BecomesWhatTheProgramHas)
{
    const struct {
        const wchar_t *text, *missing;
        const char* taken;
    } cases[] = {
        {L"Gru\u0308n \u2013 5 \u20AC", L"", "Grün – 5 €"},
        {L"8\u00A0\u00B0C \u2212\u202F5", L"", "8 °C - 5"},
        {L"Donau\u00ADdampf\u2011schi\uFB00", L"", "Donaudampf-schiff"},
        {L"4,7 k\u03A9, 10 \u2126, \u2300 4 mm, \u00BD\u2033, A \u2192 B", L"",
         "4,7 kOhm, 10 Ohm, Ø 4 mm, ½\", A -> B"},
        {L"GRO\u1E9EMANN", L"", "GROßMANN"},
        {L"H\u2082SO\u2084, 10\u207B\u2079 m\u00B2", L"10\u207B\u2079", "H2SO4, 10?? m²"},
        {L"\u2264 8 \u00B0C, \u221E \u2264", L"\u2264, \u221E", "? 8 °C, ? ?"},
        {L"\u0141\u00F3d\u017A, Erdog\u0306an, Nguy\u1EC5n", L"\u0141\u00F3d\u017A, Erdo\u011Fan, Nguy\u1EC5n",
         "Lódz, Erdogan, Nguyen"},
        {L"\u0141ukasz\nJan\n\u0141", L"\u0141ukasz, \u0141", "Lukasz\nJan\nL"},
        {L"\U0001F600\U0001F601", L"\U0001F600\U0001F601", "??"},
    };
    for (const auto& c : cases) {
        told_.clear();
        {
            const TextIntake intake(nullptr);
            EXPECT_EQ(c.taken, take_text(c.text));
        }
        EXPECT_TRUE(*c.missing ? is_told(c.missing) : told_.empty()) << c.taken;
    }
}

TEST_F(ForeignText, LinesOfFilesEndAlikeHoweverTheyWereWritten)
{
    const std::string_view files[] = {{"Gr\xC3\xBC\xC3\x9F"
                                       "e\n5 \xE2\x82\xAC\r\n\rEnde"},
                                      "\xEF\xBB\xBFGr\xC3\xBC\xC3\x9F"
                                      "e\r5 \xE2\x82\xAC\r\n\nEnde",
                                      "Grüße\r\n5 €\n\nEnde",
                                      {"\xFF\xFEG\0r\0\xFC\0\xDF\0e\0\n\0"
                                       "5\0 \0\xAC\x20\n\0\n\0E\0n\0d\0e\0",
                                       32}};
    for (const std::string_view file : files)
        EXPECT_EQ("Grüße\r\n5 €\r\n\r\nEnde", take_text_file(file));
    EXPECT_EQ("", take_text_file(""));
}

TEST_F(ForeignText, FieldsTakeWhatIsTypedAndPasted)
{
    HWND field = CreateWindowA("EDIT", "", 0, 0, 0, 90, 20, nullptr, nullptr, nullptr, nullptr);
    watch_text_field(field);
    for (const wchar_t letter : {L'5', L'\u00DF', L'\u0142'})
        SendMessageW(field, WM_CHAR, letter, 1);
    EXPECT_EQ("5ßl", ui_get_window_text(field));
    EXPECT_TRUE(told_.empty()) << "the next letter would go to the message";
    for (MSG message; told_.empty() && GetMessageW(&message, nullptr, 0, 0) > 0;)
        DispatchMessageW(&message);
    EXPECT_TRUE(is_told(L"\u0142"));

    SendMessageA(field, EM_SETSEL, 1, 2);
    copy(L" \u2264 8\u00AD\u00B0C\r\nKeller");
    SendMessageA(field, WM_PASTE, 0, 0);
    EXPECT_EQ("5 ? 8°Cl", ui_get_window_text(field)) << "its one line, in place of what is marked";
    EXPECT_TRUE(is_told(L"\u2264"));

    told_.clear();
    SendMessageA(field, EM_LIMITTEXT, 10, 0);
    copy(L"12345");
    SendMessageA(field, WM_PASTE, 0, 0);
    EXPECT_EQ("5 ? 8°C12l", ui_get_window_text(field));
    EXPECT_TRUE(is_told(L"10"));
    DestroyWindow(field);
}

TEST_F(ForeignText, WhatFieldsShowComesBackAsItWas)
{
    std::string all;  // some fonts have a sign for each code
    for (int code = ' '; code < 256; ++code)
        all += static_cast<char>(code);
    HWND field = CreateWindowA("EDIT", "", 0, 0, 0, 90, 20, nullptr, nullptr, nullptr, nullptr);
    watch_text_field(field);
    SetWindowTextW(field, to_wide(all).c_str());
    EXPECT_EQ(all, ui_get_window_text(field));
    DestroyWindow(field);
}
