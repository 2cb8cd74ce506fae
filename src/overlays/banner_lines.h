#pragma once
#include <windows.h>

#include "doc/view.h"

// Where one page of a banner ends and the next begins
void fmt_draw_banner_page_lines(HDC dc, const Scene& scene);
