#pragma once

// Commands that set up the work surface: help over the label and the areas in which it is edited.
void app_show_view_aids(int command);  // grid, points, centre of cards or division of register sheets
void app_edit_help_lines(int);
void app_make_help_lines(int);
void app_set_up_work_area(int command);  // its size, or which one is in force
