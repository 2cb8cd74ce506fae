#pragma once

// The commands of the main window that code runs, offers or tells apart. The tables in app/commands_*.cpp have all.

constexpr int command_choose_format = 260, command_choose_own_format = 255;
constexpr int command_open_with_preview = 216, command_open_sheet_template_with_preview = 217;
constexpr int command_save = 288, command_save_label_template = 291, command_save_sheet_template_by_dialog = 168;
constexpr int command_print_sheet = 650, command_print_stored_labels = 258;
constexpr int command_unit_pixel = 192, command_unit_mm = 190, command_unit_inch = 193;

constexpr int command_undo = 870, command_redo = 495;
constexpr int command_select = 630, command_type = 640;
constexpr int command_work_area_size = 235, command_choose_work_area = 205;

constexpr int command_full_size = 1520, command_whole_label = 194, command_sheet_view = 309;
constexpr int command_grid = 1130, command_points = 1210, command_place_card_centre = 373;
constexpr int command_show_card_centre = 1140, command_envelope_address = 1170, command_envelope_flap = 1190;

constexpr int command_characters = 930, command_ordinals = 401, command_year = 162, command_text_box = 306;
constexpr int command_text = 251, command_text_attributes = 318, command_text_spacing = 507, command_font = 920;
constexpr int command_change_text_circle = 40008;
constexpr int command_lines = 385, command_polygon = 158;
constexpr int command_draw_line = 801, command_draw_ellipse = 802;
constexpr int command_number_series = 960, command_barcode_series = 407, command_month_series = 226;
constexpr int command_paste_text = 412, command_paste_picture = 411, command_change_picture = 341;
constexpr int command_background_color = 1200;

constexpr int command_barcode = 189;  // of the kind used last
constexpr int command_pdf417 = 560, command_ean13 = 1410, command_ean8 = 1420, command_codabar = 1430;
constexpr int command_code39 = 1440, command_code93 = 1450, command_code25 = 1460, command_code128 = 1470;
constexpr int command_upc_a = 616, command_upc_e = 617, command_code25_arc = 991;

constexpr int command_align_left = 660, command_align_right = 670, command_align_top = 680, command_align_bottom = 690;
constexpr int command_centre_across = 720, command_centre_down = 730;
constexpr int command_centre_block_across = 740, command_centre_block_down = 750;
constexpr int command_spacing_to_edges = 420, command_spacing_of_lines = 890, command_spacing_between = 269;
constexpr int command_to_back = 510, command_group = 231;

constexpr int command_same_height = 236, command_same_width = 274;
constexpr int command_stretch_up_and_down = 252, command_stretch_to_both_sides = 225;
constexpr int command_stretch_down = 426, command_stretch_right = 428, command_stretch_left = 430;
constexpr int command_may_leave_label = 343, command_keep_in_place = 321;

constexpr int command_turn_about_centre = 282, command_turn_about_far_corner = 283;
constexpr int command_surface_at_90 = 347, command_surface_at_180 = 348, command_surface_at_270 = 349;
constexpr int command_surface_clockwise = 378, command_surface_counter_clockwise = 377;
