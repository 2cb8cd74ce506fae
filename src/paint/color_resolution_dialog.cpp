#include "paint/transform_dialogs.h"
#include "strings_main.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr int id_depths = 133, id_ditherings = 134, id_tables = 165, id_orders = 166;
constexpr int id_blue_first = 130, id_red_first = 131;
template <class Value>
struct Choice {
    int button;
    Value value;
};
constexpr Choice<int> depths[] = {{121, 1}, {122, 4}, {123, 8}, {124, 16}, {125, 24}, {126, 32}};
constexpr Choice<ColorTable> tables[] = {
    {129, ColorTable::fixed}, {127, ColorTable::best}, {132, ColorTable::identical}};
constexpr Choice<Dithering> ditherings[] = {
    {135, Dithering::none},   {136, Dithering::floyd_steinberg}, {138, Dithering::stucki}, {137, Dithering::burkes},
    {139, Dithering::sierra}, {140, Dithering::stevenson_arce},  {141, Dithering::jarvis}, {142, Dithering::ordered}};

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
    for (int group : {id_ditherings, id_tables})
        ui_enable(dialog, group, has_table);
    for (const auto& choice : tables)
        ui_enable(dialog, choice.button, has_table);
    for (const auto& choice : ditherings)
        ui_enable(dialog, choice.button, has_table);
    ui_enable(dialog, id_orders, !has_table);
    ui_enable(dialog, id_blue_first, !has_table);
    ui_enable(dialog, id_red_first, false);  // pictures are held in one order only
}

constexpr DialogControl controls[] = {{id_depths, txt::bits_pro_pixel},        {id_ditherings, txt::dithering_methode},
                                      {ditherings[0].button, txt::keine_1386}, {id_tables, txt::palette},
                                      {tables[0].button, txt::fixiert},        {tables[1].button, txt::optimiert},
                                      {tables[2].button, txt::identisch},      {id_orders, txt::farbfolge},
                                      {id_blue_first, txt::blau_gruen_rot},    {id_red_first, txt::rot_gruen_blau}};
constexpr DialogLook look = {.title = txt::farbaufloesung, .help_page = "Farbauflösung.htm", .controls = controls};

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
