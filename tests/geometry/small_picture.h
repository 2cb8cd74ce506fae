#pragma once
#include <windows.h>

#include <functional>
#include <vector>

#include "kits/imaging/picture_file.h"
#include "support/gdi.h"

// What was painted, as the mean grey of small fields: what moves, comes or goes changes them, a pixel here and there
// does not.
struct SmallPicture {
    static constexpr int field_px = 5;

    int width = 0, height = 0;
    std::vector<int> greys;

    static SmallPicture paint(int width_px, int height_px, const std::function<void(HDC)>& draw)
    {
        PixelBitmap pixels(width_px, height_px);
        {
            const MemoryDc dc(nullptr, pixels.bitmap.get());
            PatBlt(dc, 0, 0, width_px, height_px, WHITENESS);
            draw(dc);
            GdiFlush();
        }
        SmallPicture small = {width_px / field_px, height_px / field_px, {}};
        for (int y = 0; y < small.height; ++y)
            for (int x = 0; x < small.width; ++x)
                small.greys.push_back(mean_grey(pixels, x * field_px, y * field_px));
        return small;
    }

    static SmallPicture load(const std::string& path)
    {
        const Dib dib = load_picture_file(path).dib;
        SmallPicture small = {dib.width(), dib.height(), {}};
        for (int y = 0; y < small.height; ++y)
            for (int x = 0; x < small.width; ++x)
                small.greys.push_back(GetRValue(dib.color(x, y)));
        return small;
    }

    void save(const std::string& path) const
    {
        DibDraft draft(width, height, 8);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                draft.set(x, y, greys[y * width + x]);
        save_picture_file(path, draft.finish(), PictureKind::png, 8);
    }

    int difference(const SmallPicture& other) const  // of the field that differs most; 255 for other sizes
    {
        if (width != other.width || height != other.height)
            return 255;
        int largest = 0;
        for (size_t i = 0; i < greys.size(); ++i)
            largest = std::max(largest, std::abs(greys[i] - other.greys[i]));
        return largest;
    }

private:
    static int mean_grey(PixelBitmap& pixels, int left, int top)
    {
        int sum = 0;
        for (int y = top; y < top + field_px; ++y)
            for (int x = left; x < left + field_px; ++x) {
                const DWORD pixel = pixels.pixel(x, y);
                sum += (pixel & 0xFF) + (pixel >> 8 & 0xFF) + (pixel >> 16 & 0xFF);
            }
        return sum / (3 * field_px * field_px);
    }
};
