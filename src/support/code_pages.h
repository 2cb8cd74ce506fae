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
