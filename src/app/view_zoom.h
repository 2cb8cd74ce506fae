#pragma once
#include <windows.h>

#include "doc/open_document.h"
#include "formats/zoom_steps.h"

// How large the open label is shown.

void app_lay_out();  // after whatever changes the size of the label or of the window
void app_set_zoom(const ZoomStep& step);
void app_zoom_in();  // to the next step; the user goes on typing, and a tool stays armed
void app_zoom_out();
void app_show_whole_label();                   // as large as the window allows; stays so when the window changes
void app_switch_sheet_view();                  // the sheet with all its labels in place of the one being edited
void app_show_with_overview();                 // in the usual size, which leaves room for the overview of the sheet
void app_show_opened_document();               // in the view that it was saved with, single labels whole
DocumentEvents::ShowAsBefore app_keep_view();  // see DocumentEvents

// The zoom divisor at which a label of that size in label units fills the area.
double app_filling_zoom(SIZE area_px, SIZE label);
