#include "app/startup.h"

#include <commctrl.h>

#include "app/commands.h"
#include "app/main_frame.h"
#include "app/menus.h"
#include "app/program_folders.h"
#include "app/settings.h"
#include "app/start_screen.h"
#include "app/status_bar.h"
#include "app/tool_windows.h"
#include "app/view_zoom.h"
#include "canvas/backdrop.h"
#include "canvas/canvas_state.h"
#include "canvas/work_windows.h"
#include "doc/banner.h"
#include "doc/candidate_format.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "doc/undo.h"
#include "files/archive_dialogs.h"
#include "files/document_files.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "formats/printer_margins.h"
#include "paint/picture_editor.h"
#include "picture_dialogs/picture_open_dialog.h"
#include "print/adjust_dialogs.h"
#include "print/adjustment_table.h"
#include "print/printer.h"
#include "render/element_engines.h"
#include "strings_main.h"
#include "support/copy_file.h"
#include "support/folders.h"
#include "support/instance_folder.h"
#include "support/local_folder.h"
#include "support/measure.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/settings.h"
#include "text/text_metrics.h"
#include "ui/command_numbers.h"
#include "ui/frame_parts.h"
#include "ui/help.h"
#include "ui/questions.h"
#include "ui/quick_clicks.h"

StartRequest app_parse_command_line(const std::wstring& command_line)
{
    const size_t start = command_line.find(L'"') + 1;  // 0 without quotes
    const std::wstring told = command_line.substr(start, command_line.find(L'"', start) - start);
    const std::string argument = trimmed(take_chosen_path(nullptr, told));
    if (argument.size() == 3 && argument[0] == '-')
        return {.format_code = argument.substr(1)};
    if (has_extension(argument, ".zds"))
        return {.archive = full_path(argument)};
    return is_label_file(argument) ? StartRequest{.file = full_path(argument)} : StartRequest{};
}

// A program folder that has lost its formats can work with those that were found at an earlier start.
static bool load_formats(const std::wstring& command_line)
{
    const std::string path = folders.program + format_database, earlier = ini_read("Path", "LIB");
    if (fmt_load_database(path)) {
        if (earlier != folders.program)
            ini_write("Path", "LIB", folders.program);
    } else if (earlier.empty() || !fmt_load_database(join_path(earlier, format_database))) {
        if (command_line.size() > 3)
            ui_error(nullptr, txt::programm_bitte_ueber_programmgruppe);
        else
            ui_error(nullptr, fill_in(txt::formate_nicht_vorhanden, {path}));
        return false;
    }
    if (fmt_load_own_library())
        ini_write("Path", "EIGENELIB", folders.program);
    return true;
}

static std::optional<PrinterMargins> printer_margins(HWND owner)
{
    const auto printer = prt_current_printer(owner);
    if (!printer)
        return std::nullopt;
    const PointMm offset = prt_printer_offset(printer->name);
    return PrinterMargins{offset.x, offset.y};
}

static void read_settings()
{
    app_read_switches();
    const int unit = ini_read_int("Einheit", "Masstab", static_cast<int>(MeasureUnit::mm));
    measure_unit = unit >= 0 && unit <= 2 ? static_cast<MeasureUnit>(unit) : MeasureUnit::mm;
    if (g_canvas.desk_picture && !canvas_has_backdrop())
        app_set_switch(*app_find_switch(command_desk_picture), false);
}

static void open_empty_label(const FoundFormat& found)
{
    doc_open(fmt_make_document({found.format, found.doc_kind}, g_wants_larger_surface), "");
}

// The chosen sheet, else the one that was used last, else the first of all.
static void open_start_format()
{
    const bool is_chosen = g_switches.start_with_format && !ini_read("Start", "ID").empty();
    const char* section = is_chosen ? "Start" : "Auswahl";
    if (ini_read(section, "ID") == banner_code && fmt_set_banner_format(nullptr, fmt_last_banner()))
        return;
    auto start = fmt_select_under_any_kind(ini_read(section, "ID"), ini_read_int(section, "default", 1));
    if (!start && !format_group(1).empty())
        start = fmt_select_by_code(format_group(1).front().code, 1);
    if (start)
        open_empty_label(*start);
    if (ini_read_int("Auswahl", "zoommax") == 0)  // the window was not closed in the view "Seitengröße"
        app_set_zoom(zoom_step_of_command(g_open.document.format.zoom_command));
}

static bool open_requested_format(const std::string& code)
{
    const auto found = fmt_select_by_code(code, 0);
    if (found)
        open_empty_label(*found);
    else
        ui_message(g_hwnd_main, "-" + code, "Test");
    return found.has_value();
}

// The sample is there to be tried out: saving asks for a name.
static bool open_sample()
{
    constexpr const char* missing = "?";
    std::string name = ini_read("DEMOSTART", "Name", missing);
    if (name == missing)  // written so that whoever wants to begin with another template finds where to name it
        ini_write("DEMOSTART", "Name", name = "Demostart.dv1");
    const std::string path = folders.templates + name;
    if (name.empty() || !file_exists(path) || !doc_load_file(path))
        return false;
    g_open.path.clear();
    doc_show_again();
    return true;
}

// What the user named or wants to begin with. False: he has yet to choose.
static bool open_first_document(const StartRequest& request)
{
    std::string file = request.file;
    if (file.empty() && request.format_code.empty() && g_switches.start_with_file)
        file = ini_read("Start", "Datei");
    if (!file.empty() && file_load_document(file))
        return true;
    if (!request.format_code.empty() && open_requested_format(request.format_code))
        return true;
    if (g_switches.start_with_sample && open_sample())
        return true;
    open_start_format();
    return g_switches.start_with_format || g_switches.start_with_sample;
}

// Without fonts for every size the user may go on with what there is, which lists then offer.
static bool has_fonts_to_work_with()
{
    if (text_has_scalable_fonts())
        return true;
    const bool go_on = ui_ask_yes_no(GetFocus(), txt::es_sind_keine_true_type_fonts, "Quorvantel");
    if (go_on)
        ini_write("TRUETYPEFONTS", "ONLY", 0);
    return go_on;
}

// The right Alt key types characters such as "@" and "µ"; for the system it is Ctrl and Alt together.
static bool run_command_of_key(MSG& message)
{
    if (pic_editor_is_open())
        return pic_is_editor_key(message);
    return GetKeyState(VK_RMENU) >= 0 && app_run_command_of_key(message);
}

bool app_is_command_key(MSG& message)
{
    const bool is_command = run_command_of_key(message);
    // Or the system would take Alt for pressed alone, and what is typed next would choose from the menus.
    if (is_command && message.message == WM_SYSKEYDOWN)
        DefWindowProcW(message.hwnd, message.message, message.wParam, message.lParam);
    return is_command;
}

// Buttons follow whatever the user has done, so nobody has to tell them. Ticks change nothing, and come all the time
// from a blinking caret or the tooltip of the button under a resting mouse.
static bool wait_for(MSG& message)
{
    constexpr UINT system_timer = 0x118;
    static bool may_differ = true;
    if (may_differ && !g_canvas.gesture && !PeekMessageW(&message, nullptr, 0, 0, PM_NOREMOVE)) {
        app_show_button_states();
        may_differ = false;
    }
    const bool goes_on = GetMessageW(&message, nullptr, 0, 0) > 0;
    may_differ = may_differ || (message.message != WM_TIMER && message.message != system_timer);
    return goes_on;
}

void app_give_key_to_label(MSG& message)
{
    const bool is_for_label =
        message.message == WM_KEYDOWN && (GetKeyState(VK_CONTROL) < 0 || message.wParam == VK_DELETE);
    if (is_for_label && !g_canvas.commands_refused && IsChild(g_modeless_dialog, message.hwnd) &&
        !(SendMessageW(message.hwnd, WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL))
        message.hwnd = g_canvas.canvas;
}

static int run_message_loop()
{
    MSG message;
    while (wait_for(message)) {
        app_give_key_to_label(message);
        if (g_modeless_dialog && IsDialogMessageW(g_modeless_dialog, &message))
            continue;
        if (app_is_command_key(message))
            continue;
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    return static_cast<int>(message.wParam);
}

void app_register_windows(HINSTANCE instance)
{
    app_register_frame_class();
    tb_register_tool_window();
    app_register_status_bar();
    canvas_register_classes();
}

// Once: who reads it cannot always change it.
static void tell_of_other_letters()
{
    constexpr UINT western = 1252;
    if (GetACP() == western || ini_read_int("Codepage", "Hinweis"))
        return;
    ui_message(g_hwnd_main, txt::andere_codepage);
    ini_write("Codepage", "Hinweis", 1);
}

int app_win_main(HINSTANCE instance, const std::wstring& command_line, int show)
{
    InitCommonControls();
    const StartRequest request = app_parse_command_line(command_line);
    if (!app_find_folders(!request.file.empty() || !request.archive.empty())) {
        ui_message(nullptr, txt::programm_kann_an_dieser_stelle_nicht);
        return 0;
    }
    if (!load_formats(command_line))
        return 0;
    const std::string shared_temp = local_folder("0#tmps");
    const InstanceFolder temporary(shared_temp);
    folders.temp = temporary.path();
    app_find_data_folder();
    read_settings();
    start_element_engines();
    g_format_printer = {printer_margins, prt_warn_printable_area};
    g_paint_palette = {tb_open_paint_palette, tb_close_tool_window, tb_show_tool_window};
    g_choose_editor_picture = [](HWND owner) {
        const auto choice = pic_choose_picture_file(owner);
        return choice ? std::optional(choice->path) : std::nullopt;
    };

    if (!app_show_start_screen(instance))
        return 0;
    app_register_windows(instance);
    app_create_main_frame(instance);
    ui_watch_help_keys();
    ui_watch_quick_clicks();
    if (!has_fonts_to_work_with())
        return 0;
    const bool chosen = open_first_document(request);  // so it is painted only once
    app_show_main_frame(show);
    if (!chosen && request.archive.empty())
        app_run_command(command_choose_format);
    tell_of_other_letters();
    const std::vector<std::string> rescued = undo_recover_snapshots(shared_temp, folders.backup);
    undo_offer_recovery(rescued, shared_temp);
    if (!rescued.empty())
        ui_message(g_hwnd_main, txt::programm_wurde_unerwartet_beendet);
    if (!request.archive.empty())
        xchg_import_archive(g_hwnd_main, request.archive);
    if (g_switches.first_steps && file_exists(folders.first_steps_help_file))
        help_show_topic(g_hwnd_main, "Erste_Schritte.htm", folders.first_steps_help_file);
    return run_message_loop();
}
