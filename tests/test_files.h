#pragma once
#include <windows.h>

#include <algorithm>
#include <string>

// A file that lies beside a source file of the tests, which says __FILE__. The compiler names that as seen from the
// folder of the test program.
inline std::string file_beside(std::string source, const std::string& name)
{
    char program[MAX_PATH];
    GetModuleFileNameA(nullptr, program, sizeof program);
    const std::string folder(program, std::string(program).rfind('\\') + 1);
    source = source[0] == '/' ? "Z:" + source : folder + source;
    std::replace(source.begin(), source.end(), '/', '\\');
    return source.substr(0, source.rfind('\\') + 1) + name;
}
