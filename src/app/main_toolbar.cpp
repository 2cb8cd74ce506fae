#include "app/main_toolbar.h"

#include <commctrl.h>

#include "app/command_toolbar.h"
#include "app/commands.h"
#include "app/font_boxes.h"
#include "app/settings.h"
#include "canvas/canvas_state.h"
#include "strings_main.h"
#include "support/handles.h"
#include "ui/command_numbers.h"
#include "ui/dialog_parts.h"
#include "ui/main_window.h"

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

// ---- What a narrow window cuts off opens as a menu

static constexpr int id_more = 1, more_px = 16;

static int right_end(int button)
{
    RECT place = {};
    SendMessageA(toolbar, TB_GETITEMRECT, button, reinterpret_cast<LPARAM>(&place));
    return place.right;
}

static int button_count() { return static_cast<int>(SendMessageA(toolbar, TB_BUTTONCOUNT, 0, 0)); }

static bool is_cut_off(int width) { return right_end(button_count() - 1) > width; }

static std::vector<int> hidden_commands()
{
    RECT room;
    GetClientRect(toolbar, &room);
    const int seen = room.right - (is_cut_off(room.right) ? more_px : 0);
    std::vector<int> hidden;
    for (int i = 0; i < button_count(); ++i) {
        TBBUTTON button = {};
        SendMessageA(toolbar, TB_GETBUTTON, i, reinterpret_cast<LPARAM>(&button));
        if (button.idCommand && right_end(i) > seen)
            hidden.push_back(button.idCommand);
    }
    return hidden;
}

static void show_hidden_commands(HWND more)
{
    const UniqueMenu menu(CreatePopupMenu());
    for (const int command : hidden_commands()) {
        const std::string told = ui_string(app_command_tooltip(command));  // what must be selected follows
        AppendMenuA(menu.get(), MF_STRING, command, told.substr(0, told.find_first_of(".\r")).c_str());
    }
    RECT place;
    GetWindowRect(more, &place);
    TrackPopupMenu(menu.get(), TPM_RIGHTALIGN, place.right, place.bottom, 0, g_hwnd_main, nullptr);
    SetFocus(g_canvas.canvas);
}

static LRESULT CALLBACK show_that_it_goes_on(HWND bar, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    const HWND more = GetDlgItem(bar, id_more);
    if (message == WM_COMMAND && lparam && reinterpret_cast<HWND>(lparam) == more)
        return show_hidden_commands(more), 0;
    const LRESULT result = DefSubclassProc(bar, message, wparam, lparam);
    if (message == WM_SIZE) {
        MoveWindow(more, LOWORD(lparam) - more_px, 0, more_px, toolbar_height_px, TRUE);
        const bool goes_on = is_cut_off(LOWORD(lparam));
        if (goes_on)  // mostly not, and a tooltip takes its time at the start
            ui_add_tooltip(bar, id_more, txt::weitere_befehle);
        ShowWindow(more, goes_on ? SW_SHOW : SW_HIDE);
    }
    return result;
}

static void add_more_button()
{
    const HWND more = CreateWindowExA(0, "BUTTON", "»", WS_CHILD, 0, 0, more_px, toolbar_height_px, toolbar,
                                      reinterpret_cast<HMENU>(id_more), GetModuleHandleA(nullptr), nullptr);
    SendMessageA(more, WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)), 0);
    SetWindowSubclass(toolbar, show_that_it_goes_on, 3, 0);
}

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
    add_more_button();
    return toolbar;
}
