#pragma once

void app_enter_into_catalogue(int);
void app_search_catalogue(int);
void app_copy_catalogue(int);
