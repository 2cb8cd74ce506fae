#include "overlays/envelope_aids.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "geometry/orientation.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/settings.h"

// ---- The address window

static bool is_long_envelope(const FormatCode& code) { return code == "U1" || code == "Ü7" || code == "*9"; }

const AddressFrame* fmt_standard_frame(const FormatCode& code)
{
    static constexpr AddressFrame on_long = {true, 453, 189, 90, 45}, on_others = {};
    static constexpr std::string_view others[] = {"Ua", "Ub", "Ue", "Uf", "Ug", "Uc", "Ud", "U9",
                                                  "U2", "U3", "U4", "U5", "U6", "U7", "U8"};
    if (is_long_envelope(code))
        return &on_long;
    return std::find(std::begin(others), std::end(others), code) != std::end(others) ? &on_others : nullptr;
}

static constexpr const char *id_key = "Adressposition ID", *shown_key = "Adressposition", *x_key = "Adressposition X",
                            *y_key = "Adressposition Y", *width_key = "Adressposition Breite",
                            *height_key = "Adressposition Höhe";

AddressFrame fmt_load_address_position(const SheetFormat& format)
{
    const std::string& section = format.name;
    const AddressFrame* standard = fmt_standard_frame(format.code);
    AddressFrame frame = standard ? *standard : AddressFrame();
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

// ---- The back

std::span<const FlapVariant> fmt_flap_variants(const FormatCode& code)
{
    static constexpr FlapVariant of_long[] = {
        {txt::selbstklebend, nullptr}, {txt::zunge, nullptr}, {txt::lasche, nullptr}, {0, "X"}, {0, "H"}};
    static constexpr FlapVariant flap[] = {{txt::lasche, nullptr}}, crossed[] = {{0, "X"}},
                                 numbered[] = {{0, "1"}, {0, "2"}, {0, "3"}};
    if (is_long_envelope(code))
        return of_long;
    if (code == "U2")
        return flap;
    if (code == "U3" || code == "U7")
        return crossed;
    if (code == "U9")
        return numbered;
    return {};
}

namespace {
struct FlapPoint {  // millimetres
    int16_t x, y;
};
struct FlapLine {
    std::string_view code;  // "U1" stands for all long envelopes
    int variant;
    std::array<FlapPoint, 6> points;  // none ends in the corner: that is the end of shorter lines
};
}  // namespace

static constexpr FlapLine flap_lines[] = {
    {"U1", 1, {{{0, 0}, {10, 24}, {211, 24}, {218, 0}}}},
    {"U1", 1, {{{12, 24}, {12, 26}}}},
    {"U1", 1, {{{209, 24}, {209, 26}}}},
    {"U1", 1, {{{4, 26}, {4, 42}, {214, 42}, {214, 26}, {4, 26}}}},
    {"U1", 2, {{{0, 0}, {8, 20}, {110, 42}, {211, 20}, {218, 0}}}},
    {"U1", 3, {{{0, 0}, {9, 25}, {211, 25}, {218, 0}}}},
    {"U1", 4, {{{0, 0}, {1, 7}, {110, 60}, {217, 7}, {218, 0}}}},
    {"U1", 4, {{{0, 110}, {3, 100}, {100, 55}}}},
    {"U1", 4, {{{218, 110}, {217, 100}, {120, 55}}}},
    {"U1", 5, {{{0, 0}, {21, 45}, {198, 45}, {218, 0}}}},
    {"U1", 5, {{{0, 110}, {16, 36}}}},
    {"U1", 5, {{{218, 110}, {203, 36}}}},
    {"U7", 1, {{{0, 0}, {0, 14}, {42, 70}, {132, 70}, {175, 14}, {175, 0}}}},
    {"U7", 1, {{{0, 125}, {0, 115}, {44, 70}, {130, 70}, {175, 115}, {175, 125}}}},
    {"U9", 1, {{{0, 0}, {37, 24}, {37, 207}, {0, 228}}}},
    {"U9", 1, {{{323, 0}, {305, 11}, {305, 216}, {323, 228}}}},
    {"U9", 1, {{{33, 20}, {305, 20}}}},
    {"U9", 2, {{{0, 0}, {37, 20}, {37, 209}, {0, 228}}}},
    {"U9", 2, {{{323, 0}, {305, 11}, {305, 216}, {323, 228}}}},
    {"U9", 2, {{{37, 25}, {305, 25}}}},
    {"U9", 2, {{{37, 204}, {305, 204}}}},
    {"U9", 3, {{{0, 0}, {13, 35}, {40, 50}, {285, 50}, {313, 35}, {322, 0}}}},
    {"U3", 1, {{{0, 0}, {2, 14}, {81, 83}, {159, 14}, {161, 0}}}},
    {"U3", 1, {{{0, 114}, {2, 100}, {47, 53}}}},
    {"U3", 1, {{{161, 114}, {159, 100}, {114, 53}}}},
    {"U2", 1, {{{0, 0}, {7, 25}, {115, 52}, {224, 25}, {227, 0}}}},
    {"U2", 1, {{{15, 27}, {15, 155}, {0, 161}}}},
    {"U2", 1, {{{214, 27}, {214, 155}, {227, 161}}}},
};

static void draw_flap_outline(HDC dc, const View& view, POINT corner, const FormatCode& code, int variant)
{
    const std::string_view known = is_long_envelope(code) ? "U1" : std::string_view(code);
    for (const FlapLine& line : flap_lines) {
        if (line.code != known || line.variant != variant)
            continue;
        std::array<POINT, 6> points;
        int count = 0;
        for (const FlapPoint& point : line.points)
            if (count == 0 || point.x || point.y)
                points[count++] = {corner.x + rounded(mm_to_units(point.x) / view.zoom),
                                   corner.y + rounded(mm_to_units(point.y) / view.zoom)};
        Polyline(dc, points.data(), count);
    }
}

void fmt_draw_envelope_overlay(HDC dc, const Scene& scene)
{
    const SheetFormat& format = scene.document.format;
    const POINT corner = envelope_corner(scene);
    const EnvelopeAids& aids = fmt_envelope_aids(format);
    const UniquePen pen(CreatePen(PS_SOLID, 1, RGB(255, 0, 0)));
    const Selected selected(dc, pen.get());
    if (aids.flap_view && scene.view.orientation == 0)
        draw_flap_outline(dc, scene.view, corner, format.code, aids.flap_view);
    else if (!aids.flap_view && aids.frame.shown)
        draw_address_frame(dc, scene.view, corner, aids.frame);
}
