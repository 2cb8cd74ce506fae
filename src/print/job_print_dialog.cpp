#include "print/job_print_dialog.h"

#include "support/message.h"

void prt_show_job_print_dialog(HWND, HWND, const TextReplacement&) { not_built_yet("Gespeicherte Aufkleber drucken"); }
void prt_show_job_preview(HWND, HWND, const TextReplacement&) { not_built_yet("Vorschau gespeicherter Aufkleber"); }
