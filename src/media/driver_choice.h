#pragma once
#include "media/camera.h"

// What the dialogs with a camera share. All tell the user what goes wrong.

int vid_kept_driver();  // chosen last
void vid_keep_driver(const Camera& camera);

std::optional<int> vid_show_driver_dialog(HWND owner, int chosen_first);

bool vid_has_drivers(HWND owner);
bool vid_connect(HWND dialog, Camera& camera, int driver);  // to that one, else to the first that is free
bool vid_change_driver(HWND dialog, Camera& camera);        // true when its picture may be another
void vid_change_source(HWND dialog, Camera& camera);
