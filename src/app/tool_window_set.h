#pragma once
#include <span>

// What the floating tool windows offer.

struct PaintButton {
    int command;  // of the picture editor
    const char* picture;
    int tooltip;
};

struct ToolWindow {
    int title;
    std::span<const int> commands;
    int opened_by[21] = {};  // commands that bring the window up
    std::span<const PaintButton> paint_buttons = {};
};

std::span<const ToolWindow> tb_tool_windows();  // of the main window
extern const ToolWindow tb_paint_palette;       // of the picture editor
