#include "app/main_toolbar.h"

#include "app/command_toolbar.h"
#include "app/font_boxes.h"
#include "app/settings.h"
#include "ui/command_numbers.h"

static constexpr int boxes_px = 168;  // room for the boxes of font and size

static constexpr int line = 0;  // between buttons
static constexpr int first_buttons[] = {command_open,
                                        command_save,
                                        command_print_sheet,
                                        command_choose_format,
                                        command_surface_clockwise,
                                        command_surface_counter_clockwise,
                                        command_view_aid_tools,
                                        command_picture_tools,
                                        command_series_tools,
                                        command_lines,
                                        command_help_pointer};
static constexpr int professional_buttons[] = {command_bold,
                                               command_color,
                                               command_font,
                                               command_text_box,
                                               command_keep_centred,
                                               command_to_help_line,
                                               command_align_tools,
                                               command_size_tools,
                                               command_turn_tools,
                                               command_database_tools,
                                               command_catalogue_tools,
                                               command_text_shape_tools,
                                               command_characters,
                                               command_euro,
                                               command_barcode_tools,
                                               command_lock_tools,
                                               command_copy_tools,
                                               command_text_line_tools,
                                               command_append_tools,
                                               command_select_all,
                                               command_copy_to_library,
                                               command_date_tools,
                                               command_file_names,
                                               command_draw_freehand,
                                               command_mirror_surface,
                                               command_work_area_tools,
                                               command_professional_toolbar};
static constexpr int standard_buttons[] = {command_bold,
                                           command_color,
                                           command_font,
                                           command_text_box,
                                           command_keep_centred,
                                           command_to_help_line,
                                           line,
                                           command_characters,
                                           line,
                                           command_align_left,
                                           command_align_right,
                                           command_align_top,
                                           command_align_bottom,
                                           command_centre_down,
                                           command_centre_across,
                                           command_centre_block_down,
                                           command_centre_block_across,
                                           command_spacing_of_lines,
                                           command_maximize,
                                           line,
                                           command_professional_toolbar};

static HWND toolbar;
static ButtonPictures pictures;

HWND tb_create_main_toolbar(HWND frame)
{
    constexpr int narrow_screen_px = 800;  // would cut off the set for professionals
    if (toolbar)
        DestroyWindow(toolbar);
    if (g_switches.professional_toolbar && GetSystemMetrics(SM_CXSCREEN) <= narrow_screen_px)
        app_set_switch(*app_find_switch(command_professional_toolbar), false);
    const bool professional = g_switches.professional_toolbar;
    pictures = tb_load_command_pictures();

    std::vector<CommandButton> buttons = tb_command_buttons(first_buttons);
    buttons.push_back({0, boxes_px});
    const auto others =
        tb_command_buttons(professional ? std::span<const int>(professional_buttons) : standard_buttons);
    buttons.insert(buttons.end(), others.begin(), others.end());
    toolbar = ui_create_toolbar(frame, pictures, buttons);
    tb_create_font_boxes(toolbar);
    return toolbar;
}
