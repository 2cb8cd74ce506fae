#include "kits/imaging/dib_recolor.h"
#include "kits/imaging/dib_transform.h"

Dib pic_invert_dib(const Dib& dib)
{
    return with_channels(dib, [](double value) { return 255 - value; });
}

Dib pic_brighten_dib(const Dib& dib, int amount)
{
    return with_channels(dib, [amount](double value) { return value + amount * 255 / 500.0; });
}

Dib pic_contrast_dib(const Dib& dib, int amount)
{
    const double factor = amount <= 0 ? 1 + amount / 500.0 : 1 + amount / 100.0;
    return with_channels(dib, [factor](double value) { return 127.5 + (value - 127.5) * factor; });
}

Dib pic_make_grey_dib(const Dib& dib)
{
    if (dib.bits_per_pixel() <= 8)
        return recolored(
            dib, [](uint8_t& red, uint8_t& green, uint8_t& blue) { red = green = blue = grey_of(red, green, blue); });
    DibDraft draft(dib.width(), dib.height(), 8);
    if (!draft)
        return {};
    const int bytes = dib.bits_per_pixel() / 8;
    for (int y = 0; y < dib.height(); y++) {
        const uint8_t* pixel = dib.row(y);
        uint8_t* to = draft.row(y);
        for (int x = 0; x < dib.width(); x++, pixel += bytes)
            *to++ = grey_of(pixel[2], pixel[1], pixel[0]);
    }
    return draft.finish();
}
