#include "text/text_shape.h"

#include "support/gdi.h"
#include "text/text_metrics.h"

// Bending comes with the dialog that makes such texts; until then they are seen straight.
void text_draw_text_shape(HDC dc, const ElementRecord& element, const RECT& box, int)
{
    const LOGFONTA look = text_element_font(element, -height_of(box) * 3 / 4);
    const UniqueFont font(CreateFontIndirectA(&look));
    const Selected selected(dc, font.get());
    RECT place = box;
    DrawTextA(dc, element.text.c_str(), static_cast<int>(element.text.size()), &place, DT_SINGLELINE | DT_CENTER);
}
