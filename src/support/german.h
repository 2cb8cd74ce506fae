#pragma once
#include <windows.h>

// For sorting, dates and numbers as Germans write them, whatever the system is set to
inline constexpr LCID german = MAKELCID(MAKELANGID(LANG_GERMAN, SUBLANG_GERMAN), SORT_DEFAULT);
