#include "support/foreign_text.h"

#include <commctrl.h>

#include <algorithm>
#include <utility>

#include "strings_main.h"
#include "support/clipboard.h"
#include "support/message.h"
#include "support/text.h"

// ---- Characters

constexpr UINT windows_1252 = 1252;

// What looks or reads like something plain, or like nothing
static constexpr struct {
    wchar_t first, last;
    const char* plain;
} look_alikes[] = {
    {0x00A0, 0x00A0, " "},  {0x00AD, 0x00AD, ""},   {0x03A9, 0x03A9, "Ohm"}, {0x03BC, 0x03BC, "µ"},
    {0x1E9E, 0x1E9E, "ß"},  {0x2000, 0x200A, " "},  {0x200B, 0x200F, ""},    {0x2010, 0x2012, "-"},
    {0x202A, 0x202E, ""},   {0x202F, 0x202F, " "},  {0x2032, 0x2032, "'"},   {0x2033, 0x2033, "\""},
    {0x205F, 0x205F, " "},  {0x2060, 0x206F, ""},   {0x2126, 0x2126, "Ohm"}, {0x2192, 0x2192, "->"},
    {0x2212, 0x2212, "-"},  {0x2300, 0x2300, "Ø"},  {0x3000, 0x3000, " "},   {0xFB00, 0xFB00, "ff"},
    {0xFB01, 0xFB01, "fi"}, {0xFB02, 0xFB02, "fl"}, {0xFE00, 0xFE0F, ""},    {0xFEFF, 0xFEFF, ""},
};

static char in_windows_1252(wchar_t letter, DWORD flags)
{
    char code = '?';
    WideCharToMultiByte(windows_1252, flags, &letter, 1, &code, 1, "?", nullptr);
    return code;
}

static bool is_accent(wchar_t letter) { return letter >= 0x0300 && letter < 0x0370; }

static std::wstring with_joined_accents(std::wstring_view text)
{
    std::wstring joined(text);
    if (std::ranges::any_of(text, is_accent))
        joined.resize(FoldStringW(MAP_PRECOMPOSED, text.data(), static_cast<int>(text.size()), joined.data(),
                                  static_cast<int>(joined.size())));
    return joined;
}

// The nearest to a character that Windows-1252 lacks
static std::string without_accent(wchar_t letter)
{
    const bool is_latin = IsCharAlphaW(letter) && (letter < 0x0250 || (letter >= 0x1E00 && letter < 0x1F00));
    if (!is_latin)
        return is_accent(letter) ? "" : "?";
    wchar_t parts[8] = {letter};  // the letter, then its accents
    FoldStringW(MAP_COMPOSITE, &letter, 1, parts, std::size(parts));
    return {in_windows_1252(parts[0], 0)};
}

// Of the innermost TextIntake: the words that have characters which the program lacks, so that users know whose names
// these are. A table can have thousands.
static std::wstring* missing;
constexpr size_t most_told = 600;

static void note_missing(std::wstring_view text, size_t place)
{
    constexpr std::wstring_view between_words = L" \t\r\n\xA0,;()\"";
    if (!missing || missing->size() > most_told)
        return;
    const size_t start = text.find_last_of(between_words, place) + 1;
    const std::wstring word(text.substr(start, text.find_first_of(between_words, place) - start));
    if ((L", " + *missing + L",").find(L", " + word + L",") == std::wstring::npos)
        *missing += (missing->empty() ? L"" : L", ") + word;
}

static std::string taken(std::wstring_view text, size_t place)
{
    const wchar_t letter = text[place];
    if (letter < 0x80)
        return {static_cast<char>(letter)};
    if (letter >= 0x2080 && letter <= 0x2089)  // H2SO4; raised digits would mean something else
        return {static_cast<char>('0' + letter - 0x2080)};
    for (const auto& [first, last, plain] : look_alikes)
        if (letter >= first && letter <= last)
            return plain;
    if (const char code = in_windows_1252(letter, WC_NO_BEST_FIT_CHARS); code != '?')
        return {code};
    note_missing(text, place);
    return without_accent(letter);
}

std::string take_text(std::wstring_view text)
{
    const std::wstring joined = with_joined_accents(text);
    std::string result;
    for (size_t i = 0, length; i < joined.size(); i += length) {
        length = IS_HIGH_SURROGATE(joined[i]) ? 2 : 1;
        result += taken(joined, i);
    }
    return result;
}

static std::wstring wide(std::string_view text, UINT code_page)
{
    std::wstring wide(text.size(), L'\0');
    wide.resize(MultiByteToWideChar(code_page, 0, text.data(), static_cast<int>(text.size()), wide.data(),
                                    static_cast<int>(wide.size())));
    return wide;
}

std::string take_text(std::string_view text, UINT code_page) { return take_text(wide(text, code_page)); }

// ---- Lines and files

std::string take_lines(std::wstring_view text)
{
    constexpr std::wstring_view line_ends = L"\r\n\v\f\x85\x2028\x2029";
    std::string lines;
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find_first_of(line_ends, start), text.size());
        lines += take_text(text.substr(start, end - start));
        if (end < text.size())
            lines += "\r\n";
        start = end + (text.substr(end, 2) == L"\r\n" ? 2 : 1);
    }
    return lines;
}

// Editors of today write UTF-8, with or without a mark in front, older ones Windows-1252 or what they called Unicode.
std::string take_text_file(std::string_view content)
{
    constexpr std::string_view utf8_mark = "\xEF\xBB\xBF", utf16_mark = "\xFF\xFE";
    if (content.starts_with(utf16_mark)) {
        std::wstring text(content.size() / 2 - 1, L'\0');
        std::copy_n(content.begin() + 2, text.size() * 2, reinterpret_cast<char*>(text.data()));
        return take_lines(text);
    }
    if (content.starts_with(utf8_mark))
        content.remove_prefix(utf8_mark.size());
    const bool is_utf8 = MultiByteToWideChar(CP_UTF8, MB_ERR_INVALID_CHARS, content.data(),
                                             static_cast<int>(content.size()), nullptr, 0) > 0;
    return take_lines(wide(content, is_utf8 ? CP_UTF8 : windows_1252));
}

// ---- The user

void tell_missing_characters(HWND owner, std::wstring characters)
{
    if (characters.size() > most_told)
        characters.replace(most_told, std::wstring::npos, L" ...");
    if (!characters.empty())
        ui_message(owner, to_wide(ui_string(txt::zeichen_gibt_es_nicht)) + L"\n\n" + characters);
}

TextIntake::TextIntake(HWND owner) : owner_(owner), outer_(std::exchange(missing, &missing_)) {}

TextIntake::~TextIntake()
{
    missing = outer_;
    tell_missing_characters(owner_, std::move(missing_));
}

std::wstring TextIntake::take_missing() { return std::exchange(missing_, L""); }

// A message in the middle of typing would swallow the next letters.
static std::wstring missing_typed;
static UINT_PTR pause_timer;

static void CALLBACK on_pause(HWND, UINT, UINT_PTR timer, DWORD)
{
    KillTimer(nullptr, timer);
    pause_timer = 0;
    tell_missing_characters(GetActiveWindow(), std::exchange(missing_typed, L""));
}

std::string take_typed(WPARAM character)
{
    constexpr UINT pause_ms = 1000;
    static std::wstring typed;
    typed += static_cast<wchar_t>(character);
    if (IS_HIGH_SURROGATE(typed.back()))
        return "";
    std::wstring* const outer = std::exchange(missing, &missing_typed);
    std::string result = take_text(std::exchange(typed, L""));
    missing = outer;
    if (!missing_typed.empty())
        pause_timer = SetTimer(nullptr, pause_timer, pause_ms, on_pause);
    return result;
}

std::string ui_get_window_text(HWND window)
{
    std::wstring text(GetWindowTextLengthW(window) + 1, L'\0');
    text.resize(GetWindowTextW(window, text.data(), static_cast<int>(text.size())));
    return from_wide(text);
}

void put_into_text_field(HWND field, std::string text)
{
    DWORD start = 0, end = 0;
    SendMessageW(field, EM_GETSEL, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
    const auto most = static_cast<size_t>(SendMessageW(field, EM_GETLIMITTEXT, 0, 0));
    const size_t left = GetWindowTextLengthW(field) - (end - start), room = most - std::min(left, most);
    const bool is_too_long = text.size() > room;
    text.resize(std::min(text.size(), room));
    SendMessageW(field, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(to_wide(text).c_str()));
    if (is_too_long)
        ui_message(field, fill_in(txt::text_ist_zu_lang_fuer_das_feld, {std::to_string(most)}));
}

static void paste(HWND field)
{
    const TextIntake intake(field);
    std::string text = read_clipboard_text(field);
    if (!(GetWindowLongW(field, GWL_STYLE) & ES_MULTILINE))
        text.resize(std::min(text.find('\r'), text.size()));
    if (!text.empty())
        put_into_text_field(field, std::move(text));
}

static LRESULT CALLBACK take_input(HWND field, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    const bool takes_input = !(GetWindowLongW(field, GWL_STYLE) & ES_READONLY);
    if (message == WM_PASTE && takes_input)
        return paste(field), 0;
    if (message != WM_CHAR || !takes_input)
        return DefSubclassProc(field, message, wparam, lparam);
    for (const wchar_t letter : to_wide(take_typed(wparam)))
        DefSubclassProc(field, message, letter, lparam);
    return 0;
}

void watch_text_field(HWND field) { SetWindowSubclass(field, take_input, 1, 0); }
