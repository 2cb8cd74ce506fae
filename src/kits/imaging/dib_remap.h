#pragma once
#include <cstring>

#include "kits/imaging/dib.h"

// A picture of the same kind whose pixel (x, y) is the one at source(x, y) of the old one.
template <class Source>
Dib remapped(const Dib& dib, int width, int height, Source source)
{
    if (!dib)
        return {};
    DibDraft draft = DibDraft::like(dib, width, height);
    if (!draft)
        return {};
    const size_t bytes = dib.bits_per_pixel() / 8;  // 0: several pixels share a byte
    for (int y = 0; y < height; y++) {
        uint8_t* to = draft.row(y);
        for (int x = 0; x < width; x++, to += bytes) {
            const POINT from = source(x, y);
            if (bytes)
                memcpy(to, dib.row(from.y) + from.x * bytes, bytes);
            else
                draft.set(x, y, dib.value(from.x, from.y));
        }
    }
    return draft.finish();
}
