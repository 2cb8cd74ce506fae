#pragma once
#include <windows.h>

#include <optional>

// Asks for an angle in whole degrees, 0 to 359, counter-clockwise. What cannot stand askew is offered quarter turns.
// Without a result the user cancelled.
std::optional<int> PavrikBrowseDialog(HWND owner, int angle, bool quarter_turns_only);

// The angle of a place on the dial, seen from its centre.
int dial_angle(int right_px, int down_px, bool quarter_turns_only);
