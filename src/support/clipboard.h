#pragma once
#include <windows.h>

#include <cstdint>
#include <span>
#include <string>

#include "support/bytes.h"

// What the system's clipboard holds in that format; empty when there is nothing or another program has it open.
Bytes read_clipboard(HWND owner, UINT format);
std::string read_clipboard_text(HWND owner);  // its lines end with "\r\n"

// Takes the place of all that was there. False when that failed.
bool write_clipboard(HWND owner, UINT format, std::span<const uint8_t> bytes);
bool add_to_clipboard(HWND owner, UINT format, std::span<const uint8_t> bytes);  // beside what was just written
bool write_clipboard_text(HWND owner, const std::string& text);
