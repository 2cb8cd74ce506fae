#include "canvas/turning.h"

#include <windows.h>

bool geo_rotate_element_if_fits(Document&, const View&, int, int)
{
    MessageBeep(0);
    return false;
}
