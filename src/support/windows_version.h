#pragma once
#include <string>

// The running Windows as its maker calls it.
struct WindowsName {
    std::string name;     // "Microsoft Windows XP"; empty for one that is not known
    std::string edition;  // "Home Edition"; often empty
};
WindowsName app_get_windows_name();
