#include "paint/transform_dialogs.h"
#include "strings_main.h"
#include "ui/controls/paint_dialogs.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

template <class Value>
struct Choice {
    int button;
    Value value;
};
constexpr Choice<int> depths[] = {{id_depth_1, 1},   {id_depth_4, 4},   {id_depth_8, 8},
                                  {id_depth_16, 16}, {id_depth_24, 24}, {id_depth_32, 32}};
constexpr Choice<ColorTable> tables[] = {{id_fixed_table, ColorTable::fixed},
                                         {id_best_table, ColorTable::best},
                                         {id_identical_table, ColorTable::identical}};
constexpr Choice<Dithering> ditherings[] = {
    {id_no_dithering, Dithering::none}, {id_floyd_steinberg, Dithering::floyd_steinberg},
    {id_stucki, Dithering::stucki},     {id_burkes, Dithering::burkes},
    {id_sierra, Dithering::sierra},     {id_stevenson_arce, Dithering::stevenson_arce},
    {id_jarvis, Dithering::jarvis},     {id_ordered, Dithering::ordered}};

template <class Value, size_t count>
static void show_choice(HWND dialog, const Choice<Value> (&choices)[count], Value value)
{
    for (const auto& choice : choices)
        ui_set_checked(dialog, choice.button, choice.value == value);
}

template <class Value, size_t count>
static Value chosen(HWND dialog, const Choice<Value> (&choices)[count])
{
    for (const auto& choice : choices)
        if (ui_is_checked(dialog, choice.button))
            return choice.value;
    return choices[0].value;
}

static void enable_choices(HWND dialog)
{
    const bool has_table = chosen(dialog, depths) <= 8;
    for (int group : {id_ditherings, id_resolution_tables})
        ui_enable(dialog, group, has_table);
    for (const auto& choice : tables)
        ui_enable(dialog, choice.button, has_table);
    for (const auto& choice : ditherings)
        ui_enable(dialog, choice.button, has_table);
    ui_enable(dialog, id_orders, !has_table);
    ui_enable(dialog, id_blue_first, !has_table);
    ui_enable(dialog, id_red_first, false);  // pictures are held in one order only
}

constexpr DialogLook look = {.title = txt::farbaufloesung, .help_page = "Farbauflösung.htm"};

static void set_up(HWND dialog)
{
    const auto& record = dialog_record<ColorResolution>(dialog);
    show_choice(dialog, depths, record.bits_per_pixel);
    show_choice(dialog, tables, record.table);
    show_choice(dialog, ditherings, record.dithering);
    ui_set_checked(dialog, id_blue_first, true);
    enable_choices(dialog);
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDOK)
        dialog_record<ColorResolution>(dialog) = {chosen(dialog, depths), chosen(dialog, tables),
                                                  chosen(dialog, ditherings)};
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
    else
        enable_choices(dialog);
}

std::optional<ColorResolution> pic_ask_color_resolution(HWND owner, int bits_per_pixel)
{
    ColorResolution resolution = {bits_per_pixel};
    const bool chosen =
        run_dialog(owner, "PICTURE_COLORS", dialog_procedure<look, set_up, on_command>, &resolution) == IDOK;
    return chosen ? std::optional(resolution) : std::nullopt;
}
