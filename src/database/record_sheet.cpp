#include "database/record_sheet.h"

#include "support/message.h"

void dbs_show_db_print_sheet(HWND) { not_built_yet("Datensätze drucken"); }
