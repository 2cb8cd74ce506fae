#pragma once

// Commands that set up the work surface: help over the label and the areas in which it is edited.
void app_show_view_aids(int command);  // 1130 grid, 1210 points, 163 division of register sheets
void app_show_preset_lines(int command);
void app_edit_help_lines(int);           // 268
void app_make_help_lines(int);           // 410
void app_set_up_work_area(int command);  // 235 its size, 205 which is in force
void app_enlarge_work_surface(int command);
