#pragma once
#include <array>

// The steps of the zoom menu
struct ZoomStep {
    int command;  // in the menu "Ansicht"
    int percent;
    double divisor;  // label units in a screen pixel
};
inline constexpr std::array<ZoomStep, 9> zoom_steps = {{{1480, 33, 3},
                                                        {1490, 45, 2.5},
                                                        {1500, 50, 2},
                                                        {1510, 75, 1.5},
                                                        {1520, 100, 1},
                                                        {1530, 150, 0.75},
                                                        {1540, 200, 0.5},
                                                        {1550, 300, 0.33},
                                                        {1560, 400, 0.25}}};
constexpr int whole_page_percent = 999;  // in place of a step: the label fills the window

constexpr ZoomStep zoom_step_of_command(int command)  // 100 % for any other command
{
    for (const ZoomStep& step : zoom_steps)
        if (step.command == command)
            return step;
    return zoom_steps[4];
}
constexpr ZoomStep zoom_step_of_percent(int percent)  // 100 % for any other number
{
    for (const ZoomStep& step : zoom_steps)
        if (step.percent == percent)
            return step;
    return zoom_steps[4];
}
