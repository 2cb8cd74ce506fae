#pragma once
#include <windows.h>

#include <algorithm>
#include <cstdio>

inline double now_ms()
{
    LARGE_INTEGER frequency, now;
    QueryPerformanceFrequency(&frequency);
    QueryPerformanceCounter(&now);
    return 1000.0 * now.QuadPart / frequency.QuadPart;
}

// Milliseconds of the fastest of some runs: the one that other programs disturbed least
template <class Work>
double fastest_ms(const char* what, int runs, Work work)
{
    double fastest = 1e9;
    for (int i = 0; i < runs; ++i) {
        const double begin = now_ms();
        work();
        fastest = std::min(fastest, now_ms() - begin);
    }
    printf("%-40s %9.2f ms\n", what, fastest);
    return fastest;
}
