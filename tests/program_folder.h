#pragma once
#include <windows.h>

#include <string>

// The folder that the build fills for users, beside the test programs; ends with a backslash.
inline std::string built_program_folder()
{
    char path[MAX_PATH];
    GetModuleFileNameA(nullptr, path, sizeof path);
    return std::string(path, std::string(path).rfind('\\') + 1) + "program\\";
}
