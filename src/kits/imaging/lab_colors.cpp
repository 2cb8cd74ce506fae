#include <algorithm>
#include <array>
#include <cmath>

#include "kits/imaging/codecs.h"

constexpr int light_steps = 4096;

// How bright a screen shows an amount of light
static std::array<uint8_t, light_steps + 1> shown_lights()
{
    std::array<uint8_t, light_steps + 1> shown;
    for (int i = 0; i <= light_steps; i++) {
        const double light = double{1} * i / light_steps;
        shown[i] = static_cast<uint8_t>(
            std::lround(255 * (light <= 0.0031308 ? 12.92 * light : 1.055 * std::pow(light, 1 / 2.4) - 0.055)));
    }
    return shown;
}

void show_lab(DibDraft& picture, bool is_daylight)
{
    using Mixture = float[3][3];  // of the three parts of light for blue, green and red
    constexpr Mixture print_shop = {{0.0694F, -0.2290F, 1.1596F},
                                    {-0.9437F, 1.9161F, 0.0276F},
                                    {3.0217F, -1.6169F, -0.4048F}},
                      day = {{0.0529F, -0.2040F, 1.1511F}, {-0.9213F, 1.8760F, 0.0453F}, {3.0800F, -1.5371F, -0.5429F}};
    static const auto shown = shown_lights();
    const Mixture& mixture = is_daylight ? day : print_shop;
    const auto light = [](float root) {
        return root > 6.0F / 29 ? root * root * root : (root - 4.0F / 29) * 108 / 841;
    };
    for (int y = 0; y < picture.height(); y++) {
        uint8_t* pixel = picture.row(y);
        for (int x = 0; x < picture.width(); x++, pixel += 3) {
            const float middle = (pixel[2] / 2.55F + 16) / 116;
            const float lights[] = {light(middle + (pixel[1] - 128) / 500.0F), light(middle),
                                    light(middle - (pixel[0] - 128) / 200.0F)};
            for (int i = 0; i < 3; i++) {
                const float sum = mixture[i][0] * lights[0] + mixture[i][1] * lights[1] + mixture[i][2] * lights[2];
                pixel[i] = shown[static_cast<int>(std::clamp(sum, 0.0F, 1.0F) * light_steps + 0.5F)];
            }
        }
    }
}
