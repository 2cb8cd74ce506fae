#pragma once
#include "app/commands.h"
#include "strings_main.h"

// Commands that change the selected elements at once or by a dialog.
void app_maximize(int);
void app_stretch(int command);  // to one edge of the label or two
bool app_stretches_across(const ElementRecord& element);
bool app_stretches_down(const ElementRecord& element);
void app_let_leave_label(int command);  // or no longer
void app_keep_in_place(int command);    // or no longer
void app_join_texts(int);
bool app_takes_size(const ElementRecord& element);
void app_show_placement(int);
void app_show_spacing(int command);  // between lines, between elements or to the edges

inline constexpr Needed stretched_across = {txt::bitte_waehlen_sie_ein_element_aus_mit_2952, 1, INT_MAX,
                                            app_stretches_across, true},
                        stretched_down = {txt::bitte_waehlen_sie_ein_element_aus_mit_2952, 1, INT_MAX,
                                          app_stretches_down, true};
