#pragma once
#include <windows.h>

#include <string>

// The library's own resources; those of the running program are others.
HINSTANCE mail_module();
std::string mail_string(int number);  // empty when there is none
