#pragma once
#include <windows.h>
#include <vfw.h>

#include <string>

// What the stand-in for AVICAP32.DLL is to be, and what it noted. Its cameras see four fields: red and green above,
// blue and white below.
struct CaptureStandIn {
    int drivers = 1;
    int busy_driver = -1;  // used by another program
    SIZE picture = {320, 240};
    bool has_overlay = false;
    bool writes_files = true;

    int connected = -1;
    CAPTUREPARMS parameters = {};
    std::string calls;  // a word for each that matters
};
using GetCaptureStandIn = CaptureStandIn* (*)();
