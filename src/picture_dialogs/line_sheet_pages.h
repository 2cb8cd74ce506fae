#pragma once
#include <windows.h>

#include <optional>

#include "canvas/tool_mode.h"
#include "picture/shapes.h"

// The two pages of the line sheet. Each acts on the selection, or says what is drawn next.

constexpr int first_box_preset = 2;  // polygons before it are drawn by clicks

struct LineSheet {
    bool has_selection;
    ShapeForm form = form_line;     // what the line page draws next
    int preset = first_box_preset;  // what the polygon page draws next
    bool with_handles = false;      // at the corners of such a polygon; those drawn by clicks have them
    ToolMode tool = ToolMode::draw_shape;
    int corner_mm = 5;
};

INT_PTR CALLBACK LinePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);
INT_PTR CALLBACK PolygonPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);

// What a menu command draws
std::optional<ShapeForm> form_of_command(int command);
std::optional<int> preset_of_command(int command);
