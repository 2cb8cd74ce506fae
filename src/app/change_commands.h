#pragma once
#include "doc/element_record.h"

// Commands that change the selected elements at once or by a dialog.
void app_maximize(int);
void app_stretch(int command);          // to one edge of the label or two
void app_let_leave_label(int command);  // or no longer
void app_keep_in_place(int command);    // or no longer
void app_join_texts(int);
bool app_takes_size(const ElementRecord& element);
void app_show_placement(int);
void app_show_spacing(int command);  // between lines, between elements or to the edges
