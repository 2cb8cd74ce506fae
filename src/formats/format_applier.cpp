#include "formats/format_applier.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "formats/zoom_steps.h"

SIZE display_size() { return {GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)}; }

// What menu, toolbars and status bar leave of the display
static int usable_height(SIZE display) { return display.cy - (display.cy <= 500 ? 174 : 220); }

// The largest of the zoom steps up to 200 % at which the longer side of the label is seen
static void choose_largest_zoom(SheetFormat& format, SIZE display)
{
    struct Step {
        int command;
        double scale;
        bool may_fill;  // the label may take the height to the last pixel
    };
    static constexpr std::array<Step, 6> steps = {{{command_zoom_45, 0.4, true},
                                                   {command_zoom_50, 0.5, true},
                                                   {command_zoom_75, 2 / 3.0, true},
                                                   {command_full_size, 1, false},
                                                   {command_zoom_150, 4 / 3.0, false},
                                                   {command_zoom_200, 2, false}}};
    const double side = std::max(format.label_width, format.label_height) * mm_to_px_base;
    const int height = usable_height(display);
    format.max_zoom = 400;
    format.zoom_command = command_zoom_33;
    for (const Step& step : steps)
        if (static_cast<int>(step.scale * side) < height + step.may_fill)
            format.zoom_command = step.command;
}

static void choose_envelope_zoom(SheetFormat& format, SIZE display)
{
    const int width = static_cast<int>(format.scaled_label_width() * mm_to_px_base);
    const int height = static_cast<int>(format.scaled_label_height() * mm_to_px_base);
    const auto fits = [&](double scale) {
        return static_cast<int>(width * scale) <= display.cx - 25 &&
               static_cast<int>(height * scale) <= display.cy - 220;
    };
    format.max_zoom = 400;
    format.zoom_command = fits(1)         ? command_full_size
                          : fits(2 / 3.0) ? command_zoom_75
                          : fits(0.5)     ? command_zoom_50
                                          : command_zoom_33;
}

void fmt_choose_default_zoom(SheetFormat& format, SIZE display)
{
    if (!format.hide_sheet_panel)
        choose_largest_zoom(format, display);
}

bool fmt_allows_zoom(const SheetFormat& format, int percent)
{
    return format.max_zoom <= 0 || percent <= format.max_zoom;
}

int fmt_fit_zoom(const SheetFormat& format, int percent, SIZE display)
{
    if (percent == whole_page_percent)
        return percent;
    const double side = std::max(format.label_width, format.label_height) * mm_to_px_base;
    const int height = usable_height(display);
    if (!fmt_allows_zoom(format, percent))
        percent = format.max_zoom;
    if (percent == 33 && static_cast<int>(side * 0.5) <= height)
        percent = 50;
    if (percent == 50 && static_cast<int>(side * 2 / 3) <= height)
        percent = 75;
    if (percent == 75 && static_cast<int>(side) < height)
        percent = 100;
    return percent;
}

static void choose_first_zoom(SheetFormat& format, SIZE display)
{
    constexpr int group_cd = 3, group_card = 8, group_table_card = 9, group_photo_card = 10, usual_max_zoom = 400;
    switch (format.group) {
    case format_group_envelope:
        choose_envelope_zoom(format, display);
        format.hide_sheet_panel = true;
        return;
    case group_card:
    case group_photo_card:
        return;
    case group_cd:
    case group_table_card:
        if (format.max_zoom == usual_max_zoom)
            choose_largest_zoom(format, display);
        return;
    default:
        fmt_choose_default_zoom(format, display);
    }
}

SheetFormat fmt_apply_record(const FormatRecord& record, int group, SIZE display)
{
    SheetFormat format = record;
    format.group = group;
    if (format.is_own())
        fmt_add_diameter_fractions(format);
    choose_first_zoom(format, display);
    return format;
}
