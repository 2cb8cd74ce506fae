#include "picture/builtin_symbols.h"

#include <algorithm>

#include "kits/imaging/dib_conversion.h"
#include "picture/picture_element.h"
#include "support/measure.h"

struct BuiltinSymbol {
    const char *name, *resource;
};
constexpr BuiltinSymbol symbols[] = {
    {"Euro", "F_EURO"}, {"MappeZu", "F_MAPPEZU"}, {"MappeAuf", "F_MAPPE"}, {"Datei", "F_DATEI"}};

static Dib load_symbol(const std::string& name)
{
    const auto symbol = std::ranges::find(symbols, name, &BuiltinSymbol::name);
    if (symbol == std::end(symbols))
        return {};
    const HRSRC place = FindResourceA(nullptr, symbol->resource, RT_BITMAP);
    const auto* data = static_cast<const uint8_t*>(LockResource(LoadResource(nullptr, place)));
    return dib_from_packed({data, data ? SizeofResource(nullptr, place) : 0});
}

Dib pic_restore_builtin_symbol(const ElementRecord& symbol) { return load_symbol(symbol.picture_file()); }

std::optional<ElementRecord> pic_make_symbol(const std::string& name, LabelPoint place, int height)
{
    const Dib picture = load_symbol(name);
    if (!picture)
        return std::nullopt;
    const double scale = height > 0 ? height * dots_per_unit / picture.height() : 1;
    ElementRecord symbol;
    symbol.kind = ElementKind::symbol;
    symbol.text = name;
    symbol.left = place.x;
    symbol.top = place.y;
    symbol.box_width = rounded(picture.width() * scale);
    symbol.box_height = rounded(picture.height() * scale);
    pic_take_picture(symbol, picture, name);
    return symbol;
}
