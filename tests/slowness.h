#pragma once
#include <cstdlib>

// How many times longer than usual things may take here: set for emulated machines.
inline int slowness()
{
    const char* times = std::getenv("SLOWNESS");
    return times ? std::atoi(times) : 1;
}
