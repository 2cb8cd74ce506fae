#include "app/tool_window_set.h"

#include "paint/picture_editor.h"
#include "strings_main.h"
#include "ui/command_numbers.h"

static constexpr ToolButton turning[] = {{command_turn_by_angle, "BTT_DREH"},
                                         {command_turn_about_centre, "BTT_DREH_M"},
                                         {command_turn_about_near_corner, "BTT_DREH_L"},
                                         {command_turn_about_far_corner, "BTT_DREH_R"},
                                         {command_mirror, "BTT_EMIR", txt::text_und_grafik_spiegeln_es_muss}};
static constexpr ToolButton aligning[] = {{command_align_left, "BT_FLEFT"},
                                          {command_align_right, "BT_FRIGHT"},
                                          {command_align_top, "BT_FUP"},
                                          {command_align_bottom, "BT_FDOWN"},
                                          {command_centre_down, "BT_FUD"},
                                          {command_centre_across, "BT_FLR"},
                                          {command_centre_block_down, "BT_FBUD"},
                                          {command_centre_block_across, "BT_FBLR"},
                                          {command_spacing_of_lines, "BTT_ZEILABST"},
                                          {command_spacing_between, "BT_ABS_ABULUT"},
                                          {command_to_back, "BTT_EM"},
                                          {command_to_front, "BTT_EP"}};
static constexpr ToolButton sizes[] = {{command_maximize, "BTT_MAX", txt::markierte_grafik_auf_maximale_groesse},
                                       {command_stretch_left, "BTT_A_L", txt::grafiken_bis_zum_linken_rand_zoomen},
                                       {command_stretch_up, "BTT_A_O", txt::grafiken_bis_zum_oberen_rand_zoomen},
                                       {command_stretch_right, "BTT_A_R", txt::grafiken_bis_zum_rechten_rand_zoomen},
                                       {command_stretch_down, "BTT_A_U", txt::grafiken_bis_zum_unteren_rand_zoomen},
                                       {command_stretch_by_dialog, "BTT_AUSR"},
                                       {command_size, "BTT_SIZE"},
                                       {command_same_size, "BTT_SAME"},
                                       {command_same_height, "BTT_SHIGH"},
                                       {command_same_width, "BTT_SWIDTH"},
                                       {command_place, "BTT_PLATZ"}};
static constexpr ToolButton series[] = {
    {command_number_series, "BTT_LNR"}, {command_register_series, "BTT_REG", txt::registerserien_anlegen},
    {command_month_series, "BTT_MON"},  {command_barcode_series, "BTT_BARCSER"},
    {command_year, "BTT_JAHR"},         {command_manage_series, "BTT_DB_SER"}};
static constexpr ToolButton pictures[] = {{command_picture_from_file, "BT_BILD"},
                                          {command_background_picture, "BT_BACK"},
                                          {command_scanner, "BTT_SCAN"},
                                          {command_camera, "BTT_VIDEO"},
                                          {command_record_film, "BTT_AVISAVE"},
                                          {command_picture_of_film, "BTT_AVILOAD"},
                                          {command_cut_out_picture, "BTT_BILDFREI"},
                                          {command_crop_picture, "BTT_BILD_CUT"},
                                          {command_may_leave_label, "BTT_BILD_AUSER"},
                                          {command_keep_on_label, "BTT_BILD_INNER"},
                                          {command_transparent_color, "BTT_BILD_TRANZ"}};
static constexpr ToolButton text_shapes[] = {{command_text_arc, "BTT_TB"},
                                             {command_text_shape, "BTT_TXTFORM"},
                                             {command_text_circle, "BTT_TK"},
                                             {command_join_text_with_line, "BTT_TPOLY"}};
static constexpr ToolButton locks_and_groups[] = {
    {command_lock, "BTT_FEST"},
    {command_unlock, "BTT_FREIFEST"},
    {command_unlock_all, "BTT_ALLFREIFEST"},
    {command_group, "BTT_VERB"},
    {command_ungroup, "BTT_VERBFREI"},
    {command_choose_printed, "BT_NOTPRINT", txt::text_grafik_nicht_drucken}};
static constexpr ToolButton copying[] = {{command_copy, "BTT_COPY"},
                                         {command_paste, "BTT_PASTE", txt::einfuegen_aus_der_zwischenablage},
                                         {command_copy_to_this_label, "BTT_CPA"},
                                         {command_copy_to_other_labels, "BTT_CPB"},
                                         {command_copy_to_other_format, "BTT_CPF"},
                                         {command_insert_turned_copies, "BTT_SPIEGEL_180"},
                                         {command_clear_labels, "BTT_DELAUFKL"}};
static constexpr ToolButton work_areas[] = {{command_define_work_area, "BTT_ANEW", txt::neuer_arbeitsbereich},
                                            {command_work_area_size, "BTT_ASIZ", txt::arbeitsbereichs_groesse},
                                            {command_choose_work_area, "BTT_AAN", txt::arbeitsbereich_aktivieren}};
static constexpr ToolButton text_lines[] = {{command_split_text, "BTT_TXTCUT"}, {command_join_texts, "BTT_TXTVERB"}};
static constexpr ToolButton added_texts[] = {{command_append_text, "BTT_TXTANF"}, {command_ordinals, "BTT_ORDNUNG"}};
static constexpr ToolButton view_aids[] = {{command_edit_help_lines, "BTT_FILELINE"},
                                           {command_grid, "BTT_GITTER"},
                                           {command_points, "BTT_PUNKTE"},
                                           {command_show_card_centre, "BTT_HMITTE"},
                                           {command_register_lines, "BTT_REGI", txt::registerdeckblatt_einteilung},
                                           {command_envelope_flap, "BTT_LASCHE", txt::kuvert_rueckseite},
                                           {command_envelope_address, "BTT_ADRESS", txt::adressposition}};
static constexpr ToolButton date_and_time[] = {{command_date, "BTT_DATE"}, {command_time, "BTT_TIME"}};
static constexpr ToolButton database[] = {
    {command_manage_series, "BTT_DB_SER"},         {command_create_database, "BTT_DB_NEU"},
    {command_open_database, "BTT_DB_OPEN"},        {command_edit_records, "BTT_DB_CHANGE"},
    {command_arrange_fields, "BTT_DB_BEARBEITEN"}, {command_text_from_database, "BTT_DB_TEINF"},
    {command_convert_database, "BTT_DB_KONVERT"},  {command_change_database, "BTT_DB_EINGABE"},
    {command_show_records, "BTT_DB_INDEX"}};
static constexpr ToolButton barcodes[] = {{command_barcode, "BTT_BARC"}, {command_scan_barcode, "BTT_BARC_SCAN"}};
static constexpr ToolButton catalogue[] = {
    {command_enter_into_catalogue, "BTT_MEMO", txt::aufkleber_katalogisieren_32977},
    {command_search_catalogue, "BTT_MEMOSUCH", txt::nach_katalogisiertem_aufkleber_suchen}};
static constexpr ToolButton lines_and_shapes[] = {{command_select, "BTT_ARROW", txt::texteingabe},
                                                  {command_lines, "BT_LINE", txt::linie_kreis_rechteck},
                                                  {command_polygon, "BTT_POLY", txt::polygon},
                                                  {command_draw_line, "BTS_LINE", txt::linie_einfuegen},
                                                  {command_draw_ellipse, "BTS_ELLI", txt::kreis_einfuegen},
                                                  {command_draw_rectangle, "BTS_RECT", txt::rechteck_einfuegen},
                                                  {command_draw_freehand, "BTS_POINT", txt::freihand_zeichnen},
                                                  {command_color, "BT_PALETTE", txt::farbe_auswaehlen_32506},
                                                  {command_line_width, "BTT_LS", txt::linienstaerke_auswaehlen_32236}};
static constexpr ToolButton painting[] = {{40019, "BTS_POINT", txt::zeichnen},
                                          {458, "BTS_PIPETTE"},
                                          {40020, "BTS_LINE", txt::linie_zeichnen},
                                          {40021, "BTS_RECT", txt::rechteck_zeichnen},
                                          {40022, "BTS_ELLI", txt::ellipse_zeichnen},
                                          {40024, "BTS_COL", txt::farbe_auswaehlen_32235},
                                          {40025, "BTS_LS", txt::linienstaerke_auswaehlen_32236},
                                          {195, "BTS_RR", txt::region_rechteck},
                                          {193, "BTS_RE", txt::region_ellipse},
                                          {197, "BTS_RF", txt::region_frei_hand},
                                          {196, "BTS_RFRE", txt::region_freigeben},
                                          {40017, "BTS_RCUT", txt::region_ausschneiden_und_loeschen}};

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
      command_color,      command_ellipse,     command_square,     command_star_4,        command_star_5,
      command_star_6}},
};
std::span<const ToolWindow> tb_tool_windows() { return windows; }

const ToolWindow tb_paint_palette = {txt::toolbar, painting, {}, &g_hwnd_paint_frame};
