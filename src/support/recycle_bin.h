#pragma once
#include <windows.h>

#include <string>

// Deletes a file or folder of the user's as the Explorer does: it comes back from the recycle bin. Where its drive has
// none, such as on servers, Windows asks `owner` whether it may go for good; without an owner nobody is asked. False:
// it cannot be deleted. What the user keeps is there still.
bool recycle(HWND owner, const std::string& path);
