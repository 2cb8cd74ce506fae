#pragma once
#include <windows.h>

#include <string>
#include <string_view>

// Texts from elsewhere: typed, pasted, out of files and tables. They are Unicode, those of the program Windows-1252.

// Accents join their letters, special blanks and hyphens become plain ones, soft hyphens go. Of letters that the
// program does not have the accent goes; other characters become question marks.
std::string take_text(std::wstring_view text);
std::string take_text(std::string_view text, UINT code_page);  // CP_UTF8, CP_OEMCP ...

// The same for several lines, which may end in any way; afterwards with "\r\n".
std::string take_lines(std::wstring_view text);
std::string take_text_file(std::string_view content);

// Lives while texts come in: at its end the user is told which of their characters the program does not have.
class TextIntake {
public:
    explicit TextIntake(HWND owner);
    ~TextIntake();
    TextIntake(const TextIntake&) = delete;
    TextIntake& operator=(const TextIntake&) = delete;

    std::wstring take_missing();  // for who tells them later with `tell_missing_characters`

private:
    HWND owner_;
    std::wstring missing_;
    std::wstring* outer_;
};

void tell_missing_characters(HWND owner, std::wstring characters);  // if any

std::string take_typed(WPARAM character);  // of WM_CHAR, which may bring half of one. The user is told when he pauses

std::string ui_get_window_text(HWND window);  // of any length

// What the user types and pastes into a field comes in like all other texts. He is told, too, what has no room there.
void watch_text_field(HWND field);
void put_into_text_field(HWND field, std::string text);  // in place of what is marked
