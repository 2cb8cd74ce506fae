#include "canvas/backdrop.h"

#include "canvas/canvas_state.h"
#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/picture_file.h"
#include "support/folders.h"

static constexpr const char* backdrop_file = "Quorvantel_Server.bmp";

void canvas_paint_backdrop(HDC dc, const RECT& area)
{
    FillRect(dc, &area, GetSysColorBrush(COLOR_BTNFACE));
    if (!g_canvas.desk_picture)
        return;
    static const Dib picture = load_picture_file(folders.program + backdrop_file).dib;
    if (picture)
        draw_dib_stretched(dc, picture, {0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)});
}
