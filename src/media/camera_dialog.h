#pragma once
#include <windows.h>

#include <optional>
#include <string>

enum class PhotoFor { label, file };  // the label gets each picture as an element; a file is wanted only once

// The user chooses a camera, freezes what it sees and saves a part of it. Gives the name of the last file; nothing when
// he did not save.
std::optional<std::string> vid_show_capture_dialog(HWND owner, PhotoFor use);
