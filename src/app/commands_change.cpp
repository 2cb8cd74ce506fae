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
    const CommandDialog dialog;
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
    {492, "Farbe_ändern.htm", "IM0601.SCM", change_color},
    {980, "Größe_ändern.htm", "IM0602.SCM", app_show_size},
    {791, "Gleiche_Größe.htm", "IM060903.SCM", app_make_same_size},
    {236, "Gleiche_Höhe.htm", "IM060904.SCM", app_make_same_size},
    {274, "Gleiche_Breite.htm", "IM060905.SCM", app_make_same_size},
    {238, "Grafik_zoomen_über_Dialogbox.htm", "IM060902.SCM", app_stretch_by_dialog, by_all | needs_elements},
    {224, "Grafik_vollflächig_auf_den_Aufkleber_zoomen.htm", "IM060901.SCM", app_maximize, by_all | needs_elements},
    {252, "VariableElement_maximale_Hhe.htm", "IM060203.SCM", app_stretch, by_page | by_movie},
    {225, "VariableElement_maximale_Breite.htm", "IM060204.SCM", app_stretch, by_page | by_movie},
    {325, "platzieren.htm", "IM0610.SCM", app_show_placement},
    {268, "Hilfslinien_bearbeiten.htm", "IM0603.SCM", app_edit_help_lines},
    {920, "Text_Schriftart_ändern.htm", "IM0604.SCM", app_show_text_sheet},
    {629, "nicht_drucken.htm", "IM0605.SCM", app_choose_printed},
    {343, "VariableBild_ausserhalb.htm", "IM0612.SCM", app_let_leave_label, by_page | by_movie},
    {344, "VariableBild_innerhalb.htm", "IM0613.SCM", app_let_leave_label, by_page | by_movie},
    {622, "Aktuelles_Format_wechseln.htm", "IM060601.SCM", change_format},
    {503, "Formatauswahl.htm", "IM010101.SCM", nullptr, by_all, 260},
    {211, "Arbeitsfläche_vergrößern.htm", "IM060604.SCM", app_enlarge_work_surface},
    {251, "Texteingabe.htm", "IM060701.SCM", app_show_text_sheet},
    {318, "Textattribute.htm", "IM060702.SCM", app_show_text_sheet, by_all, 0, "Text_immer_mittig.htm"},
    {567, "Text_löschen.htm", "IM060703.SCM", nullptr, by_all, 315},
    {507, "Abstand_der_Buchstaben.htm", "IM060704.SCM", app_show_text_sheet},
    {651, "Zeichenfarbe.htm", "IM0616.SCM", app_color_characters},
    {12346, "Textbogen_erstellen.htm", "IM060705.SCM", app_bend_text},
    {246, "Textform_erstellen.htm", "IM060706.SCM", app_shape_text},
    {229, "Text_mit_Freihandlinie_verbinden.htm", "IM060708.SCM", app_join_text_with_line},
    {440, "Text_trenne.htm", "IM060709.SCM", app_split_text, by_all | needs_elements},
    {570, "Text_zusammensetzen.htm", "IM060710.SCM", app_join_texts, by_all | needs_elements},
    {322, "VariableDialogbox___Schriftart_Attribute.htm", "IM0615.SCM", app_keep_in_place, by_page | by_movie},
    {321, "VariableDialogbox___Schriftart_Attribute.htm", "IM0614.SCM", app_keep_in_place, by_page | by_movie},
    {341, "Die_Grafikbearbeitung.htm", "IM060801.SCM", app_edit_picture},
    {157, "Grafik_freistellen.htm", "IM060802.SCM", app_cut_out_picture},
    {342, "VariableBild_Beschneiden.htm", "IM0611.SCM", app_crop_picture, by_page | by_movie},
    {272, "Grafik_Farbe_transparent_schalten.htm", "IM060803.SCM", make_color_transparent},
    {792, "Gleiche_Größe.htm", "IM060903.SCM", nullptr, by_all, 791},
    {223, "Text_Schriftart_ändern.htm", "IM0604.SCM", app_show_font_dialog},
    {362, "Die_Symbolleiste.htm", "IS0012.SCM", switch_bold},
    {197, "Linienstärke.htm", "IT0302.SCM", app_change_line_width},
    {247, "Eigenes_Format_nachträglich_ändern.htm", "IM060602.SCM", change_own_format},
    {499, "Text_zur_Ordnerhilfslinie.htm", "IM050401.SCM", app_show_position},
    {541, "Text_zur_Ordnerhilfslinie.htm", "IM050401.SCM", app_show_position},
    {542, "Text_zur_Ordnerhilfslinie.htm", "IM050401.SCM", app_show_position},
    {543, "Text_zur_Ordnerhilfslinie.htm", "IM050401.SCM", app_show_position},
};
const std::span<const Command> change_commands = commands;
