#include "print/job_files.h"

#include "support/message.h"

void prt_show_db_job_save_dialog(HWND, const Document&, std::span<const ChosenRecord>)
{
    not_built_yet("Druckauftrag speichern");
}
