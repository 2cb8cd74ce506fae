#pragma once
#include "app/commands.h"
#include "strings_main.h"

// What the menus do with texts.
void app_show_text_sheet(int command);  // font, spacing, attributes or the text itself
void app_insert_text(int);
void app_show_position(int);
void app_insert_text_box(int);
void app_show_characters(int);
void app_bend_text(int);
void app_make_text_circle(int);
void app_change_text_circle(int);   // also by a double click on one of its texts
void app_append_text(int command);  // a text or ordinal numbers
void app_join_text_with_line(int);
bool app_is_plain_text(const ElementRecord& element);
inline constexpr Needed plain_texts =
    or_typed_text({txt::bitte_markieren_sie_mindestens_einen_32891, 1, INT_MAX, app_is_plain_text, true});
