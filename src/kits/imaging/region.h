#pragma once
#include <span>

#include "kits/imaging/dib.h"
#include "support/gdi.h"

// A part of a picture, of any shape and in its pixels. Copies share it.
class Region {
public:
    Region() = default;  // no part
    static Region rectangle(const RECT& box);
    static Region ellipse(const RECT& box);
    static Region polygon(std::span<const POINT> corners);

    explicit operator bool() const { return shape_ != nullptr; }
    RECT box() const;
    bool contains(POINT pixel) const;
    Region moved(int right, int down) const;
    Region within(const Dib& picture) const;  // without what lies outside of it

    std::vector<RECT> boxes() const;        // that make it up
    Dib mask(int width, int height) const;  // of 1 bit, black where the region lies; none when there is no region
    UniqueRegion scaled(double across, double down, POINT origin) const;

private:
    explicit Region(UniqueRegion shape);
    std::shared_ptr<std::remove_pointer_t<HRGN>> shape_;
};

// A picture that shows another one within the region. The upper left corner of that lies at `place`.
Dib pic_paste_region(const Dib& dib, const Region& region, const Dib& pasted, POINT place = {});
