#include "paint/picture_commands.h"

#include <algorithm>
#include <functional>

#include "kits/imaging/dib_transform.h"
#include "kits/imaging/effects.h"
#include "paint/combine_dialog.h"
#include "paint/command_numbers.h"
#include "paint/palette_dialog.h"
#include "paint/picture_editor.h"
#include "paint/save_dialog.h"
#include "paint/transform_dialogs.h"
#include "paint/value_dialogs.h"
#include "picture/color_sheet.h"
#include "picture/picture_clipboard.h"
#include "picture/picture_errors.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/help.h"
#include "ui/wait_cursor.h"

struct PictureCommand {
    int number;
    const char* page;  // of the help file
    void (*run)(PictureWindow& window, const PictureCommand& command);
    Effect effect = {};
    PaintTool tool = {};
};

// ---- The picture as a whole

static void save_copy(PictureWindow& window, const PictureCommand&)
{
    const PalettePause pause;
    pic_save_copy(g_hwnd_paint_frame, window.picture.dib);
}

static void copy_to_clipboard(PictureWindow& window, const PictureCommand&)
{
    const WaitCursor wait;
    if (!pic_copy_to_clipboard(g_hwnd_paint_frame, window.picture.dib))
        pic_show_kit_error(g_hwnd_paint_frame, PictureError::no_memory, "Copy", pic_window_title(window));
}

static void step_back(PictureWindow& window, const PictureCommand&)
{
    if (!pic_step_back(window.picture))
        return;
    if (selects(g_paint_tools.tool))
        g_paint_tools.tool = PaintTool::none;
    pic_show_changed(window);
}

// For what moves pixels or stores them anew, which ends the selection. The change is nothing when the user cancelled.
static void change_all(PictureWindow& window, const std::function<std::optional<Dib>(const Dib&)>& change)
{
    const std::optional<Dib> changed = change(window.picture.dib);
    if (!changed)
        return;
    pic_drop_selection(window.picture);
    pic_change(window, *changed);
}

static void flip(PictureWindow& window, const PictureCommand&) { change_all(window, pic_flip_dib); }

static void mirror(PictureWindow& window, const PictureCommand&) { change_all(window, pic_mirror_dib); }

static void rotate(PictureWindow& window, const PictureCommand&)
{
    const PalettePause pause;
    change_all(window, [](const Dib& dib) -> std::optional<Dib> {
        const auto rotation = pic_ask_rotation(g_hwnd_paint_frame);
        if (!rotation)
            return std::nullopt;
        const WaitCursor wait;
        return pic_turn_clockwise(dib, rotation->angle, rotation->enlarge);
    });
}

template <int title, Scaling scaling>
static void change_size(PictureWindow& window, const PictureCommand&)
{
    const PalettePause pause;
    change_all(window, [](const Dib& dib) -> std::optional<Dib> {
        const auto size = pic_ask_size(g_hwnd_paint_frame, title, {dib.width(), dib.height()});
        if (!size)
            return std::nullopt;
        const WaitCursor wait;
        return pic_resize_dib(dib, size->cx, size->cy, scaling);
    });
}

static void change_colors(PictureWindow& window, const PictureCommand&)
{
    const PalettePause pause;
    change_all(window, [](const Dib& dib) -> std::optional<Dib> {
        const auto resolution = pic_ask_color_resolution(g_hwnd_paint_frame, dib.bits_per_pixel());
        if (!resolution)
            return std::nullopt;
        const WaitCursor wait;
        return pic_change_color_resolution(dib, *resolution);
    });
}

static void combine(PictureWindow& window, const PictureCommand&)
{
    const PalettePause pause;
    change_all(window, [&window](const Dib& dib) -> std::optional<Dib> {
        std::vector<const PictureWindow*> windows;
        std::vector<std::string> names;
        for (HWND handle : pic_windows(GetParent(window.handle)))
            names.push_back(pic_window_title(*windows.emplace_back(pic_window_of(handle))));
        const auto choice = pic_ask_combined_picture(g_hwnd_paint_frame, names);
        if (!choice)
            return std::nullopt;
        const WaitCursor wait;
        return pic_combine_dibs(dib, windows[choice->index]->picture.dib, choice->is_repeated);
    });
}

// ---- Effects: only the selection changes when there is one.

static void apply_effect(PictureWindow& window, const PictureCommand& command)
{
    const WaitCursor wait;
    pic_change(window, pic_apply_effect(window.picture.dib, command.effect, 0, window.picture.mask()));
}

static void ask_for_effect(PictureWindow& window, const PictureCommand& command)
{
    const PalettePause pause;
    EditedPicture& picture = window.picture;
    const bool changes_all = command.effect == Effect::shear;
    const Dib mask = changes_all ? Dib() : picture.mask();
    const auto value = pic_ask_effect_value(g_hwnd_paint_frame, command.effect, picture.dib, mask);
    if (!value)
        return;
    const WaitCursor wait;
    if (changes_all)
        pic_drop_selection(picture);
    pic_change(window, pic_apply_effect(picture.dib, command.effect, *value, mask));
}

// ---- Selection and tools

static void end_selecting(PictureWindow& window)
{
    g_paint_tools.tool = PaintTool::none;
    pic_show_changed(window);
}

static bool something_selected(const PictureWindow& window)
{
    if (window.picture.selection)
        return true;
    const PalettePause pause;
    ui_message(g_hwnd_paint_frame, txt::bitte_waehlen_sie_eine_region_aus, txt::grafikbearbeitung,
               MB_OK | MB_ICONWARNING);
    return false;
}

static void release_selection(PictureWindow& window, const PictureCommand&)
{
    if (something_selected(window))
        pic_release_selection(window.picture);
    end_selecting(window);
}

static void cut_to_selection(PictureWindow& window, const PictureCommand&)
{
    if (!something_selected(window))
        return;
    const WaitCursor wait;
    if (!pic_cut_to_selection(window.picture))
        return pic_change(window, {});
    end_selecting(window);
}

static void choose_own_color(PictureWindow& window, const PictureCommand&)
{
    const PalettePause pause;
    const Dib& picture = window.picture.dib;
    const auto color = picture.colors().empty()
                           ? color_show_color_sheet(g_hwnd_paint_frame, g_paint_tools.color)
                           : pic_choose_palette_color(g_hwnd_paint_frame, picture, g_paint_tools.color);
    g_paint_tools.color = color.value_or(g_paint_tools.color);
}

static void choose_tool(PictureWindow& window, const PictureCommand& command)
{
    g_paint_tools.tool = command.tool;
    pic_drop_selection(window.picture);
    pic_show_changed(window);
}

// ---- View

static void zoom(PictureWindow& window, const PictureCommand&)
{
    const PalettePause pause;
    RECT area;
    GetClientRect(window.handle, &area);
    if (const auto percent =
            pic_ask_zoom(g_hwnd_paint_frame, window.view.zoom, window.view.picture, {area.right, area.bottom}))
        pic_zoom_to(window, *percent);
}

static void magnify(PictureWindow& window, const PictureCommand&) { pic_switch_magnifier(window); }

constexpr PictureCommand commands[] = {
    {paint_copy, "Kopieren_in_Zwischenablage.htm", copy_to_clipboard},
    {paint_save, "Speichern_unter.htm", save_copy},
    {paint_step_back, "Rückgängig.htm", step_back},

    {paint_points, "Malen.htm", choose_tool, {}, PaintTool::points},
    {paint_line, "Malen.htm", choose_tool, {}, PaintTool::line},
    {paint_rectangle, "Malen.htm", choose_tool, {}, PaintTool::rectangle},
    {paint_ellipse, "Malen.htm", choose_tool, {}, PaintTool::ellipse},
    {paint_pipette, "Malen.htm", choose_tool, {}, PaintTool::pipette},
    {paint_color_of_picture, "Malen.htm", choose_own_color},
    {paint_release_selection, "Freigeben.htm", release_selection},
    {paint_cut_to_selection, "Beschneiden.htm", cut_to_selection},

    {paint_zoom, "Zoom.htm", zoom},
    {paint_magnify, "Lupe.htm", magnify},

    {paint_rotate, "Drehen_-_Show.htm", rotate},
    {paint_flip, "Umdrehen.htm", flip},
    {paint_mirror, "Spiegeln.htm", mirror},
    {paint_size, "Größe_ändern_-_Show.htm", change_size<txt::grafik_groesse_aendern, Scaling::exact>},
    {paint_size_smooth, "Größe_ändern_-_Show.htm", change_size<txt::farbinterpolation_linear, Scaling::smooth>},
    {paint_size_bicubic, "Größe_ändern_-_Show.htm", change_size<txt::farbinterpolation_bikubisch, Scaling::bicubic>},
    {paint_shear, "Schrägstellen.htm", ask_for_effect, Effect::shear},
    {paint_mosaic, "Effekte.htm", ask_for_effect, Effect::mosaic},
    {paint_posterize, "Effekte.htm", ask_for_effect, Effect::posterize},
    {paint_oil_paint, "Effekte.htm", ask_for_effect, Effect::oil_paint},
    {paint_median, "Effekte.htm", ask_for_effect, Effect::median},
    {paint_average, "Effekte.htm", ask_for_effect, Effect::average},
    {paint_hue, "Effekte.htm", ask_for_effect, Effect::hue},
    {paint_sharpen, "Effekte.htm", ask_for_effect, Effect::sharpen},
    {paint_halftone, "Effekte.htm", ask_for_effect, Effect::halftone},
    {paint_combine, "Effekte.htm", combine},
    {paint_filter, "Filter.htm", ask_for_effect, Effect::filter},

    {paint_color_depth, "Farbauflösung.htm", change_colors},
    {paint_grey, "Grau.htm", apply_effect, Effect::grey},
    {paint_invert, "Invertieren.htm", apply_effect, Effect::invert},
    {paint_brightness, "Helligkeit.htm", ask_for_effect, Effect::brightness},
    {paint_contrast, "Kontrast.htm", ask_for_effect, Effect::contrast},
    {paint_histogram_contrast, "Effekte.htm", ask_for_effect, Effect::histogram_contrast},
    {paint_solarize, "Solarize.htm", ask_for_effect, Effect::solarize},
    {paint_saturation, "Saturation.htm", ask_for_effect, Effect::saturation},
    {paint_gamma, "Gamma.htm", ask_for_effect, Effect::gamma},
};

static const PictureCommand* find_command(int number)
{
    const auto* row = std::ranges::find(commands, number, &PictureCommand::number);
    return row != std::end(commands) ? row : nullptr;
}

bool pic_is_window_command(int number) { return find_command(number); }

bool pic_is_tool_in_hand(int number)
{
    const PictureCommand* command = find_command(number);
    return command && command->tool != PaintTool::none && command->tool == g_paint_tools.tool;
}

bool pic_show_help_instead(HWND frame, const char* page)
{
    const HelpRequest request = help_request;
    help_request = {};
    if (request.page)
        help_show_topic(frame, page);
    return request.page || request.movie;
}

void pic_window_command(PictureWindow& window, int number)
{
    const PictureCommand* command = find_command(number);
    if (command && !pic_show_help_instead(g_hwnd_paint_frame, command->page))
        command->run(window, *command);
}
