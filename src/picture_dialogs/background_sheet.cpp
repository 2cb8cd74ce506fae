#include "picture_dialogs/background_sheet.h"

#include <commctrl.h>

#include <algorithm>

#include "canvas/label_change.h"
#include "geometry/orientation.h"
#include "picture/color_fields.h"
#include "picture/color_sheet.h"
#include "picture/picture_loading.h"
#include "picture/picture_preview.h"
#include "picture_dialogs/gradient_fields.h"
#include "picture_dialogs/picture_open_dialog.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/controls/picture.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/property_sheet.h"

constexpr auto color_controls =
    std::to_array<DialogControl>({{id_color_button, txt::farbe_auswaehlen_32235, "BT_PALETTE"},
                                  {id_to_button, txt::farbe_auswaehlen_32235, "BT_PALETTE"}});
constexpr DialogLook color_look = {.position_key = "Dialog",
                                   .banner = txt::hintergrund_2190,
                                   .help_page = "Farbe_als_Hintergrund.htm",
                                   .movie = "IM040201.SCM",
                                   .controls = color_controls};

constexpr DialogLook picture_look = {.position_key = "Dialog",
                                     .banner = txt::hintergrund_2190,
                                     .help_page = "Grafik_als_Hintergrund.htm",
                                     .movie = "IM040201.SCM"};

static LabelBackground& background() { return g_open.document.background; }

// The colours as the page calls them; those of a gradient that runs the other way are stored exchanged.
struct BackgroundSheet {
    COLORREF from, to;
    int direction = 0;  // button pressed last
};

static void show_common(HWND page)
{
    ui_enable(page, id_background_none, background().kind != LabelBackground::none);
    ui_set_checked(page, id_background_printed, background().printed);
}

static bool change_common(HWND page, int control)
{
    LabelChange change;
    if (control == id_background_printed) {
        background().printed = ui_is_checked(page, control);
    } else if (control == id_background_none) {
        const bool printed = background().printed;
        background() = {};
        background().printed = printed;
    } else {
        return false;
    }
    change.keep();
    return true;
}

static void show_colors(HWND page)
{
    const BackgroundSheet& sheet = dialog_record<BackgroundSheet>(page);
    const bool has_gradient = background().kind == LabelBackground::gradient;
    ui_set_checked(page, id_gradient, has_gradient);
    color_show_swatch(page, id_background_color, sheet.from);
    gradient_show_fields(page, has_gradient,
                         {sheet.from, sheet.to, gradient_direction(sheet.direction), sheet.direction});
    show_common(page);
}

static void use_colors(HWND page)
{
    const BackgroundSheet& sheet = dialog_record<BackgroundSheet>(page);
    const bool has_gradient = ui_is_checked(page, id_gradient);
    LabelChange change;
    LabelBackground& changed = background();
    changed.kind = has_gradient ? LabelBackground::gradient : LabelBackground::colour;
    changed.color = sheet.from, changed.second_color = sheet.to;
    if (has_gradient && runs_other_way(sheet.direction))
        std::swap(changed.color, changed.second_color);
    changed.gradient_dir = gradient_direction(sheet.direction);
    changed.bitmap = {};
    changed.picture_file.clear();
    changed.angle = 0;
    geo_place_rotated(g_open.scene(), changed);
    change.keep();
}

static void choose_color(HWND page, COLORREF& color)
{
    const COLORREF color_before = color;
    const auto show = [&](COLORREF chosen) {
        color = chosen;
        use_colors(page);
        show_colors(page);
    };
    LabelChange change;
    if (const auto chosen = color_show_color_sheet(GetParent(page), color_before, show)) {
        show(*chosen);
        change.keep();
    } else {
        color = color_before;
    }
}

static void on_color_command(HWND page, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    BackgroundSheet& sheet = dialog_record<BackgroundSheet>(page);
    const int direction = control - id_first_direction;
    if (control == id_color_button)
        choose_color(page, sheet.from);
    else if (control == id_to_button)
        choose_color(page, sheet.to);
    else if (control == id_gradient)
        sheet.to = gradient_other_end(sheet.from, sheet.to), use_colors(page);
    else if (direction >= 0 && direction < direction_count)
        sheet.direction = direction, use_colors(page);
    else if (!change_common(page, control))
        return;
    show_colors(page);
}

static void show_picture(HWND page)
{
    pic_show_preview(GetDlgItem(page, id_preview), background().bitmap);
    ui_enable(page, id_choose_picture, g_open.document.current_part < 0);  // parts have no background of their own
    show_common(page);
}

static void choose_picture(HWND page)
{
    const auto choice = pic_choose_picture_file(GetParent(page));
    std::string path = choice ? choice->path : "";
    const Dib picture = choice ? pic_load_file_dib(path) : Dib();
    if (!picture)
        return;
    LabelChange change;
    background().kind = LabelBackground::picture;
    background().picture_file = path;
    background().bitmap = picture;
    background().angle = 0;
    geo_place_rotated(g_open.scene(), background());
    change.keep();
}

static void on_picture_command(HWND page, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    if (control == id_choose_picture)
        choose_picture(page);
    else if (!change_common(page, control))
        return;
    show_picture(page);
}

void pic_show_background_sheet(HWND owner, BackgroundPage first_page)
{
    constexpr SheetPage pages[] = {
        {"BACK_FARBE", txt::farbe_32959,
         dialog_procedure<color_look, nothing_to_set_up, on_color_command, load_when_shown<show_colors>>},
        {"BACK_BILD", txt::grafik_32960,
         dialog_procedure<picture_look, nothing_to_set_up, on_picture_command, load_when_shown<show_picture>>}};
    const LabelBackground seen = geo_as_seen(g_open.scene(), background());
    BackgroundSheet sheet = {seen.color, seen.second_color, gradient_button(seen.gradient_dir)};
    LabelChange change;
    run_sheet(owner, txt::hintergrund_1200, pages, static_cast<int>(first_page), false, &sheet);
    const LabelBackground before = change.before().background;
    change.keep();
    const auto is_filled = [](const LabelPosition& label) { return !label.elements.empty(); };
    if (before.kind != LabelBackground::none && background().kind != LabelBackground::none && background() != before &&
        g_open.document.current_part < 0 && std::ranges::count_if(g_open.document.labels, is_filled) > 1)
        ui_message(owner, txt::hintergrund_gilt_fuer_alle);
}
