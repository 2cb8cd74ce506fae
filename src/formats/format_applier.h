#pragma once
#include <windows.h>

#include "formats/sheet_format.h"

struct FormatRecord;

SIZE display_size();  // pixels of the main display

// The sheet that a record of the database or of the own formats describes, with the zoom in which a display of that
// size first shows it. The group is that of `SheetFormat`.
SheetFormat fmt_apply_record(const FormatRecord& record, int group, SIZE display = display_size());

// The largest zoom at which the whole label is seen. Formats without sheet panel keep theirs.
void fmt_choose_default_zoom(SheetFormat& format, SIZE display = display_size());

// Large sheets are not shown in the largest steps of the zoom menu.
bool fmt_allows_zoom(const SheetFormat& format, int percent);

// The zoom in percent for a document stored with another display or format: small ones grow to the next step while the
// whole label is seen.
int fmt_fit_zoom(const SheetFormat& format, int percent, SIZE display = display_size());
