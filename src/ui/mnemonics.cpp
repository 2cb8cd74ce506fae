#include "ui/mnemonics.h"

#include <algorithm>

#include "support/text.h"

// Where the underlined letter of a text stands; npos for none. "&&" is a plain ampersand.
static size_t mnemonic_position(const std::string& text)
{
    for (size_t i = 0; i + 1 < text.size(); ++i)
        if (text[i] == '&' && text[++i] != '&')
            return i;
    return std::string::npos;
}

static bool is_letter(char letter) { return upper(letter) != lower(letter); }

std::vector<std::string> unique_mnemonics(std::vector<std::string> texts)
{
    std::string taken;
    auto is_taken = [&](char letter) { return taken.find(upper(letter)) != std::string::npos; };
    for (std::string& text : texts) {
        const size_t position = mnemonic_position(text);
        if (position == std::string::npos)
            continue;
        if (is_taken(text[position])) {
            text.erase(position - 1, 1);
            const auto other = std::find_if(text.begin(), text.end(),
                                            [&](char letter) { return is_letter(letter) && !is_taken(letter); });
            if (other == text.end())
                continue;
            text.insert(other, '&');
        }
        taken += upper(text[mnemonic_position(text)]);
    }
    return texts;
}
