#include "app/commands.h"

#include "app/command_steps.h"
#include "app/drawing_commands.h"
#include "app/picture_editing.h"
#include "picture/picture_element.h"
#include "picture_dialogs/transparency_dialog.h"
#include "strings_main.h"
#include "text_dialogs/selection_color.h"
#include "ui/command_numbers.h"

// Lines, shapes and their colours, and what is changed in a picture

static void change_color(int) { app_choose_look(CommandDialog::typing, color_change_selected); }

static constexpr Needed colored_elements = {0, 0, INT_MAX, color_can_be_changed},
                        lines_if_any = {0, 0, INT_MAX, has_trait<trait_drawn>, true},
                        pictures = {txt::bitte_markieren_sie_ein_element, 1, INT_MAX, pic_is_image, true},
                        edited_picture = {txt::bitte_markieren_sie_ein_element, 1, 1, app_can_be_edited},
                        cropped_picture = {txt::bitte_markieren_sie_mindestens_ein_32936, 1, 1, app_can_be_cropped};

static constexpr Command commands[] = {
    {command_lines, "Linie.htm", "IM040301.SCM", app_show_line_sheet},
    {command_lines_of_tool_window, "Linie.htm", "IM040301.SCM", app_show_line_sheet},
    {command_polygon, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_draw_freehand, "Grafik_Freihand_zeichnen.htm", "IM040302.SCM", app_draw_form},
    {command_draw_line, "Linie.htm", "IM040301.SCM", app_draw_form},
    {command_draw_ellipse, "Kreis.htm", "IM040301.SCM", app_draw_form},
    {command_draw_rectangle, "Rechteck.htm", "IM040301.SCM", app_draw_form},
    {command_circle, "Linie.htm", "IM040301.SCM", app_show_line_sheet},
    {command_rectangle, "Linie.htm", "IM040301.SCM", app_show_line_sheet},
    {command_rounded_rectangle, "Linie.htm", "IM040301.SCM", app_show_line_sheet},
    {command_ellipse, "Linie.htm", "IM040301.SCM", app_show_line_sheet},
    {command_square, "Linie.htm", "IM040301.SCM", app_show_line_sheet},
    {command_triangle, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_quadrangle, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_hexagon, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_arrow_left, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_arrow_right, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_arrow_down, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_arrow_up, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_star_4, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_star_5, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_star_6, "Polygone.htm", "IM040303.SCM", app_show_line_sheet},
    {command_color, "Farbe_ändern.htm", "IM0601.SCM", change_color, &colored_elements},
    {command_line_width, "Linienstärke.htm", "IT0302.SCM", app_change_line_width, &lines_if_any},
    {command_change_picture, "Die_Grafikbearbeitung.htm", "IM060801.SCM", app_edit_picture, &edited_picture},
    {command_cut_out_picture, "Grafik_freistellen.htm", "IM060802.SCM", app_cut_out_picture},
    {command_crop_picture, "VariableBild_Beschneiden.htm", "IM0611.SCM", app_crop_picture, &cropped_picture},
    {command_transparent_color, "Grafik_Farbe_transparent_schalten.htm", "IM060803.SCM",
     opens<pic_show_transparent_dialog>, &pictures},
};
const std::span<const Command> object_commands = commands;
