#include "paint/transform_dialogs.h"

#include "support/message.h"

std::optional<Rotation> pic_ask_rotation(HWND)
{
    not_built_yet("Drehen");
    return std::nullopt;
}
std::optional<ColorResolution> pic_ask_color_resolution(HWND, int)
{
    not_built_yet("Farbauflösung");
    return std::nullopt;
}
std::optional<SIZE> pic_ask_size(HWND, const UiText&, SIZE)
{
    not_built_yet("Größe ändern");
    return std::nullopt;
}
