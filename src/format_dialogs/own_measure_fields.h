#pragma once
#include <windows.h>

#include "formats/own_measures.h"
#include "formats/printer_margins.h"
#include "support/measure.h"
#include "ui/dialog_look.h"

// The measures of own formats as fields of dialogs. In all of them the controls have the same numbers.

// A format while the user types its measures
struct OwnFormatFields {
    SheetFormat format;    // with these measures; shown in the dialog's picture
    OwnMeasures measures;  // as typed; negative = nothing yet
    OwnMeasureBounds bounds;
    PrinterMargins shown_margins = {};  // in the picture, 0 = not shown
    MeasureUnit unit = measure_unit == MeasureUnit::inch ? MeasureUnit::inch : MeasureUnit::mm;
    bool filling = false;  // the program writes into the fields, not the user
};

// For dialogs that have some or all of the fields. The record must live as long as the dialog.
void fmt_set_up_own_fields(HWND dialog, OwnFormatFields& fields);
void fmt_show_own_fields(HWND dialog, OwnFormatFields& fields);

// Follows what the user types and clicks there. True when it was one of these fields.
bool fmt_follow_own_fields(HWND dialog, OwnFormatFields& fields, int control, int code);

void fmt_focus_measure(HWND dialog, OwnMeasure measure);
