#pragma once
#include <windows.h>

#include <cstdint>

// The clocks of the program. Tests put their own functions here.
extern uint64_t (*clock_ms)();      // since some moment in the past, never backwards
extern SYSTEMTIME (*local_time)();  // date and time of day of the user
