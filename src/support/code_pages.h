#pragma once
#include <windows.h>

#include "support/text.h"

// Text from elsewhere (CP_UTF8, CP_OEMCP ...) as the program has it.
inline std::string from_code_page(std::string_view text, UINT code_page)
{
    std::wstring wide(text.size(), L'\0');
    wide.resize(MultiByteToWideChar(code_page, 0, text.data(), static_cast<int>(text.size()), wide.data(),
                                    static_cast<int>(wide.size())));
    return from_wide(wide);
}

// What stands in a text file. Editors of today write UTF-8, with or without a mark in front, older ones Windows-1252.
inline std::string from_text_file(std::string_view text)
{
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    if (text.starts_with(mark))
        text.remove_prefix(mark.size());
    const bool is_utf8 =
        MultiByteToWideChar(CP_UTF8, MB_ERR_INVALID_CHARS, text.data(), static_cast<int>(text.size()), nullptr, 0) > 0;
    return is_utf8 ? from_code_page(text, CP_UTF8) : std::string(text);
}
