#pragma once
#include <windows.h>

#include <functional>
#include <optional>
#include <string>

#include "ui/dialog_look.h"

// What the user has to type. Without it he has been told and stands in the field.
std::optional<std::string> ui_read_text(HWND dialog, int control);
std::optional<std::string> ui_read_file_name(HWND dialog, int control);

// Asks for the name under which something is kept, in the field 100 of a template. The name can be that of a file.
// `keep` tells the user itself what went wrong; with false he may try another name.
void ui_ask_name(HWND owner, const char* dialog, const DialogLook& look,
                 const std::function<bool(HWND dialog, const std::string& name)>& keep);
