#include "app/tool_window_set.h"

#include "paint/command_numbers.h"
#include "strings_main.h"
#include "ui/command_numbers.h"

static constexpr int turning[] = {command_turn_by_angle, command_turn_about_centre, command_turn_about_near_corner,
                                  command_turn_about_far_corner, command_mirror};
static constexpr int aligning[] = {
    command_align_left,       command_align_right,     command_align_top,         command_align_bottom,
    command_centre_down,      command_centre_across,   command_centre_block_down, command_centre_block_across,
    command_spacing_of_lines, command_spacing_between, command_to_back,           command_to_front};
static constexpr int sizes[] = {command_maximize,      command_stretch_left, command_stretch_up,
                                command_stretch_right, command_stretch_down, command_stretch_by_dialog,
                                command_size,          command_same_size,    command_same_height,
                                command_same_width,    command_place};
static constexpr int series[] = {command_number_series, command_register_series,
                                 command_month_series,  command_barcode_series,
                                 command_year,          command_manage_series};
static constexpr int pictures[] = {
    command_picture_from_file, command_background_picture, command_scanner,          command_camera,
    command_record_film,       command_picture_of_film,    command_cut_out_picture,  command_crop_picture,
    command_may_leave_label,   command_keep_on_label,      command_transparent_color};
static constexpr int text_shapes[] = {command_text_arc, command_text_shape, command_change_text_circle,
                                      command_join_text_with_line};
static constexpr int locks_and_groups[] = {command_lock,  command_unlock,  command_unlock_all,
                                           command_group, command_ungroup, command_choose_printed};
static constexpr int copying[] = {command_copy,
                                  command_paste,
                                  command_copy_to_this_label,
                                  command_copy_to_other_labels,
                                  command_copy_to_other_format,
                                  command_insert_turned_copies,
                                  command_clear_labels};
static constexpr int work_areas[] = {command_define_work_area, command_work_area_size, command_choose_work_area};
static constexpr int text_lines[] = {command_split_text, command_join_texts};
static constexpr int added_texts[] = {command_append_text, command_ordinals};
static constexpr int view_aids[] = {command_edit_help_lines,  command_grid,           command_points,
                                    command_show_card_centre, command_register_lines, command_envelope_flap,
                                    command_envelope_address};
static constexpr int date_and_time[] = {command_date, command_time};
static constexpr int database[] = {command_manage_series,    command_create_database, command_open_database,
                                   command_edit_records,     command_arrange_fields,  command_text_from_database,
                                   command_convert_database, command_change_database, command_show_records};
static constexpr int barcodes[] = {command_barcode, command_scan_barcode};
static constexpr int catalogue[] = {command_enter_into_catalogue, command_search_catalogue};
static constexpr int lines_and_shapes[] = {command_select,        command_lines,        command_polygon,
                                           command_draw_line,     command_draw_ellipse, command_draw_rectangle,
                                           command_draw_freehand, command_color,        command_line_width};
static constexpr int painting[] = {paint_points,          paint_pipette,           paint_line,
                                   paint_rectangle,       paint_ellipse,           paint_color,
                                   paint_line_width,      paint_select_rectangle,  paint_select_ellipse,
                                   paint_select_freehand, paint_release_selection, paint_cut_to_selection};

// The first command of those that bring a window up is a button of the main toolbar. Most of them do nothing else.
static constexpr ToolWindow windows[] = {
    {txt::drehen,
     turning,
     {command_turn_tools, command_turn_by_angle, command_turn_about_near_corner, command_turn_about_centre,
      command_turn_about_far_corner, command_mirror}},
    {txt::ausrichten_zueinander, aligning, {command_align_tools}},
    {txt::grafik_groesse_zoomen, sizes, {command_size_tools, command_stretch_by_dialog}},
    {txt::serien,
     series,
     {command_series_tools, command_register_series, command_month_series, command_barcode_series,
      command_number_series}},
    {txt::grafik_32960, pictures, {command_picture_tools, command_picture_from_file, command_camera, command_scanner}},
    {txt::textformen, text_shapes, {command_text_shape_tools}},
    {txt::festsetzen_verbinden,
     locks_and_groups,
     {command_lock_tools, command_group, command_ungroup, command_lock, command_unlock}},
    {txt::kopieren_32987, copying, {command_copy_tools, command_copy_to_this_label, command_copy_to_other_format}},
    {txt::arbeitsbereich_386,
     work_areas,
     {command_work_area_tools, command_choose_work_area, command_define_work_area, command_work_area_size}},
    {txt::textzeile, text_lines, {command_text_line_tools, command_split_text, command_join_texts}},
    {txt::hinzufuegen_32989, added_texts, {command_append_tools, command_append_text, command_ordinals}},
    {txt::hilfslinien_32806, view_aids, {command_view_aid_tools}},
    {txt::datum_uhrzeit_einfuegen, date_and_time, {command_date_tools}},
    {txt::datenbank_421, database, {command_database_tools}},
    {txt::barcode_32452, barcodes, {command_barcode_tools}},
    {txt::katalog, catalogue, {command_catalogue_tools}},
    {txt::linie_kreis_rechteck,
     lines_and_shapes,
     {command_lines,      command_polygon,     command_line_width, command_draw_freehand, command_lines_of_tool_window,
      command_circle,     command_rectangle,   command_triangle,   command_quadrangle,    command_hexagon,
      command_arrow_left, command_arrow_right, command_arrow_down, command_arrow_up,      command_rounded_rectangle,
      command_ellipse,    command_square,      command_star_4,     command_star_5,        command_star_6}},
};
std::span<const ToolWindow> tb_tool_windows() { return windows; }

const ToolWindow tb_paint_palette = {txt::toolbar, painting};
