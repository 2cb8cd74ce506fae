#include "app/commands.h"

#include "app/change_commands.h"
#include "app/command_steps.h"
#include "app/drawing_commands.h"
#include "app/font_boxes.h"
#include "app/picture_editing.h"
#include "app/surface_commands.h"
#include "app/text_commands.h"
#include "canvas/size_dialogs.h"
#include "canvas/stretch_dialog.h"
#include "canvas/work_areas.h"
#include "format_dialogs/format_change_dialog.h"
#include "format_dialogs/own_format_edit_dialog.h"
#include "geometry/aligning.h"
#include "geometry/matching_size.h"
#include "picture/picture_element.h"
#include "picture_dialogs/transparency_dialog.h"
#include "print/not_printed_dialog.h"
#include "strings_main.h"
#include "text_dialogs/arc_dialog.h"
#include "text_dialogs/char_color_dialog.h"
#include "text_dialogs/selection_color.h"
#include "text_dialogs/shape_dialog.h"
#include "text_dialogs/text_sheet.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

static void change_color(int) { app_choose_look(CommandDialog::typing, color_change_selected); }

// The label is stored with its changed sheet at once.
static void change_own_format(int)
{
    const bool changed = [] {
        const CommandDialog dialog;
        return fmt_show_own_format_edit_dialog(g_hwnd_main);
    }();
    if (changed)
        app_save_changes();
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

static bool has_font(const ElementRecord& element) { return element.has_font(); }
static bool is_text(const ElementRecord& element) { return element.is_text(); }
static bool is_text_or_box(const ElementRecord& element)
{
    return app_is_plain_text(element) || element.kind == ElementKind::text_box;
}
template <SeenAxis axis>
static bool can_stretch(const ElementRecord& element)
{
    return geo_can_stretch(g_open.view, element, axis);
}
static bool is_beyond_label(const ElementRecord& element) { return element.has_state(state_may_leave_label); }
static bool is_kept_in_place(const ElementRecord& element) { return element.has_state(state_kept_in_place); }

static constexpr int no_text = txt::bitte_markieren_sie_mindestens_einen_32891,
                     no_element = txt::bitte_markieren_sie_mindestens_ein_32882,
                     not_one = txt::bitte_waehlen_sie_ein_element_aus_mit_2952;
static constexpr Needed colored_elements = {0, 0, INT_MAX, color_can_be_changed},
                        sized_elements = or_typed_text({no_element, 1, INT_MAX, app_takes_size, true}),
                        placed_elements = or_typed_text({no_element, 1, INT_MAX, allows<refuses_place>, true}),
                        maximized_element = {not_one, 1, 1, geo_can_be_maximized},
                        stretched_element = {not_one, 1, 1, has_trait<trait_stretches>},
                        stretched_across = {not_one, 1, INT_MAX, can_stretch<SeenAxis::horizontal>, true},
                        stretched_down = {not_one, 1, INT_MAX, can_stretch<SeenAxis::vertical>, true},
                        elements_beyond_label = {txt::bitte_markieren_sie_ein_element, 1, INT_MAX, is_beyond_label,
                                                 true},
                        kept_elements = {not_one, 1, INT_MAX, is_kept_in_place, true},
                        texts_and_boxes_if_any = {0, 0, INT_MAX, is_text_or_box, true},
                        texts_if_any = {0, 0, INT_MAX, has_font, true},
                        lines_if_any = {0, 0, INT_MAX, has_trait<trait_drawn>, true},
                        bold_texts_if_any = {0, 0, INT_MAX, is_text, true},
                        texts_with_colors = or_typed_text({no_text, 1, INT_MAX, text_can_have_char_colors, true}),
                        bent_text = or_typed_text({txt::bitte_markieren_sie_nur_einen_text, 1, 1, text_can_be_bent}),
                        two_texts = {txt::bitte_markieren_sie_mindestens_zwei_2970, 2, INT_MAX, app_is_plain_text},
                        shaped_text = or_typed_text({not_one, 1, 1, has_trait<trait_becomes_shape>}),
                        pictures = {txt::bitte_markieren_sie_ein_element, 1, INT_MAX, pic_is_image, true},
                        edited_picture = {txt::bitte_markieren_sie_ein_element, 1, 1, app_can_be_edited},
                        cropped_picture = {txt::bitte_markieren_sie_mindestens_ein_32936, 1, 1, app_can_be_cropped};

static constexpr Command commands[] = {
    {command_color, "Farbe_ändern.htm", "IM0601.SCM", change_color, &colored_elements},
    {command_size, "Größe_ändern.htm", "IM0602.SCM", opens<pic_show_size_dialog>, &sized_elements},
    {command_same_size, "Gleiche_Größe.htm", "IM060903.SCM", app_make_same_size, &two_elements},
    {command_same_height, "Gleiche_Höhe.htm", "IM060904.SCM", app_make_same_size, &two_elements},
    {command_same_width, "Gleiche_Breite.htm", "IM060905.SCM", app_make_same_size, &two_elements},
    {command_stretch_by_dialog, "Grafik_zoomen_über_Dialogbox.htm", "IM060902.SCM", opens<text_show_zoom_dialog>,
     &stretched_element},
    {command_maximize, "Grafik_vollflächig_auf_den_Aufkleber_zoomen.htm", "IM060901.SCM", app_maximize,
     &maximized_element},
    {command_stretch_up_and_down, "VariableElement_maximale_Hhe.htm", "IM060203.SCM", app_stretch, &stretched_down},
    {command_stretch_to_both_sides, "VariableElement_maximale_Breite.htm", "IM060204.SCM", app_stretch,
     &stretched_across},
    {command_stretch_down, "Grafik_zum_unteren_Rand_des_Aufklebers_zoomen.htm", "IT0604.SCM", app_stretch,
     &stretched_down},
    {command_stretch_right, "Grafik_zum_rechten_Rand_des_Aufklebers_zooemn.htm", "IT0602.SCM", app_stretch,
     &stretched_across},
    {command_stretch_left, "Grafik_zum_linken_Rand_des_Aufklebers_zoomen.htm", "IT0601.SCM", app_stretch,
     &stretched_across},
    {command_stretch_up, "Grafik_zum_oberen_Rand_des_Aufklebers_zoomen.htm", "IT0603.SCM", app_stretch,
     &stretched_down},
    {command_place, "platzieren.htm", "IM0610.SCM", app_show_placement, &placed_elements},
    {command_edit_help_lines, "Hilfslinien_bearbeiten.htm", "IM0603.SCM", app_edit_help_lines},
    {command_font, "Text_Schriftart_ändern.htm", "IM0604.SCM", app_show_text_sheet, &texts_if_any},
    {command_choose_printed, "nicht_drucken.htm", "IM0605.SCM", opens<prt_show_no_print_dialog>, &one_element},
    {command_may_leave_label, "VariableBild_ausserhalb.htm", "IM0612.SCM", app_let_leave_label, &one_element},
    {command_keep_on_label, "VariableBild_innerhalb.htm", "IM0613.SCM", app_let_leave_label, &elements_beyond_label},
    {command_change_format, "Aktuelles_Format_wechseln.htm", "IM060601.SCM", change_format},
    same_command(command_change_format_afresh, command_choose_format),
    {command_enlarge_work_surface, "Arbeitsfläche_vergrößern.htm", "IM060604.SCM",
     opens<canvas_show_enlarge_work_surface_dialog>},
    {command_text, "Texteingabe.htm", "IM060701.SCM", app_show_text_sheet, &texts_and_boxes_if_any},
    {command_text_attributes, "Textattribute.htm", "IM060702.SCM", app_show_text_sheet, &plain_texts, 0, 0,
     "Text_immer_mittig.htm"},
    same_command(command_delete_text, command_delete),
    {command_text_spacing, "Abstand_der_Buchstaben.htm", "IM060704.SCM", app_show_text_sheet, &plain_texts},
    {command_character_color, "Zeichenfarbe.htm", "IM0616.SCM", opens<text_show_char_color_dialog>, &texts_with_colors},
    {command_text_arc, "Textbogen_erstellen.htm", "IM060705.SCM", app_bend_text, &bent_text},
    {command_text_shape, "Textform_erstellen.htm", "IM060706.SCM", opens<text_show_text_shape_dialog>, &shaped_text},
    {command_join_text_with_line, "Text_mit_Freihandlinie_verbinden.htm", "IM060708.SCM", app_join_text_with_line},
    {command_split_text, "Text_trenne.htm", "IM060709.SCM", app_split_text, nullptr, needs_elements},
    {command_join_texts, "Text_zusammensetzen.htm", "IM060710.SCM", app_join_texts, &two_texts},
    {command_movable, "VariableDialogbox___Schriftart_Attribute.htm", "IM0615.SCM", app_keep_in_place, &kept_elements},
    {command_keep_in_place, "VariableDialogbox___Schriftart_Attribute.htm", "IM0614.SCM", app_keep_in_place,
     &an_element},
    {command_change_picture, "Die_Grafikbearbeitung.htm", "IM060801.SCM", app_edit_picture, &edited_picture},
    {command_cut_out_picture, "Grafik_freistellen.htm", "IM060802.SCM", app_cut_out_picture},
    {command_crop_picture, "VariableBild_Beschneiden.htm", "IM0611.SCM", app_crop_picture, &cropped_picture},
    {command_transparent_color, "Grafik_Farbe_transparent_schalten.htm", "IM060803.SCM",
     opens<pic_show_transparent_dialog>, &pictures},
    same_command(command_same_size_too, command_same_size),
    {command_font_dialog, "Text_Schriftart_ändern.htm", "IM0604.SCM",
     opens<text_show_font_dialog, CommandDialog::typing>, &texts_if_any},
    {command_bold, "Die_Symbolleiste.htm", "IS0012.SCM", switch_bold, &bold_texts_if_any},
    {command_line_width, "Linienstärke.htm", "IT0302.SCM", app_change_line_width, &lines_if_any},
    {command_change_own_format, "Eigenes_Format_nachträglich_ändern.htm", "IM060602.SCM", change_own_format},
    {command_to_folder_help_line, "Text_zur_Ordnerhilfslinie.htm", "IM050401.SCM", app_show_position, &an_element},
    same_command(command_to_folder_help_line_2, command_to_folder_help_line),
    same_command(command_to_folder_help_line_3, command_to_folder_help_line),
    same_command(command_to_folder_help_line_4, command_to_folder_help_line),
};
const std::span<const Command> change_commands = commands;
