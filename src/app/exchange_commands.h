#pragma once

void app_export_archive(int);
void app_send_by_email(int number);

void app_export_template_and_start(int);
void app_start_template_program(int);
void app_export_catalogue_cd(int);
void app_export_template_cd(int);
