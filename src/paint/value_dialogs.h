#pragma once
#include <windows.h>

#include <optional>

#include "kits/imaging/effects.h"

// Ask for the value of an effect while a preview shows what it does. The caller then applies it; nothing when the user
// cancelled or chose what changes nothing.

std::optional<int> pic_ask_effect_value(HWND owner, Effect effect, const Dib& picture, const Dib& mask = {});

// Percent. The window is the client area in which "Fenstergröße" lets the picture fit.
std::optional<int> pic_ask_zoom(HWND owner, int percent, SIZE picture, SIZE window);
