#pragma once
#include <windows.h>
#include <mapi.h>

#include <string>

// What the stand-in for MAPI32.DLL noted, and how it answers.
struct MapiStandIn {
    std::string calls;  // a line for each
    ULONG logon_result = SUCCESS_SUCCESS, joining_result = SUCCESS_SUCCESS, send_result = SUCCESS_SUCCESS;
    bool resolves = false;
    const char* known_name = nullptr;
};
using GetMapiStandIn = MapiStandIn* (*)();
