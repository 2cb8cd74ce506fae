#pragma once
#include <windows.h>

#include <span>

// What the floating tool windows offer.

struct ToolButton {
    int command;
    const char* picture;
    int text = 0;  // of its tooltip; 0 = the string with the number of the command
};

struct ToolWindow {
    int title;
    std::span<const ToolButton> buttons;
    int opened_by[21] = {};       // commands that bring the window up
    const HWND* frame = nullptr;  // gets the commands, if they are not those of the main window
};

std::span<const ToolWindow> tb_tool_windows();  // of the main window
extern const ToolWindow tb_paint_palette;       // of the picture editor
