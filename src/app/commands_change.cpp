#include "app/commands.h"

#include "app/change_commands.h"
#include "app/command_steps.h"
#include "app/drawing_commands.h"
#include "app/font_boxes.h"
#include "app/main_frame.h"
#include "app/picture_editing.h"
#include "app/surface_commands.h"
#include "app/text_commands.h"
#include "format_dialogs/format_change_dialog.h"
#include "format_dialogs/own_format_edit_dialog.h"
#include "picture_dialogs/transparency_dialog.h"
#include "text_dialogs/selection_color.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

static void change_color(int)
{
    const CommandDialog dialog(CommandDialog::typing);
    color_change_selected();
}

static void make_color_transparent(int)
{
    if (!app_something_selected() || !app_select_suitable([](const ElementRecord& e) { return e.has_picture(); }))
        return;
    const CommandDialog dialog;
    pic_show_transparent_dialog(g_hwnd_main);
}

// The label is stored with its changed sheet at once.
static void change_own_format(int)
{
    const bool changed = [] {
        const CommandDialog dialog;
        return fmt_show_own_format_edit_dialog(g_hwnd_main);
    }();
    if (changed)
        ui_run_command(command_save);
}

static void change_format(int)
{
    const bool changed = [] {
        const CommandDialog dialog;
        return fmt_show_change_format_dialog(g_hwnd_main);
    }();
    if (changed)
        ui_run_command(g_open.sheet_view ? command_full_size : command_whole_label);
}

static void switch_bold(int) { tb_switch_bold(); }

static constexpr Command commands[] = {
    {command_color, "Farbe_ändern.htm", "IM0601.SCM", change_color},
    {command_size, "Größe_ändern.htm", "IM0602.SCM", app_show_size},
    {command_same_size, "Gleiche_Größe.htm", "IM060903.SCM", app_make_same_size},
    {command_same_height, "Gleiche_Höhe.htm", "IM060904.SCM", app_make_same_size},
    {command_same_width, "Gleiche_Breite.htm", "IM060905.SCM", app_make_same_size},
    {command_stretch_by_dialog, "Grafik_zoomen_über_Dialogbox.htm", "IM060902.SCM", app_stretch_by_dialog,
     by_all | needs_elements},
    {command_maximize, "Grafik_vollflächig_auf_den_Aufkleber_zoomen.htm", "IM060901.SCM", app_maximize,
     by_all | needs_elements},
    {command_stretch_up_and_down, "VariableElement_maximale_Hhe.htm", "IM060203.SCM", app_stretch, by_page | by_movie},
    {command_stretch_to_both_sides, "VariableElement_maximale_Breite.htm", "IM060204.SCM", app_stretch,
     by_page | by_movie},
    {command_place, "platzieren.htm", "IM0610.SCM", app_show_placement},
    {command_edit_help_lines, "Hilfslinien_bearbeiten.htm", "IM0603.SCM", app_edit_help_lines},
    {command_font, "Text_Schriftart_ändern.htm", "IM0604.SCM", app_show_text_sheet},
    {command_choose_printed, "nicht_drucken.htm", "IM0605.SCM", app_choose_printed},
    {command_may_leave_label, "VariableBild_ausserhalb.htm", "IM0612.SCM", app_let_leave_label, by_page | by_movie},
    {command_keep_on_label, "VariableBild_innerhalb.htm", "IM0613.SCM", app_let_leave_label, by_page | by_movie},
    {command_change_format, "Aktuelles_Format_wechseln.htm", "IM060601.SCM", change_format},
    same_command(command_change_format_afresh, command_choose_format),
    {command_enlarge_work_surface, "Arbeitsfläche_vergrößern.htm", "IM060604.SCM", app_enlarge_work_surface},
    {command_text, "Texteingabe.htm", "IM060701.SCM", app_show_text_sheet},
    {command_text_attributes, "Textattribute.htm", "IM060702.SCM", app_show_text_sheet, by_all, 0,
     "Text_immer_mittig.htm"},
    same_command(command_delete_text, command_delete),
    {command_text_spacing, "Abstand_der_Buchstaben.htm", "IM060704.SCM", app_show_text_sheet},
    {command_character_color, "Zeichenfarbe.htm", "IM0616.SCM", app_color_characters},
    {command_text_arc, "Textbogen_erstellen.htm", "IM060705.SCM", app_bend_text},
    {command_text_shape, "Textform_erstellen.htm", "IM060706.SCM", app_shape_text},
    {command_join_text_with_line, "Text_mit_Freihandlinie_verbinden.htm", "IM060708.SCM", app_join_text_with_line},
    {command_split_text, "Text_trenne.htm", "IM060709.SCM", app_split_text, by_all | needs_elements},
    {command_join_texts, "Text_zusammensetzen.htm", "IM060710.SCM", app_join_texts, by_all | needs_elements},
    {command_movable, "VariableDialogbox___Schriftart_Attribute.htm", "IM0615.SCM", app_keep_in_place,
     by_page | by_movie},
    {command_keep_in_place, "VariableDialogbox___Schriftart_Attribute.htm", "IM0614.SCM", app_keep_in_place,
     by_page | by_movie},
    {command_change_picture, "Die_Grafikbearbeitung.htm", "IM060801.SCM", app_edit_picture},
    {command_cut_out_picture, "Grafik_freistellen.htm", "IM060802.SCM", app_cut_out_picture},
    {command_crop_picture, "VariableBild_Beschneiden.htm", "IM0611.SCM", app_crop_picture, by_page | by_movie},
    {command_transparent_color, "Grafik_Farbe_transparent_schalten.htm", "IM060803.SCM", make_color_transparent},
    same_command(command_same_size_too, command_same_size),
    {command_font_dialog, "Text_Schriftart_ändern.htm", "IM0604.SCM", app_show_font_dialog},
    {command_bold, "Die_Symbolleiste.htm", "IS0012.SCM", switch_bold},
    {command_line_width, "Linienstärke.htm", "IT0302.SCM", app_change_line_width},
    {command_change_own_format, "Eigenes_Format_nachträglich_ändern.htm", "IM060602.SCM", change_own_format},
    {command_to_folder_help_line, "Text_zur_Ordnerhilfslinie.htm", "IM050401.SCM", app_show_position},
    {command_to_folder_help_line_2, "Text_zur_Ordnerhilfslinie.htm", "IM050401.SCM", app_show_position},
    {command_to_folder_help_line_3, "Text_zur_Ordnerhilfslinie.htm", "IM050401.SCM", app_show_position},
    {command_to_folder_help_line_4, "Text_zur_Ordnerhilfslinie.htm", "IM050401.SCM", app_show_position},
};
const std::span<const Command> change_commands = commands;
