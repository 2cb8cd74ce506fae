#include "paint/value_dialogs.h"

#include "support/message.h"

std::optional<int> pic_ask_effect_value(HWND, Effect, const Dib&, const Dib&)
{
    not_built_yet("Effekte");
    return std::nullopt;
}
std::optional<int> pic_ask_zoom(HWND, int, SIZE, SIZE)
{
    not_built_yet("Zoom");
    return std::nullopt;
}
