#pragma once

// Of all programs and libraries, also for the .rc files
#define version_numbers 1, 8, 0, 7
#define version_text "1.8.007"
