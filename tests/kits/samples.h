#pragma once
#include <windows.h>

#include <algorithm>
#include <string>

// A file of the folder "samples". The compiler names this file as seen from the folder of the test program.
inline std::string sample(const std::string& name)
{
    char program[MAX_PATH];
    GetModuleFileNameA(nullptr, program, sizeof program);
    std::string path = __FILE__;
    path = path[0] == '/' ? "Z:" + path : std::string(program, std::string(program).rfind('\\') + 1) + path;
    std::replace(path.begin(), path.end(), '/', '\\');
    return path.substr(0, path.rfind('\\')) + "\\samples\\" + name;
}
