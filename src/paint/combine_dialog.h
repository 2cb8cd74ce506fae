#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

// Which of the open pictures is laid over this one, and how one of another size is fitted. Nothing when the user
// cancelled.
struct CombinedPicture {
    int index = 0;
    bool is_repeated = false;  // else stretched
};
std::optional<CombinedPicture> pic_ask_combined_picture(HWND owner, const std::vector<std::string>& names);
