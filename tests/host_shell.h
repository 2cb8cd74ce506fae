#pragma once
#include <windows.h>

#include <string>

#include "slowness.h"

// Runs commands of the machine that runs Wine, for what others' programs say of our output. Wine does not wait for
// them: a file tells when they have ended.
inline void run_on_host(const std::string& commands)
{
    static int count = 0;
    const std::string done = "/tmp/host-" + std::to_string(GetCurrentProcessId()) + "-" +
                             std::to_string(GetTickCount()) + "-" + std::to_string(++count) + ".done";
    std::string line = "\"Z:\\bin\\sh\" -c \"" + commands + "; touch " + done + "\"";
    STARTUPINFOA start = {};
    start.cb = sizeof start;
    PROCESS_INFORMATION process;
    if (!CreateProcessA("Z:\\bin\\sh", line.data(), nullptr, nullptr, FALSE, 0, nullptr, nullptr, &start, &process))
        return;
    CloseHandle(process.hThread);
    CloseHandle(process.hProcess);
    for (int wait = 0; wait < 60000 * slowness() && !DeleteFileA(("Z:" + done).c_str()); ++wait)
        Sleep(10);
}
