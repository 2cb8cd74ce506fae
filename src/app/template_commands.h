#pragma once

void app_create_input_fields(int);
void app_show_own_page(int number);  // a command that only shows its help page
