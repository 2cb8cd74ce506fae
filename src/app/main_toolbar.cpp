#include "app/main_toolbar.h"

#include <vector>

#include "app/command_toolbar.h"
#include "app/font_boxes.h"
#include "app/settings.h"

static constexpr int boxes_px = 168;  // room for the boxes of font and size

static constexpr CommandButton first_buttons[] = {{289, 0}, {288, 1}, {650, 2}, {260, 21}, {378, 3}, {377, 4},
                                                  {409, 5}, {395, 6}, {394, 9}, {385, 25}, {398, 14}};
static constexpr CommandButton professional_buttons[] = {
    {362, 22}, {492, 7},  {920, 20}, {306, 48}, {359, 24},  {307, 26}, {363, 23}, {393, 27}, {392, 17},
    {421, 44}, {457, 28}, {357, 29}, {930, 30}, {358, 31},  {451, 15}, {387, 32}, {391, 18}, {404, 12},
    {405, 13}, {367, 11}, {230, 46}, {419, 45}, {1360, 42}, {384, 38}, {710, 39}, {389, 43}, {285, 47}};
static constexpr CommandButton standard_buttons[] = {
    {362, 22}, {492, 7},  {920, 20}, {306, 58}, {359, 24}, {307, 26}, {},        {930, 30}, {}, {660, 50}, {670, 51},
    {680, 48}, {690, 49}, {730, 52}, {720, 53}, {750, 54}, {740, 55}, {890, 47}, {224, 56}, {}, {285, 57}};

static HWND toolbar;
static ButtonPictures pictures;

HWND tb_create_main_toolbar(HWND frame)
{
    constexpr int narrow_screen_px = 800;  // would cut off the set for professionals
    if (toolbar)
        DestroyWindow(toolbar);
    if (g_switches.professional_toolbar && GetSystemMetrics(SM_CXSCREEN) <= narrow_screen_px)
        app_set_switch(*app_find_switch(285), false);
    const bool professional = g_switches.professional_toolbar;
    const char* strip = MAKEINTRESOURCEA(professional ? 401 : 411);
    pictures = {ui_load_picture_list(strip), ui_load_picture_list(strip, 16, true)};

    std::vector<CommandButton> buttons(std::begin(first_buttons), std::end(first_buttons));
    buttons.push_back({0, boxes_px});
    const std::span<const CommandButton> others =
        professional ? std::span<const CommandButton>(professional_buttons) : standard_buttons;
    buttons.insert(buttons.end(), others.begin(), others.end());
    toolbar = ui_create_toolbar(frame, pictures, buttons);
    tb_create_font_boxes(toolbar);
    return toolbar;
}
