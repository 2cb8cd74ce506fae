#include "support/clock.h"

#include <chrono>

static uint64_t steady_ms()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}
uint64_t (*clock_ms)() = steady_ms;

static SYSTEMTIME system_local_time()
{
    SYSTEMTIME now;
    GetLocalTime(&now);
    return now;
}
SYSTEMTIME (*local_time)() = system_local_time;
