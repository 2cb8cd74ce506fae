#include "canvas/backdrop.h"

#include "canvas/canvas_state.h"
#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/picture_file.h"
#include "support/folders.h"
#include "support/paths.h"

static std::string backdrop_file() { return folders.program + "Quorvantel_Server.bmp"; }

bool canvas_has_backdrop() { return file_exists(backdrop_file()); }

void canvas_paint_backdrop(HDC dc, const RECT& area)
{
    FillRect(dc, &area, GetSysColorBrush(COLOR_BTNFACE));
    if (!g_canvas.desk_picture)
        return;
    static const Dib picture = load_picture_file(backdrop_file()).dib;
    if (picture)
        draw_dib_stretched(dc, picture, {0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)});
}
