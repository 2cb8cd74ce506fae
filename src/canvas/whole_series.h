#pragma once
#include <windows.h>

#include "barcode/series.h"
#include "ui/questions.h"

// What the user changes on a later label of a series may be meant for the labels from there on. He sees the series as
// they would be: all of them, or those that he gets with "no".
Answer canvas_ask_for_whole_series(HWND owner, const Elements& whole, const Elements& otherwise);

// The same after numbers have got another colour, on the open label and with it on those before. Where he wants it from
// here on, the series is split. Size and font are mostly meant for all: nobody is asked about these. False: he wants
// neither.
bool canvas_settle_new_colors(const Document& before, Document& document);
