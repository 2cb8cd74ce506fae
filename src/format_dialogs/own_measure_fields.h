#pragma once
#include <windows.h>

#include "formats/own_measures.h"
#include "formats/printer_margins.h"
#include "strings_main.h"
#include "support/measure.h"
#include "ui/dialog_look.h"

// The measures of own formats as fields of dialogs. In all of them the controls have the same numbers.

constexpr int id_round = 311, id_ring = 312, id_unit_mm = 401, id_unit_inch = 402, id_own_picture = 800;

constexpr DialogControl own_measure_controls[] = {
    {501, txt::typ},
    {502, txt::bezeichnung_2320},
    {601, txt::blattbreite},
    {602, txt::blatthoehe},
    {603, txt::seitenrand},
    {604, txt::oberer_rand},
    {605, txt::anzahl_in_zeile},
    {606, txt::anzahl_in_spalte},
    {607, txt::breite_8300},
    {608, txt::hoehe_2400},
    {609, txt::horizontalabstand},
    {610, txt::vertikalabstand},
    {611, txt::etiketten},
    {id_round, txt::runde_etiketten_2430},
    {id_ring, txt::innenkreis},
    {123, txt::einheit},
    {id_unit_mm, txt::mm_32576},
    {id_unit_inch, txt::inch_32574},
};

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
