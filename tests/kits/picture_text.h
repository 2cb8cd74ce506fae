#pragma once
#include <string>
#include <vector>

#include "kits/imaging/dib.h"

// Pictures are written as text: a row a word, '#' black, '.' white, letters for colours.
inline uint32_t color_of(char letter)
{
    switch (letter) {
    case '#':
        return 0x000000;
    case 'r':
        return 0xFF0000;
    case 'g':
        return 0x00FF00;
    case 'b':
        return 0x0000FF;
    default:
        return 0xFFFFFF;
    }
}

inline Dib picture(const std::vector<std::string>& rows, int bits = 24)
{
    DibDraft draft(static_cast<int>(rows[0].size()), static_cast<int>(rows.size()), bits);
    for (int y = 0; y < draft.height(); y++)
        for (int x = 0; x < draft.width(); x++)
            draft.set(x, y, bits == 24 ? color_of(rows[y][x]) : rows[y][x] != '#');
    return draft.finish();
}

inline std::vector<std::string> text_of(const Dib& dib)
{
    std::vector<std::string> rows(dib.height());
    for (int y = 0; y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++)
            for (char letter : {'#', 'r', 'g', 'b', '.', '?'})
                if (letter == '?' || color_of(letter) == rgb_value(dib.color(x, y))) {
                    rows[y] += letter;
                    break;
                }
    return rows;
}

using Rows = std::vector<std::string>;
