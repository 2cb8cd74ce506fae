#include "overlays/envelope_aids.h"

#include <vector>

#include "formats/product.h"
#include "geometry/orientation.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/settings.h"

// ---- The address window

std::optional<AddressFrame> fmt_standard_frame(const FormatCode& code)
{
    const AddressWindow& window = fmt_product(code).window;
    if (window.width == 0)
        return std::nullopt;
    return AddressFrame{true, cut(mm_to_units(window.x)), cut(mm_to_units(window.y)), cut(window.width),
                        cut(window.height)};
}

static constexpr const char *id_key = "Adressposition ID", *shown_key = "Adressposition", *x_key = "Adressposition X",
                            *y_key = "Adressposition Y", *width_key = "Adressposition Breite",
                            *height_key = "Adressposition Höhe";

AddressFrame fmt_load_address_position(const SheetFormat& format)
{
    const std::string& section = format.name;
    AddressFrame frame = fmt_standard_frame(format.code).value_or(AddressFrame());
    frame.shown = ini_read_int(section, shown_key, 1) != 0;
    // Another format of that name may have kept its own.
    if (ini_read(section, id_key).substr(0, 2) == format.code && !ini_read(section, x_key).empty()) {
        frame.x = ini_read_int(section, x_key, frame.x);
        frame.y = ini_read_int(section, y_key, frame.y);
        frame.width_mm = ini_read_int(section, width_key, frame.width_mm);
        frame.height_mm = ini_read_int(section, height_key, frame.height_mm);
    }
    return frame;
}

void fmt_save_address_position(const SheetFormat& format, const AddressFrame& frame)
{
    const std::string& section = format.name;
    ini_write(section, id_key, format.code);
    ini_write(section, shown_key, frame.shown ? 1 : 0);
    ini_write(section, x_key, frame.x);
    ini_write(section, y_key, frame.y);
    ini_write(section, width_key, frame.width_mm);
    ini_write(section, height_key, frame.height_mm);
}

EnvelopeAids& fmt_envelope_aids(const SheetFormat& format)
{
    static EnvelopeAids aids;
    static std::string read_for;
    const std::string key = format.code + format.name;
    if (read_for != key) {
        aids = {fmt_load_address_position(format), 0};
        read_for = key;
    }
    return aids;
}

// The envelope begins inside an enlarged work surface.
static POINT envelope_corner(const Scene& scene)
{
    const SheetFormat& format = scene.document.format;
    return {cut(mm_to_units(format.surface_margin_x / 2) / scene.view.zoom),
            cut(mm_to_units(format.surface_margin_y / 2) / scene.view.zoom)};
}

static void draw_address_frame(HDC dc, const View& view, POINT corner, const AddressFrame& frame)
{
    constexpr int arm_px = 12;
    const int x = corner.x + cut(frame.x / view.zoom), y = corner.y + cut(frame.y / view.zoom);
    const RECT box = geo_orient_rect(view, {x, y, x + cut(mm_to_units(frame.width_mm) / view.zoom),
                                            y + cut(mm_to_units(frame.height_mm) / view.zoom)});
    for (const LONG corner_x : {box.left, box.right})
        for (const LONG corner_y : {box.top, box.bottom}) {
            const LONG inward_x = corner_x == box.left ? arm_px : -arm_px;
            const LONG inward_y = corner_y == box.top ? arm_px : -arm_px;
            const POINT mark[] = {
                {corner_x + inward_x, corner_y}, {corner_x, corner_y}, {corner_x, corner_y + inward_y}};
            Polyline(dc, mark, 3);
        }
}

static void draw_back(HDC dc, const View& view, POINT corner, const EnvelopeView& back)
{
    for (const std::span<const PointMm> line : back.lines) {
        std::vector<POINT> points;
        for (const PointMm& point : line)
            points.push_back({corner.x + rounded(mm_to_units(point.x) / view.zoom),
                              corner.y + rounded(mm_to_units(point.y) / view.zoom)});
        Polyline(dc, points.data(), static_cast<int>(points.size()));
    }
}

void fmt_draw_envelope_overlay(HDC dc, const Scene& scene)
{
    const SheetFormat& format = scene.document.format;
    const POINT corner = envelope_corner(scene);
    const EnvelopeAids& aids = fmt_envelope_aids(format);
    const UniquePen pen(CreatePen(PS_SOLID, 1, RGB(255, 0, 0)));
    const Selected selected(dc, pen.get());
    const std::span<const EnvelopeView> back = fmt_product(format.code).back;
    if (aids.flap_view && scene.view.orientation == 0 && aids.flap_view <= static_cast<int>(back.size()))
        draw_back(dc, scene.view, corner, back[aids.flap_view - 1]);
    else if (!aids.flap_view && aids.frame.shown)
        draw_address_frame(dc, scene.view, corner, aids.frame);
}
