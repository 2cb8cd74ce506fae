#pragma once
#include <windows.h>

#include <algorithm>
#include <cstdio>
#include <functional>
#include <vector>

inline double now_ms()
{
    LARGE_INTEGER frequency, now;
    QueryPerformanceFrequency(&frequency);
    QueryPerformanceCounter(&now);
    return 1000.0 * now.QuadPart / frequency.QuadPart;
}

struct Work {
    const char* name;
    std::function<void()> run;
};

// Milliseconds of the fastest run of each: the one that other programs disturbed least. In turns, so that these disturb
// all alike.
inline std::vector<double> fastest_in_turns(int runs, const std::vector<Work>& works)
{
    std::vector<double> fastest(works.size(), 1e9);
    for (int i = 0; i < runs; ++i)
        for (size_t k = 0; k < works.size(); ++k) {
            const double begin = now_ms();
            works[k].run();
            fastest[k] = std::min(fastest[k], now_ms() - begin);
        }
    for (size_t k = 0; k < works.size(); ++k)
        printf("%-40s %9.2f ms\n", works[k].name, fastest[k]);
    return fastest;
}

inline double fastest_ms(const char* what, int runs, const std::function<void()>& work)
{
    return fastest_in_turns(runs, {{what, work}}).front();
}
