#pragma once
#include <span>

// What the floating tool windows offer.

struct ToolWindow {
    int title;
    std::span<const int> commands;
    int opened_by[21] = {};  // commands that bring the window up
};

std::span<const ToolWindow> tb_tool_windows();  // of the main window
extern const ToolWindow tb_paint_palette;       // of the picture editor
