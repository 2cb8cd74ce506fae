#pragma once
#include <windows.h>

#include <span>

#include "database/chosen_records.h"
#include "doc/document.h"

// Saves a choice of records as a print job that can be printed again later.
void prt_show_db_job_save_dialog(HWND owner, const Document& label, std::span<const ChosenRecord> records);
