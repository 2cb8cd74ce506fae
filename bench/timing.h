#pragma once
#include <windows.h>

#include <algorithm>
#include <cstdio>

// Milliseconds of the fastest of some runs: the one that other programs disturbed least
template <class Work>
double fastest_ms(const char* what, int runs, Work work)
{
    LARGE_INTEGER frequency, start, end;
    QueryPerformanceFrequency(&frequency);
    double fastest = 1e9;
    for (int i = 0; i < runs; ++i) {
        QueryPerformanceCounter(&start);
        work();
        QueryPerformanceCounter(&end);
        fastest = std::min(fastest, 1000.0 * (end.QuadPart - start.QuadPart) / frequency.QuadPart);
    }
    printf("%-40s %9.2f ms\n", what, fastest);
    return fastest;
}
