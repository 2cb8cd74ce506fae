#include "app/main_frame.h"

#include <commctrl.h>

#include "app/command_steps.h"
#include "app/command_toolbar.h"
#include "app/commands.h"
#include "app/font_boxes.h"
#include "app/main_toolbar.h"
#include "app/menus.h"
#include "app/status_bar.h"
#include "app/tool_windows.h"
#include "app/view_zoom.h"
#include "canvas/canvas_state.h"
#include "canvas/work_windows.h"
#include "database/data_source.h"
#include "database/form_record.h"
#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/replace_document.h"
#include "doc/undo.h"
#include "formats/format_lookup.h"
#include "formats/own_formats.h"
#include "paint/picture_editor.h"
#include "print/feed_adjustment.h"
#include "print/printer.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/gdi.h"
#include "support/paths.h"
#include "support/settings.h"
#include "support/shown_path.h"
#include "support/window_class.h"
#include "text_dialogs/textbox_dialog.h"
#include "ui/command_numbers.h"
#include "ui/dialog_parts.h"
#include "ui/frame_parts.h"
#include "ui/help.h"
#include "ui/questions.h"
#include "ui/turn_waiting.h"

static constexpr const char* frame_class = "LURDO:MAIN";
static HWND toolbar, status_bar;

static std::string file_name() { return app_get_file_name(shown_path(g_open.path)); }

static std::string title()
{
    std::string title = "Quorvantel Server Demo - ";
    title += g_open.path.empty() ? ui_string(txt::unbekannt) : file_name();
    const DatabaseLink& database = g_open.document.database;
    if (!database.path.empty())
        title += " : " + app_get_file_name(shown_path(database.path));
    if (!database.path.empty() && !database.table.empty())
        title += " : " + database.table;
    return title;
}

static void update_menus()
{
    if (const std::string text = title(); text != ui_get_window_text(g_hwnd_main))  // painting it again would flicker
        SetWindowTextA(g_hwnd_main, text.c_str());
    tb_show_selection_font();
    app_refresh_status_bar();
}

// The picture editor and windows that refuse commands hold work that is not on the label yet. They ask for it.
static bool close_windows_beside()
{
    if (pic_editor_is_open())
        SendMessageA(g_hwnd_paint_frame, WM_CLOSE, 0, 0);
    if (g_canvas.commands_refused)
        SendMessageA(g_modeless_dialog, WM_COMMAND, IDCANCEL, 0);
    return !pic_editor_is_open() && !g_canvas.commands_refused;
}

bool app_confirm_discard(const std::string& consequence)
{
    if (!close_windows_beside())
        return false;
    const bool is_saved = !g_open.modified && !doc_is_deleted(g_open.path);
    if (doc_is_blank(g_open.document) || is_saved)
        return true;
    std::string question = g_open.path.empty() ? "" : file_name() + "\n\n";  // it may be yesterday's label
    if (!g_open.modified)                                                    // a colleague has put it elsewhere
        question += ui_string(txt::die_datei_ist_nicht_mehr) + "\n";
    if (!consequence.empty())
        question += consequence + "\n\n";
    const Answer answer =
        ui_ask_yes_no_cancel(g_hwnd_main, question + ui_string(txt::moechten_sie_abspeichern), txt::speichern_10800);
    if (answer == Answer::yes) {
        g_document_events.leave_tool_mode();  // or the help pointer shows the help page in place of saving
        help_request = {};
        doc_set_modified(true);  // only a save that succeeds clears it
        app_run_command(command_save);
    }
    const bool leave = answer == Answer::no || (answer == Answer::yes && !g_open.modified);
    if (!leave)
        SetFocus(g_canvas.canvas);
    return leave;
}

bool app_may_use_file() { return app_confirm_discard(g_open.path.empty() ? "" : ui_string(txt::ohne_speichern_gilt)); }

static void save_window_geometry(HWND frame)
{
    WINDOWPLACEMENT placement = {};
    placement.length = sizeof placement;
    GetWindowPlacement(frame, &placement);
    const RECT& place = placement.rcNormalPosition;
    const bool maximized = IsZoomed(frame) || (IsIconic(frame) && placement.flags & WPF_RESTORETOMAXIMIZED);
    ini_write("Main", "Maximized", maximized ? 1 : 0);
    ini_write("Main", "X", place.left);
    ini_write("Main", "Y", place.top);
    ini_write("Main", "W", width_of(place));
    ini_write("Main", "H", height_of(place));
}

void app_store_format_choice(const char* section)
{
    const Document& document = g_open.document;
    ini_write(section, "default", document.doc_kind);
    ini_write(section, "ID", fmt_settings_key(document.format.code, document.format.name));
}

static void lay_out(int width, int height)
{
    MoveWindow(toolbar, 0, 0, width, toolbar_height_px, TRUE);
    MoveWindow(status_bar, 0, height - status_bar_height_px, width, status_bar_height_px, TRUE);
    canvas_frame_resized(width, height);
}

void app_show_toolbar(bool shown)
{
    constexpr int work_surface_moves_px = 20;
    g_canvas.layout.second_bar = shown ? 0 : work_surface_moves_px;
    ShowWindow(toolbar, shown ? SW_SHOW : SW_HIDE);
    g_document_events.layout();
    SetFocus(g_canvas.canvas);
}

void app_show_button_states()
{
    tb_show_command_states(toolbar);
    tb_show_tool_window_states();
    pic_show_button_states();
}

void app_rebuild_toolbar()
{
    toolbar = tb_create_main_toolbar(g_hwnd_main);
    MoveWindow(toolbar, 0, 0, g_canvas.layout.client_width, toolbar_height_px, TRUE);
    tb_show_selection_font();
}

static void keep_for_next_start(HWND frame)
{
    save_window_geometry(frame);
    app_store_format_choice();
    ini_write("Auswahl", "zoommax", g_canvas.fit_page ? 1 : 0);
}

// A dialog holds what the user is entering, and some show another document in place of the open one.
static bool is_dialog_open()
{
    return !IsWindowEnabled(g_hwnd_main) || (pic_editor_is_open() && !IsWindowEnabled(g_hwnd_paint_frame));
}

// Windows and its list of programs ask this also while a dialog is open.
static bool may_end() { return !is_dialog_open() && app_confirm_discard(); }

static void close_program(HWND frame)
{
    if (!may_end())
        return;
    keep_for_next_start(frame);
    DestroyWindow(frame);
}

// The system ends the program as soon as this returns.
static void end_with_session(HWND frame)
{
    keep_for_next_start(frame);
    delete_folder(folders.temp);  // or the next start would take it for that of a crashed run
}

static LRESULT CALLBACK LurdoMainProc(HWND frame, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_SIZE:
        tb_show_tool_window(wparam != SIZE_MINIMIZED);
        if (wparam != SIZE_MINIMIZED)
            lay_out(LOWORD(lparam), HIWORD(lparam));
        return 0;
    case WM_SHOWWINDOW:  // hidden while the picture editor is open, which holds an element by its place
        ShowWindow(g_modeless_dialog, wparam ? SW_SHOWNA : SW_HIDE);
        break;
    case WM_ENABLE:  // a dialog has opened or is about to close
        tb_show_tool_window(wparam);
        EnableWindow(g_modeless_dialog, wparam);
        return 0;
    case WM_ACTIVATE:
        if (LOWORD(wparam) != WA_INACTIVE && !HIWORD(wparam)) {
            SetFocus(g_canvas.canvas);
            ui_show_owned_windows_in_front(frame);
        }
        return 0;
    case WM_INITMENUPOPUP:
        if (HIWORD(lparam))  // the menu of the window itself
            break;
        app_prepare_popup(reinterpret_cast<HMENU>(wparam));
        return 0;
    case WM_DEVMODECHANGE:
        if (const char* printer = reinterpret_cast<const char*>(lparam))
            prt_forget_settings(printer);
        return 0;
    case WM_FONTCHANGE:
        tb_fill_truetype_fonts();
        tb_show_selection_font();
        return 0;
    case WM_MENUSELECT:
    case WM_EXITMENULOOP:
        ui_watch_menu(frame, message, wparam);
        return 0;
    case WM_COMMAND:
        if (!ui_put_off_command(frame, wparam, lparam))
            app_run_command(LOWORD(wparam));
        return 0;
    case WM_NOTIFY:
        ui_tell_command(*reinterpret_cast<NMHDR*>(lparam), app_command_tooltip);
        tb_play_movie(*reinterpret_cast<NMHDR*>(lparam));
        return 0;
    case WM_SETCURSOR:
        if (tb_set_help_cursor())
            return TRUE;
        break;
    case WM_CLOSE:
        close_program(frame);
        return 0;
    case WM_QUERYENDSESSION:
        return may_end();
    case WM_ENDSESSION:
        if (wparam && !is_dialog_open())  // else by force: the next start offers what was rescued
            end_with_session(frame);
        return 0;
    case WM_DESTROY:
        undo_clear_all();
        PostQuitMessage(0);
        return 0;
    }
    return DefWindowProcA(frame, message, wparam, lparam);
}

void app_register_frame_class()
{
    register_window_class({.name = frame_class,
                           .procedure = LurdoMainProc,
                           .background = GetSysColorBrush(COLOR_BTNFACE),
                           .icon = 1,
                           .menu = "MENU_STANDARD"});
}

// Where the window was last; all of the screen when it would not be seen there, as after a screen was taken away.
static RECT stored_place()
{
    static constexpr int farthest = 30000, least_seen_px = 200;
    const auto stored = [](const char* key) { return std::clamp(ini_read_int("Main", key), -farthest, farthest); };
    const int left = stored("X"), top = stored("Y");
    const RECT place = {left, top, left + stored("W"), top + stored("H")};

    MONITORINFO screen = {};
    screen.cbSize = sizeof screen;
    GetMonitorInfoA(MonitorFromRect(&place, MONITOR_DEFAULTTONEAREST), &screen);
    RECT seen;
    IntersectRect(&seen, &place, &screen.rcWork);
    const bool is_seen =
        width_of(seen) >= least_seen_px && height_of(seen) >= least_seen_px && place.top >= screen.rcWork.top;
    return is_seen ? place : screen.rcWork;
}

HWND app_create_main_frame(HINSTANCE instance)
{
    const RECT place = stored_place();
    g_hwnd_main = CreateWindowExA(0, frame_class, "", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, place.left, place.top,
                                  width_of(place), height_of(place), nullptr, nullptr, instance, nullptr);
    app_leave_out_missing_pages(GetMenu(g_hwnd_main));
    toolbar = tb_create_main_toolbar(g_hwnd_main);
    status_bar = app_create_status_bar(g_hwnd_main);
    canvas_create_windows(g_hwnd_main);
    ui_show_waiting_for_turns();
    g_element_engines.read_fields = dbs_read_fields;
    g_document_events.update_menus = update_menus;
    g_document_events.opened = app_show_opened_document;
    doc_may_be_replaced = app_confirm_discard;
    doc_start_afresh = app_start_afresh;
    g_document_events.layout = app_lay_out;
    g_document_events.keep_view = app_keep_view;
    g_canvas_events.show_object_menu = app_show_context_menu;
    g_canvas_events.text_box_framed = [](const RECT& frame) { text_show_textbox_dialog(g_hwnd_main, &frame); };
    g_canvas_events.show_place = app_show_place;
    g_canvas_events.show_record = dbs_show_record_again;
    g_own_format_made = prt_keep_feed_adjustments;
    return g_hwnd_main;
}

void app_show_main_frame(int show)
{
    const bool maximized = ini_read_int("Main", "Maximized", 1) == 1;
    ShowWindow(g_hwnd_main, maximized && show != SW_SHOWMINIMIZED ? SW_SHOWMAXIMIZED : show);
}
