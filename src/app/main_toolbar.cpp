#include "app/main_toolbar.h"

#include <commctrl.h>

#include <span>
#include <vector>

#include "app/commands.h"
#include "app/font_boxes.h"
#include "app/settings.h"
#include "ui/help.h"
#include "ui/pictures.h"

struct Button {
    int command;  // 0 = a line between buttons
    int picture;  // its cell in the strip of the set
};

static constexpr Button first_buttons[] = {{289, 0}, {288, 1}, {650, 2}, {260, 21}, {378, 3}, {377, 4},
                                           {409, 5}, {395, 6}, {394, 9}, {385, 25}, {398, 14}};
static constexpr Button professional_buttons[] = {
    {362, 22}, {492, 7},  {920, 20}, {306, 48}, {359, 24},  {307, 26}, {363, 23}, {393, 27}, {392, 17},
    {421, 44}, {457, 28}, {357, 29}, {930, 30}, {358, 31},  {451, 15}, {387, 32}, {391, 18}, {404, 12},
    {405, 13}, {367, 11}, {230, 46}, {419, 45}, {1360, 42}, {384, 38}, {710, 39}, {389, 43}, {285, 47}};
static constexpr Button standard_buttons[] = {
    {362, 22}, {492, 7},  {920, 20}, {306, 58}, {359, 24}, {307, 26}, {},        {930, 30}, {}, {660, 50}, {670, 51},
    {680, 48}, {690, 49}, {730, 52}, {720, 53}, {750, 54}, {740, 55}, {890, 47}, {224, 56}, {}, {285, 57}};

static constexpr int picture_px = 16, button_px = 22,
                     button_height_px = 24;  // so that all find room on a screen of 1024 pixels
static constexpr int boxes_px = 168;         // room for the boxes of font and size
static constexpr int line_px = 8;

static HWND toolbar;
static UniqueImageList pictures, greyed_pictures;

static void add_buttons(std::vector<TBBUTTON>& all, std::span<const Button> buttons)
{
    for (const Button& button : buttons) {
        TBBUTTON added = {};
        added.iBitmap = button.command ? button.picture : line_px;
        added.idCommand = button.command;
        added.fsState = !button.command || app_command_is_built(button.command) ? TBSTATE_ENABLED : 0;
        added.fsStyle = button.command ? BTNS_BUTTON : BTNS_SEP;
        all.push_back(added);
    }
}

HWND tb_create_main_toolbar(HWND frame)
{
    if (toolbar)
        DestroyWindow(toolbar);
    const bool professional = g_switches.professional_toolbar;
    toolbar = CreateWindowExA(0, TOOLBARCLASSNAMEA, nullptr,
                              WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | TBSTYLE_FLAT | TBSTYLE_TOOLTIPS |
                                  CCS_NODIVIDER | CCS_NORESIZE | CCS_NOPARENTALIGN,
                              0, 0, 0, 0, frame, reinterpret_cast<HMENU>(1), GetModuleHandleA(nullptr), nullptr);
    SendMessageA(toolbar, TB_BUTTONSTRUCTSIZE, sizeof(TBBUTTON), 0);
    const char* strip = MAKEINTRESOURCEA(professional ? 401 : 411);
    pictures = ui_load_picture_list(strip);
    greyed_pictures = ui_load_picture_list(strip, picture_px, true);
    SendMessageA(toolbar, TB_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(pictures.get()));
    SendMessageA(toolbar, TB_SETDISABLEDIMAGELIST, 0, reinterpret_cast<LPARAM>(greyed_pictures.get()));
    SendMessageA(toolbar, TB_SETPADDING, 0, MAKELPARAM(button_px - picture_px, button_height_px - picture_px));
    SendMessageA(toolbar, TB_SETBUTTONSIZE, 0, MAKELPARAM(button_px, button_height_px));

    std::vector<TBBUTTON> buttons;
    add_buttons(buttons, first_buttons);
    TBBUTTON gap = {};
    gap.iBitmap = boxes_px;
    gap.fsStyle = BTNS_SEP;
    buttons.push_back(gap);
    add_buttons(buttons, professional ? std::span<const Button>(professional_buttons) : standard_buttons);
    SendMessageA(toolbar, TB_ADDBUTTONSA, buttons.size(), reinterpret_cast<LPARAM>(buttons.data()));

    constexpr int widest_tooltip_px = 400;  // only then do tooltips break their lines
    const auto tooltips = reinterpret_cast<HWND>(SendMessageA(toolbar, TB_GETTOOLTIPS, 0, 0));
    SendMessageA(tooltips, TTM_SETMAXTIPWIDTH, 0, widest_tooltip_px);

    help_attach_toolbar_movies(toolbar, professional);
    tb_create_font_boxes(toolbar);
    return toolbar;
}
