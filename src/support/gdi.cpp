#include "support/gdi.h"

PixelBitmap::PixelBitmap(int width_px, int height_px) : width(width_px), height(height_px)
{
    BITMAPINFO info = {};
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    info.bmiHeader.biWidth = width;
    info.bmiHeader.biHeight = -height;  // first row on top
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = 32;
    void* memory = nullptr;
    bitmap.reset(CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &memory, nullptr, 0));
    pixels = static_cast<DWORD*>(memory);
}

COLORREF PixelBitmap::colour(int x, int y) const
{
    const DWORD rgb = pixels[static_cast<size_t>(y) * width + x];
    return RGB(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255);
}
