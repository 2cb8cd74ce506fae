#include "kits/dbase/code_page.h"

#include <windows.h>

#include <algorithm>

#include "support/foreign_text.h"
#include "support/text.h"

constexpr unsigned dos = 850, windows = 1252;

static unsigned told_code_page(uint8_t told)
{
    constexpr struct {
        uint8_t language;
        uint16_t code_page;
    } others[] = {{0x01, 437}, {0x03, 1252}, {0x57, 1252}, {0x58, 1252}, {0x59, 1252}, {0x64, 852},
                  {0x65, 866}, {0xC8, 1250}, {0xC9, 1251}, {0xCA, 1254}, {0xCB, 1253}};
    for (const auto& other : others)
        if (other.language == told)
            return other.code_page;
    return dos;
}

// ---- What the texts tell: read in the wrong characters, they have capitals within words and signs between letters

static bool is_sign(wchar_t letter)  // also of those that Windows takes for letters
{
    return !IsCharAlphaW(letter) || letter == L'ª' || letter == L'º';
}

static bool is_misplaced(wchar_t before, wchar_t letter, wchar_t after)
{
    const bool ends_word = is_sign(after), begins_word = is_sign(before);
    const bool is_frame = letter >= 0x2500 && letter < 0x2600, is_control = letter < 0xA0 || letter == 0xFFFD;
    if (is_frame || is_control)
        return true;
    if (is_sign(letter))
        return !begins_word && !ends_word && !wcschr(L"’–", letter);
    if (wcschr(L"ßàØ", letter))  // "STRAßE", "3 à 5", "Ø 12"
        return false;
    const bool stands_alone = begins_word && ends_word;
    return stands_alone || (IsCharUpperW(letter) ? !begins_word && IsCharLowerW(before) : IsCharUpperW(after));
}

static int fit_of(const std::string& text, unsigned code_page)
{
    constexpr int misplaced = -3, german = 2, usual = 1;
    std::wstring wide(text.size(), L'\0');
    wide.resize(MultiByteToWideChar(code_page, 0, text.data(), static_cast<int>(text.size()), wide.data(),
                                    static_cast<int>(wide.size())));
    if (code_page == CP_UTF8 && wide.ends_with(L'\xFFFD'))  // the field was too short for the last letter
        wide.pop_back();
    int fit = 0;
    for (size_t i = 0; i < wide.size(); i++) {
        if (wide[i] < 0x80)
            continue;
        if (is_misplaced(i > 0 ? wide[i - 1] : L' ', wide[i], i + 1 < wide.size() ? wide[i + 1] : L' '))
            fit += misplaced;
        else
            fit += wcschr(L"äöüßÄÖÜ", wide[i]) ? german : wcschr(L"€–„“”’°§éèàêç²³µ½", wide[i]) ? usual : 0;
    }
    return fit;
}

unsigned dbase_code_page(uint8_t told, std::span<const std::string> texts)
{
    const auto fit_in = [&](unsigned code_page) {
        int fit = 0;
        for (const std::string& text : texts)
            fit += fit_of(text, code_page);
        return fit;
    };
    unsigned best = told ? told_code_page(told) : windows;
    int fit = fit_in(best);
    if (told && fit >= 0)
        return best;
    for (const unsigned other : {windows, unsigned{CP_UTF8}, dos})
        if (const int other_fit = fit_in(other); other_fit > fit)
            best = other, fit = other_fit;
    return best;
}

// ---- Texts

// A letter that had no room at the end of its field leaves some of its bytes there.
static std::string without_cut_letter(std::string text)
{
    size_t start = text.size();
    while (start > 0 && (text[start - 1] & 0xC0) == 0x80)
        start--;
    const auto first = start > 0 ? static_cast<uint8_t>(text[start - 1]) : uint8_t{0};
    const size_t size = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 1;
    if (start > 0 && text.size() - start + 1 < size)
        text.resize(start - 1);
    return text;
}

std::string dbase_decoded(const std::string& text, unsigned code_page)
{
    if (code_page == windows)
        return text;
    return take_text(code_page == CP_UTF8 ? without_cut_letter(text) : text, code_page);
}

std::optional<std::string> dbase_encoded(const std::string& text, unsigned code_page)
{
    if (code_page == windows || text.empty())
        return text;
    constexpr int most_bytes = 3;  // of a letter
    const std::wstring wide = to_wide(text);
    std::string bytes(wide.size() * most_bytes, '\0');
    BOOL lost = FALSE;
    bytes.resize(WideCharToMultiByte(code_page, 0, wide.data(), static_cast<int>(wide.size()), bytes.data(),
                                     static_cast<int>(bytes.size()), nullptr, code_page == CP_UTF8 ? nullptr : &lost));
    return lost ? std::nullopt : std::optional(bytes);
}
