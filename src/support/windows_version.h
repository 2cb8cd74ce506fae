#pragma once
#include <string>

// The running Windows as its maker calls it.
struct WindowsName {
    std::string name;     // "Microsoft Windows XP"
    std::string edition;  // "Home Edition"; often empty
    std::string number;   // "5.1.2600"
};
WindowsName app_get_windows_name();
