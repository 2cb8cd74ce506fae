#pragma once

// Commands that print the open document.
void app_print_document(int);
void app_preview_document(int);
void app_adjust_printer(int);

void app_compose_sheet(int);  // sheets of stored labels
