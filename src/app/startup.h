#pragma once
#include <windows.h>

#include <string>

int app_win_main(HINSTANCE instance, const std::wstring& command_line, int show);

void app_register_windows(HINSTANCE instance);
bool app_is_command_key(MSG& message);  // then its command has been run
// Lists in a window beside the label take no texts: there Strg+Z and Entf mean what has just come from them.
void app_give_key_to_label(MSG& message);

// What the command line asks for. The text comes as the system passes it, without the program's name.
struct StartRequest {
    std::string file = {};         // a label file
    std::string format_code = {};  // "-xy"
    std::string archive = {};      // in which a label has come with its pictures
};
StartRequest app_parse_command_line(const std::wstring& command_line);
