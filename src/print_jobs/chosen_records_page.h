#pragma once
#include "database/record_page.h"
#include "ui/dialog_look.h"
#include "ui/property_sheet.h"

// The last page of a wizard: the records that are about to be printed. Here they get copies and back sides, are
// previewed, kept as a print job and printed. The wizard stays open for the next print.
struct ChosenRecordsPage {
    const DialogLook& look;
    RecordPage page;
    std::vector<ChosenRecord> records = {};  // listed when it comes up; what the user makes of them is in the list
    bool lacks_new = false;                  // the table has others since the job was saved, and the page says so
    bool printed = false;
};
SheetPage dbs_chosen_records_page(ChosenRecordsPage& record, const char* dialog, int title);
