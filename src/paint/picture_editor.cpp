#include "paint/picture_editor.h"

#include <algorithm>

#include "kits/imaging/dib_conversion.h"
#include "paint/command_numbers.h"
#include "paint/line_size_dialog.h"
#include "paint/picture_commands.h"
#include "paint/picture_info.h"
#include "picture/color_sheet.h"
#include "picture/picture_loading.h"
#include "strings_main.h"
#include "support/window_class.h"
#include "ui/frame_parts.h"
#include "ui/help.h"
#include "ui/main_window.h"
#include "ui/questions.h"

constexpr int id_client = 2, first_window_command = 1140;
constexpr const char* editor_page = "Die_Grafikbearbeitung.htm";

static HWND client, toolbar;

PaintPalette g_paint_palette;
std::optional<std::string> (*g_choose_editor_picture)(HWND owner) = nullptr;

// ---- Commands of the frame

static void close_editor()
{
    for (HWND window : pic_windows(client))
        SendMessageA(client, WM_MDIDESTROY, reinterpret_cast<WPARAM>(window), 0);
    g_paint_tools.tool = PaintTool::none;
    g_paint_palette.close();
    ShowWindow(g_hwnd_main, SW_SHOWNA);
    SetForegroundWindow(GetLastActivePopup(g_hwnd_main));  // a dialog may have opened the editor
    ShowWindow(g_hwnd_paint_frame, SW_HIDE);               // last, so that no other program comes to the front
}

static bool hand_back(const PictureWindow& window)
{
    const PalettePause pause;
    return window.hand_back(window.picture.dib);
}

static void take_over(int)
{
    const PictureWindow* window = pic_active_window(client);
    if (!window || hand_back(*window))
        close_editor();
}

static void give_up(int) { close_editor(); }

// A click into the corner shall not cost an hour of painting, also on a picture that lies below others.
static void close_by_user()
{
    for (HWND handle : pic_windows(client)) {  // the one on top first
        const PictureWindow& window = *pic_window_of(handle);
        if (window.picture.dib == window.opened)
            continue;
        SendMessageA(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(handle), 0);
        const Answer answer =
            ui_ask_yes_no_cancel(g_hwnd_paint_frame, txt::moechten_sie_die_aenderungen_am, txt::hinweis);
        if (answer == Answer::yes)
            return take_over(0);
        if (answer == Answer::cancel)
            return;
    }
    close_editor();
}

// On white paper: what is painted there covers it.
static Dib load(const std::string& path)
{
    const Dib picture = pic_load_file_dib(path);
    return picture.bits_per_pixel() == 32 ? pic_convert_dib(picture, 24) : picture;
}

// It can be taken over like the one that was opened first.
static void open_another(int)
{
    const PalettePause pause;
    const PictureWindow* window = pic_active_window(client);
    auto path = window ? g_choose_editor_picture(g_hwnd_paint_frame) : std::nullopt;
    if (const Dib picture = path ? load(*path) : Dib())
        pic_create_image_window(client, *path, picture, window->hand_back);
}

static PaintTool selecting_tool(int command)  // none for other commands
{
    return command == paint_select_rectangle  ? PaintTool::select_rectangle
           : command == paint_select_ellipse  ? PaintTool::select_ellipse
           : command == paint_select_freehand ? PaintTool::select_freehand
                                              : PaintTool::none;
}

static void choose_selection(int command) { g_paint_tools.tool = selecting_tool(command); }

static void open_palette(int) { g_paint_palette.open(); }

static void choose_color(int)
{
    const PalettePause pause;
    g_paint_tools.color = color_show_color_sheet(g_hwnd_paint_frame, g_paint_tools.color).value_or(g_paint_tools.color);
}

static void choose_line_width(int)
{
    const PalettePause pause;
    pic_show_line_size_dialog(g_hwnd_paint_frame);
}

static void show_help(int) { help_show_topic(g_hwnd_paint_frame, editor_page); }

constexpr struct FrameCommand {
    int number;
    const char* page;
    void (*run)(int number);
} commands[] = {
    {paint_open, editor_page, open_another},
    {paint_take_over, "Schließen.htm", take_over},
    {paint_give_up, "Schließen.htm", give_up},
    {paint_select_nothing, "Freigeben.htm", choose_selection},
    {paint_select_rectangle, "Auswählen.htm", choose_selection},
    {paint_select_ellipse, "Auswählen.htm", choose_selection},
    {paint_select_freehand, "Auswählen.htm", choose_selection},
    {paint_palette, "Toolbar.htm", open_palette},
    {paint_color, "Malen.htm", choose_color},
    {paint_line_width, "Malen.htm", choose_line_width},
    {paint_help, editor_page, show_help},
};

static bool run_command(int number)
{
    ReleaseCapture();  // gives up what the mouse is drawing
    if (PictureWindow* window = pic_active_window(client); window && pic_is_window_command(number)) {
        pic_window_command(*window, number);
        return true;
    }
    const auto* command = std::ranges::find(commands, number, &FrameCommand::number);
    if (command == std::end(commands))
        return false;
    if (!pic_show_help_instead(g_hwnd_paint_frame, command->page))
        command->run(number);
    return true;
}

// ---- Menu and toolbar: what they offer depends on the picture on top.

static bool is_offered(int number, const PictureWindow* window)
{
    if (!pic_is_window_command(number))
        return true;
    return window && (number != paint_step_back || !window->picture.steps.empty()) &&
           (number != paint_release_selection || window->picture.selection);
}

static bool is_checked(int number, const PictureWindow* window)
{
    switch (number) {
    case paint_select_nothing:
        return !selects(g_paint_tools.tool);
    case paint_select_rectangle:
    case paint_select_ellipse:
    case paint_select_freehand:
        return g_paint_tools.tool == selecting_tool(number);
    case paint_zoom:
        return window && window->view.zoom != 100;
    case paint_magnify:
        return window && window->magnifies;
    }
    return pic_is_tool_in_hand(number);
}

std::optional<CommandState> pic_command_state(int command)
{
    if (command >= first_window_command && command < first_window_command + 100)
        return std::nullopt;
    const PictureWindow* window = pic_active_window(client);
    return CommandState{is_offered(command, window), is_checked(command, window)};
}

static CommandLook look_of(int command)
{
    static constexpr CommandLook looks[] = {
#include "paint/command_looks.inc"
    };
    const auto* look = std::ranges::find(looks, command, &CommandLook::command);
    return look != std::end(looks) ? *look : CommandLook{};
}

int pic_command_tooltip(int command) { return look_of(command).tooltip; }

static MenuPicture menu_picture(int command)
{
    const int picture = look_of(command).picture;
    return picture < 0 ? MenuPicture{} : MenuPicture{"MENU_PAINT", picture};
}

static HACCEL editor_keys()
{
    static const HACCEL keys = LoadAcceleratorsA(GetModuleHandleA(nullptr), "SHOWACCELS");
    return keys;
}

static void prepare_popup(HMENU popup)
{
    ui_show_menu_states(popup, pic_command_state, menu_picture);
    ui_show_menu_keys(popup, editor_keys());
}

HWND pic_create_toolbar(HWND parent, std::span<const int> commands)
{
    static const ButtonPictures pictures = ui_load_button_pictures("BAR_PAINT");
    std::vector<CommandButton> buttons;
    for (const int command : commands)
        buttons.push_back({command, std::max(look_of(command).picture, 0)});
    return ui_create_toolbar(parent, pictures, buttons);
}

void pic_show_button_states()
{
    if (pic_editor_is_open())
        ui_show_button_states(toolbar, [](int command) -> std::optional<CommandState> {
            return CommandState{is_offered(command, pic_active_window(client)), false};  // no tools among them
        });
}

// ---- The frame

static constexpr int toolbar_commands[] = {
    paint_zoom,        0,          paint_flip,   paint_mirror,     paint_size,    0,
    paint_color_depth, paint_grey, paint_invert, paint_brightness, paint_contrast};

static bool create_windows(HWND frame)
{
    CLIENTCREATESTRUCT request = {nullptr, first_window_command};
    client = CreateWindowExA(WS_EX_CLIENTEDGE, "MDICLIENT", nullptr,
                             WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | WS_HSCROLL | WS_VSCROLL, 0, 0, 0, 0, frame,
                             reinterpret_cast<HMENU>(id_client), GetModuleHandleA(nullptr), &request);
    ShowScrollBar(client, SB_BOTH, FALSE);  // until a picture window sticks out
    toolbar = pic_create_toolbar(frame, toolbar_commands);
    return client && pic_create_info_panel(frame);
}

static int height_of(HWND window)
{
    RECT place;
    GetWindowRect(window, &place);
    return height_of(place);
}

static void lay_out(int width, int height)
{
    constexpr int gap_px = 7;
    const int info_height = height_of(g_pic_info_panel), top = toolbar_height_px + gap_px;
    MoveWindow(toolbar, 0, 0, width, toolbar_height_px, TRUE);
    MoveWindow(g_pic_info_panel, 0, height - info_height, width, info_height, TRUE);
    MoveWindow(client, 0, top, width, std::max(height - top - info_height, 0), TRUE);
}

static LRESULT CALLBACK PaintFrameProc(HWND frame, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_CREATE:
        return create_windows(frame) ? 0 : -1;
    case WM_SIZE:
        if (wparam != SIZE_MINIMIZED)
            lay_out(LOWORD(lparam), HIWORD(lparam));
        return 0;  // else the pictures would get all of the window
    case WM_ACTIVATE:
        if (LOWORD(wparam) != WA_INACTIVE)
            ui_show_owned_windows_in_front(frame);
        break;
    case WM_INITMENUPOPUP:
        if (!HIWORD(lparam))
            prepare_popup(reinterpret_cast<HMENU>(wparam));
        break;
    case WM_MENUSELECT:
    case WM_EXITMENULOOP:
        ui_watch_menu(frame, message, wparam);
        break;
    case WM_NOTIFY:
        ui_tell_command(*reinterpret_cast<NMHDR*>(lparam), pic_command_tooltip);
        return 0;
    case WM_COMMAND:
        if (run_command(LOWORD(wparam)))
            return 0;
        break;
    case WM_CLOSE:
        close_by_user();
        return 0;
    }
    return DefFrameProcA(frame, client, message, wparam, lparam);
}

static void create_frame()
{
    HINSTANCE instance = GetModuleHandleA(nullptr);
    const WindowClass frame = {.name = "FRAME",
                               .procedure = PaintFrameProc,
                               .background = GetSysColorBrush(COLOR_BTNFACE),
                               .icon = 265,
                               .menu = "MENU_SHOW1"};
    pic_register_window_class();
    register_window_class(frame);
    g_hwnd_paint_frame = CreateWindowExA(
        0, frame.name, ui_string(txt::grafikbearbeitung).c_str(), WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN | WS_MAXIMIZE,
        CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT, nullptr, nullptr, instance, nullptr);
}

bool pic_editor_is_open() { return IsWindowVisible(g_hwnd_paint_frame); }

bool pic_is_editor_key(MSG& message)
{
    return TranslateMDISysAccel(client, &message) || TranslateAcceleratorA(g_hwnd_paint_frame, editor_keys(), &message);
}

bool app_open_picture_editor(const std::string& path, std::function<bool(const Dib&)> hand_back)
{
    const Dib picture = load(path);
    if (!picture)
        return false;
    if (!g_hwnd_paint_frame)
        create_frame();
    if (!pic_editor_is_open())
        ShowWindow(g_hwnd_paint_frame, SW_SHOWMAXIMIZED);
    if (!pic_create_image_window(client, path, picture, std::move(hand_back)))
        return close_editor(), false;
    ShowWindow(g_hwnd_main, SW_HIDE);
    g_paint_palette.open();
    return true;
}
