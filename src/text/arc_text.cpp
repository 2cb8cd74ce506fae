#include "text/arc_text.h"

// The circle comes with the dialog that makes such texts; until then they are seen straight.
void text_draw_arc_text(HDC dc, const ElementRecord& element, const LOGFONTA&, const ArcPlace& place)
{
    TextOutA(dc, place.centre.x - place.radius, place.centre.y, element.text.c_str(),
             static_cast<int>(element.text.size()));
}
