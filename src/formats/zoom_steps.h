#pragma once
#include <array>

#include "ui/command_numbers.h"

// The steps of the zoom menu
struct ZoomStep {
    int command;  // in the menu "Ansicht"
    int percent;
    double divisor;  // label units in a screen pixel
};
inline constexpr std::array<ZoomStep, 9> zoom_steps = {{{command_zoom_33, 33, 3},
                                                        {command_zoom_45, 45, 2.5},
                                                        {command_zoom_50, 50, 2},
                                                        {command_zoom_75, 75, 1.5},
                                                        {command_full_size, 100, 1},
                                                        {command_zoom_150, 150, 0.75},
                                                        {command_zoom_200, 200, 0.5},
                                                        {command_zoom_300, 300, 0.33},
                                                        {command_zoom_400, 400, 0.25}}};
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
