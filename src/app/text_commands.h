#pragma once

// What the menus do with texts.
void app_show_text_sheet(int command);  // 920, 507, 318, 251
void app_insert_text(int);              // 502
void app_show_position(int);            // 307
void app_show_font_dialog(int);         // 223
void app_show_textbox(int);             // 306
void app_show_characters(int);          // 930
void app_bend_text(int);                // 12346
void app_make_text_circle(int);         // 12347
void app_change_text_circle(int);       // 40008, a double click on one of its texts
void app_append_text(int command);      // 245, 401
void app_shape_text(int);               // 246
void app_color_characters(int);         // 651
void app_join_text_with_line(int);      // 229
