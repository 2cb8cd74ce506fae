#pragma once
#include <windows.h>

#include "doc/view.h"

// The lines between the strips of a binder spine, on screen and paper: unlike other guide marks they can be printed.
void ovl_draw_spine_guides(HDC dc, const Scene& scene);
