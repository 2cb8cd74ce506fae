#include "kits/imaging/dib_conversion.h"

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

UniqueBitmap pic_dib_to_ddb(HDC dc, const Dib& dib)
{
    if (!dib)
        return nullptr;
    return UniqueBitmap(CreateDIBitmap(dc, &dib.info()->bmiHeader, CBM_INIT, dib.rows(), dib.info(), DIB_RGB_COLORS));
}
