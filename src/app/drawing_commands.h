#pragma once
#include "app/command_steps.h"
#include "doc/element_record.h"

// Commands for what is drawn, that go on with the mouse on the label, and what is pasted there.
void app_show_line_sheet(int command);  // for lines, shapes and polygons, at the page of the command
void app_choose_look(CommandDialog::Work work, void (*show_dialog)());  // who is drawing goes on with it
void app_change_line_width(int);
void app_draw_form(int command);  // also by hand; without asking how it is to look
void app_frame_work_area(int);
void app_cut_out_picture(int);
void app_crop_picture(int);
bool app_can_be_cropped(const ElementRecord& element);
void app_split_text(int);
void app_make_same_size(int command);  // in both directions or one
void app_rotate_freely(int command);   // about a corner or the centre
bool app_turns_about_corner(const ElementRecord& element);
bool app_turns_about_far_corner(const ElementRecord& element);
bool app_turns_about_centre(const ElementRecord& element);
void app_paste(int command);  // texts, pictures or both
