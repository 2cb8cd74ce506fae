#pragma once

// Commands that change the selected elements at once or by a dialog.
void app_maximize(int);                 // 224
void app_stretch(int command);          // 252, 225, 426, 428, 430, 431
void app_stretch_by_dialog(int);        // 238
void app_choose_printed(int);           // 629
void app_let_leave_label(int command);  // 343, 344
void app_keep_in_place(int command);    // 321, 322
void app_join_texts(int);               // 570
void app_show_size(int);                // 980
void app_show_placement(int);           // 325
void app_show_spacing(int command);     // 890, 269, 420
