#pragma once

void app_create_database(int);
void app_open_database(int);
void app_change_database(int);
void app_convert_database(int);
void app_show_records(int);
void app_edit_records(int);
void app_print_records(int);
void app_arrange_fields(int);
void app_take_text_from_database(int);
void app_manage_series(int);
