#pragma once
#include <functional>
#include <string>

#include "print_jobs/job_files.h"
#include "ui/dialog_look.h"
#include "ui/property_sheet.h"

// The first page of the wizards that print stored jobs: the user picks one, sees what was noted about it, or deletes
// it.
struct JobChoice {
    JobKind kind;
    DialogLook look;
    std::function<bool(HWND page, const std::string& name)> open;  // called at "Weiter"; false: the user was told
};
SheetPage prt_job_choice_page(JobChoice& choice);
