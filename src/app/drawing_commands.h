#pragma once

// Commands for what is drawn, that go on with the mouse on the label, and what is pasted there.
void app_show_line_sheet(int command);  // 385, 432, 158 and those of single shapes and polygons
void app_change_line_width(int);        // 197
void app_draw_form(int command);        // without asking how it is to look
void app_draw_freehand(int);            // 384
void app_frame_work_area(int);          // 206
void app_cut_out_picture(int);          // 157
void app_crop_picture(int);             // 342
void app_split_text(int);               // 440
void app_make_same_size(int command);   // 791, 236, 274
void app_rotate_freely(int command);    // 282, 281, 283
void app_paste(int command);            // 1570, 412, 411
