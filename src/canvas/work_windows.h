#pragma once
#include <windows.h>

// The three windows of the work surface inside the main frame: the desk, which carries the rulers and scrolls; on it
// the canvas, as large as the label; beside it the panel with the overview of the sheet.
void canvas_register_classes();
void canvas_create_windows(HWND frame);
void canvas_frame_resized(int client_width, int client_height);  // of the main frame
void canvas_divide_frame();                                      // between desk and panel, before they are moved
void canvas_update_layout();                                     // after a change of zoom, format, orientation or view
void canvas_repaint_area(const RECT& area);                      // of the canvas, in its pixels
void canvas_hide_windows(bool hidden);                           // while a dialog that takes the whole window is open

void canvas_show_object_menu();             // at the pointer
void canvas_show_object_menu_at_element();  // that is selected or being written

void canvas_scroll_desk(int bar, int code);    // SB_VERT or SB_HORZ; as its scroll bar does
void canvas_scroll_to_show(const RECT& area);  // of the canvas: as little as it takes

LRESULT CALLBACK TextMainWinProc(HWND desk, UINT message, WPARAM wparam, LPARAM lparam);
LRESULT CALLBACK TextMainSelProc(HWND panel, UINT message, WPARAM wparam, LPARAM lparam);
LRESULT CALLBACK TextChildProc(HWND canvas, UINT message, WPARAM wparam, LPARAM lparam);
