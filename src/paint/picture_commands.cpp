#include "paint/picture_commands.h"

#include <algorithm>
#include <functional>

#include "kits/imaging/dib_transform.h"
#include "kits/imaging/effects.h"
#include "paint/combine_dialog.h"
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

static void change_size(PictureWindow& window, const PictureCommand& command)
{
    constexpr int command_smooth = 454, command_bicubic = 455;
    const PalettePause pause;
    change_all(window, [number = command.number](const Dib& dib) -> std::optional<Dib> {
        const auto size = pic_ask_size(g_hwnd_paint_frame, number, {dib.width(), dib.height()});
        if (!size)
            return std::nullopt;
        const WaitCursor wait;
        const Scaling scaling = number == command_smooth    ? Scaling::smooth
                                : number == command_bicubic ? Scaling::bicubic
                                                            : Scaling::exact;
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
    {70, "Kopieren_in_Zwischenablage.htm", copy_to_clipboard},
    {100, "Speichern_unter.htm", save_copy},
    {40032, "Rückgängig.htm", step_back},

    {40019, "Malen.htm", choose_tool, {}, PaintTool::points},
    {40020, "Malen.htm", choose_tool, {}, PaintTool::line},
    {40021, "Malen.htm", choose_tool, {}, PaintTool::rectangle},
    {40022, "Malen.htm", choose_tool, {}, PaintTool::ellipse},
    {458, "Malen.htm", choose_tool, {}, PaintTool::pipette},
    {208, "Malen.htm", choose_own_color},
    {196, "Freigeben.htm", release_selection},
    {40017, "Beschneiden.htm", cut_to_selection},

    {310, "Zoom.htm", zoom},
    {456, "Lupe.htm", magnify},

    {80, "Drehen_-_Show.htm", rotate},
    {140, "Umdrehen.htm", flip},
    {150, "Spiegeln.htm", mirror},
    {329, "Größe_ändern_-_Show.htm", change_size},
    {454, "Größe_ändern_-_Show.htm", change_size},
    {455, "Größe_ändern_-_Show.htm", change_size},
    {40030, "Schrägstellen.htm", ask_for_effect, Effect::shear},
    {468, "Effekte.htm", ask_for_effect, Effect::mosaic},
    {465, "Effekte.htm", ask_for_effect, Effect::posterize},
    {467, "Effekte.htm", ask_for_effect, Effect::oil_paint},
    {470, "Effekte.htm", ask_for_effect, Effect::median},
    {471, "Effekte.htm", ask_for_effect, Effect::average},
    {472, "Effekte.htm", ask_for_effect, Effect::hue},
    {473, "Effekte.htm", ask_for_effect, Effect::sharpen},
    {486, "Effekte.htm", ask_for_effect, Effect::halftone},
    {463, "Effekte.htm", combine},
    {489, "Filter.htm", ask_for_effect, Effect::filter},

    {220, "Farbauflösung.htm", change_colors},
    {40016, "Grau.htm", apply_effect, Effect::grey},
    {350, "Invertieren.htm", apply_effect, Effect::invert},
    {330, "Helligkeit.htm", ask_for_effect, Effect::brightness},
    {340, "Kontrast.htm", ask_for_effect, Effect::contrast},
    {475, "Effekte.htm", ask_for_effect, Effect::histogram_contrast},
    {40029, "Solarize.htm", ask_for_effect, Effect::solarize},
    {474, "Saturation.htm", ask_for_effect, Effect::saturation},
    {484, "Gamma.htm", ask_for_effect, Effect::gamma},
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
