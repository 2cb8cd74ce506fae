#pragma once
#include <windows.h>

#include <optional>
#include <string>

// A table of all characters of a font.
struct ChosenCharacter {
    char code;
    std::string face;
};
std::optional<ChosenCharacter> text_choose_character(HWND owner, const std::string& face);

// For the text that is being typed: it gets the chosen font and the character. Symbols stand behind it, in a text of
// their own. False when no text is typed.
bool text_show_charset_dialog(HWND owner);
