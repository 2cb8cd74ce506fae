#include "app/menus.h"

#include <shlwapi.h>

#include "app/commands.h"
#include "doc/recent_files.h"
#include "ui/command_bars.h"
#include "ui/main_window.h"

// Where the picture of a command lies in the two strips, which count on from one to the other. Commands of the object
// menu that act as another one have its picture.
static constexpr struct {
    int command, cell;
} menu_pictures[] = {
    {260, 0},   {255, 1},   {210, 2},    {460, 4},    {288, 5},    {1582, 5},   {289, 6},    {1581, 6},   {161, 7},
    {147, 8},   {258, 9},   {654, 9},    {657, 9},    {220, 10},   {448, 11},   {642, 11},   {196, 12},   {870, 13},
    {495, 14},  {940, 15},  {600, 16},   {497, 17},   {550, 18},   {496, 19},   {950, 20},   {315, 21},   {367, 22},
    {399, 23},  {286, 24},  {299, 27},   {251, 28},   {502, 28},   {930, 29},   {358, 30},   {248, 31},   {910, 32},
    {990, 33},  {1100, 34}, {453, 35},   {452, 36},   {385, 37},   {433, 37},   {435, 37},   {444, 37},   {645, 37},
    {646, 37},  {384, 38},  {158, 39},   {436, 39},   {437, 39},   {438, 39},   {439, 39},   {441, 39},   {442, 39},
    {443, 39},  {647, 39},  {648, 39},   {649, 39},   {410, 40},   {1130, 41},  {1210, 42},  {268, 43},   {163, 44},
    {1140, 45}, {1170, 46}, {1190, 47},  {162, 48},   {960, 49},   {407, 50},   {226, 51},   {165, 52},   {401, 53},
    {1360, 54}, {780, 55},  {790, 56},   {411, 57},   {412, 57},   {1570, 57},  {290, 59},   {525, 60},   {529, 60},
    {533, 60},  {730, 60},  {526, 61},   {530, 61},   {534, 61},   {720, 61},   {420, 62},   {750, 63},   {740, 64},
    {382, 65},  {383, 66},  {318, 67},   {359, 67},   {890, 68},   {269, 69},   {660, 70},   {670, 71},   {680, 72},
    {690, 73},  {231, 74},  {232, 75},   {510, 76},   {520, 77},   {307, 79},   {492, 80},   {651, 80},   {980, 81},
    {920, 82},  {247, 83},  {284, 84},   {211, 85},   {12346, 86}, {246, 87},   {12347, 88}, {229, 89},   {440, 90},
    {570, 91},  {341, 92},  {157, 93},   {272, 94},   {224, 95},   {238, 96},   {791, 97},   {236, 98},   {274, 99},
    {282, 100}, {169, 101}, {590, 102},  {710, 103},  {621, 104},  {347, 105},  {348, 106},  {349, 107},  {418, 108},
    {378, 109}, {377, 110}, {250, 111},  {261, 112},  {270, 113},  {662, 114},  {370, 115},  {360, 116},  {661, 118},
    {235, 119}, {206, 120}, {205, 121},  {287, 122},  {345, 123},  {1370, 124}, {398, 125},  {445, 126},  {1380, 126},
    {616, 127}, {617, 127}, {1410, 127}, {1420, 127}, {1430, 127}, {1440, 127}, {1450, 127}, {1460, 127}, {1470, 127},
    {560, 128}, {505, 129}, {304, 130},  {506, 130},  {245, 131},  {507, 132},  {281, 133},  {283, 134},  {430, 135},
    {428, 136}, {431, 137}, {426, 138},  {152, 140},  {650, 141},  {622, 142},  {625, 143},  {153, 144},  {629, 145},
    {277, 146}, {636, 147}, {302, 148},  {701, 149},  {303, 150},  {305, 151},  {306, 152},  {325, 153},  {342, 154},
    {343, 155}, {344, 156}, {1588, 157}, {322, 158},  {321, 159},  {252, 160},  {225, 161},  {639, 162},  {171, 3}};
static constexpr int cells_in_first_strip = 157;

static int picture_cell(int number)
{
    for (const auto& picture : menu_pictures)
        if (picture.command == number)
            return picture.cell;
    const Command* command = app_find_command(number);
    return command && command->acts_as ? picture_cell(command->acts_as) : -1;
}

static MenuPicture menu_picture(int number)
{
    const int cell = picture_cell(number);
    if (cell < 0)
        return {};
    return cell < cells_in_first_strip ? MenuPicture{"MENU__ALL", cell}
                                       : MenuPicture{"MENU__ALL2", cell - cells_in_first_strip};
}

static constexpr int first_recent_file = 9001, recent_files_end = 279;  // the latter is the empty item behind them

// What is too long for the screen is left out of the middle: the name of the file counts.
static std::string menu_text_of_path(const std::string& path)
{
    constexpr int most_characters = 100;
    char shown[most_characters + 1];
    PathCompactPathExA(shown, path.c_str(), sizeof shown, 0);
    std::string text;
    for (const char* letter = shown; *letter; ++letter)
        text.append(*letter == '&' ? 2 : 1, *letter);  // a single one would underline the next letter
    return text;
}

static void fill_recent_files(HMENU popup)
{
    for (int i = 0; i < max_recent_files; ++i)
        DeleteMenu(popup, first_recent_file + i, MF_BYCOMMAND);
    const auto files = doc_recent_files();
    for (int i = 0; i < max_recent_files; ++i)
        if (!files[i].empty()) {
            const std::string text = (i < 9 ? " " : "") + std::to_string(i + 1) + ". " + menu_text_of_path(files[i]);
            InsertMenuA(popup, recent_files_end, MF_BYCOMMAND | MF_STRING, first_recent_file + i, text.c_str());
        }
}

void app_prepare_popup(HMENU popup)
{
    if (GetMenuState(popup, recent_files_end, MF_BYCOMMAND) != static_cast<UINT>(-1) &&
        GetMenuItemID(popup, GetMenuItemCount(popup) - 1) == recent_files_end)
        fill_recent_files(popup);

    const auto state_of = [](int number) -> std::optional<CommandState> {
        return CommandState{app_command_available(number), app_command_checked(number)};
    };
    ui_show_menu_states(popup, state_of, menu_picture);
}

void app_show_context_menu(POINT screen)
{
    static const HMENU object_menu = LoadMenuA(GetModuleHandleA(nullptr), "IDR_MENU1");
    SetForegroundWindow(g_hwnd_main);
    TrackPopupMenu(GetSubMenu(object_menu, 0), TPM_RIGHTBUTTON, screen.x, screen.y, 0, g_hwnd_main, nullptr);
    PostMessageA(g_hwnd_main, WM_NULL, 0, 0);
}
