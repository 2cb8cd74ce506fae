#include <cstring>

#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_transform.h"

Dib dib_from_bitmap(HBITMAP bitmap)
{
    BITMAP size;
    if (!GetObjectA(bitmap, sizeof size, &size))
        return {};
    DibDraft draft(size.bmWidth, size.bmHeight, size.bmBitsPixel == 1 ? 1 : 24);
    if (!draft)
        return {};
    struct {  // of its own: GetDIBits changes what it is given
        BITMAPINFOHEADER header;
        RGBQUAD colors[2];
    } info = {draft.info()->bmiHeader, {}};
    const WindowDc screen(nullptr);
    return GetDIBits(screen, bitmap, 0, size.bmHeight, draft.row(size.bmHeight - 1),
                     reinterpret_cast<BITMAPINFO*>(&info), DIB_RGB_COLORS)
               ? draft.finish()
               : Dib();
}

Dib pic_draw_on_dib(const Dib& dib, const std::function<void(HDC)>& draw)
{
    DibDraft draft(dib);
    if (!draft)
        return {};
    void* rows = nullptr;
    const WindowDc screen(nullptr);
    const UniqueBitmap bitmap(CreateDIBSection(screen, draft.info(), DIB_RGB_COLORS, &rows, nullptr, 0));
    if (!bitmap)
        return {};
    const size_t size = dib_row_size(dib.width(), dib.bits_per_pixel()) * dib.height();
    memcpy(rows, dib.rows(), size);
    {
        const MemoryDc dc(screen, bitmap.get());
        draw(dc);
    }
    GdiFlush();
    memcpy(draft.row(dib.height() - 1), rows, size);                        // the lowest row comes first
    for (int y = 0; dib.bits_per_pixel() == 32 && y < dib.height(); y++) {  // the system leaves out the fourth byte
        const auto* before = reinterpret_cast<const uint32_t*>(dib.row(y));
        for (uint32_t& pixel : std::span(reinterpret_cast<uint32_t*>(draft.row(y)), dib.width()))
            if (pixel != *before++)
                pixel |= 0xFF000000;
    }
    return draft.finish();
}
