#include <lcms2.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <utility>

#include "kits/imaging/codecs.h"

struct CloseProfile {
    void operator()(void* profile) const { cmsCloseProfile(profile); }
};
using UniqueProfile = std::unique_ptr<void, CloseProfile>;

ScreenColors::ScreenColors(FileBytes profile)
{
    const UniqueProfile stored(
        profile.empty() ? nullptr
                        : cmsOpenProfileFromMem(profile.data(), static_cast<cmsUInt32Number>(profile.size())));
    const cmsColorSpaceSignature space = stored ? cmsGetColorSpace(stored.get()) : cmsSigGrayData;
    const UniqueProfile screen(cmsCreate_sRGBProfile());
    constexpr cmsUInt32Number lights = COLORSPACE_SH(PT_CMYK) | CHANNELS_SH(4) | BYTES_SH(1) | FLAVOR_SH(1) |
                                       DOSWAP_SH(1) | SWAPFIRST_SH(1);  // yellow first, black last
    if (space == cmsSigCmykData)  // full black ink is to be black, though paper is lighter
        from_inks_ = cmsCreateTransform(stored.get(), lights, screen.get(), TYPE_BGRA_8, INTENT_RELATIVE_COLORIMETRIC,
                                        cmsFLAGS_BLACKPOINTCOMPENSATION | cmsFLAGS_HIGHRESPRECALC);
    if (space != cmsSigRgbData)
        return;
    const auto transform = [&](cmsUInt32Number form) {
        return cmsCreateTransform(stored.get(), form, screen.get(), form, INTENT_PERCEPTUAL, cmsFLAGS_COPY_ALPHA);
    };
    from_plain_ = transform(TYPE_BGR_8), from_alpha_ = transform(TYPE_BGRA_8);
    if (shows_as_stored())
        close();
}

// Most files have the profile of screens: their photos need not wait for it.
bool ScreenColors::shows_as_stored() const
{
    constexpr uint8_t stored[] = {40, 40, 200, 40, 200, 40, 200, 40, 40, 128, 128, 128, 50, 120, 190};
    constexpr int rounding = 3;
    uint8_t shown[std::size(stored)];
    std::ranges::copy(stored, shown);
    show(shown, std::size(stored) / 3, false);
    return std::ranges::equal(stored, shown, [](int a, int b) { return std::abs(a - b) <= rounding; });
}

void ScreenColors::close()
{
    for (void** transform : {&from_plain_, &from_alpha_, &from_inks_})
        if (void* open = std::exchange(*transform, nullptr))
            cmsDeleteTransform(open);
}

void ScreenColors::show(uint8_t* pixels, int count, bool has_alpha) const
{
    if (void* transform = has_alpha ? from_alpha_ : from_plain_)
        cmsDoTransform(transform, pixels, pixels, count);
}

void ScreenColors::show_inks(uint8_t* pixels, int count) const
{
    cmsDoTransform(from_inks_, pixels, pixels, count);
    for (int i = 0; i < count; i++)
        pixels[4 * i + 3] = 0;
}
