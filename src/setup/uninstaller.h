#pragma once
#include <windows.h>

#include <string>

#include "setup/wizard_look.h"

// The program `Dismantler`. The installer puts it into the Windows folder, for each program folder under another name;
// the log beside it is named like it.
int uninst_win_main();

// What was installed, as the log tells. Folders end with a backslash.
struct UninstallRun {
    std::string windows_folder, log;
    std::string program_folder, program_name;  // the name without ".exe"
    std::string group_name;
    bool for_all = true;  // false: others go on working with the program folder, and only this computer forgets it
};

UninstallRun uninst_read_log(const std::string& log);

// Deletes only what was installed. What users have made, set or measured stays, with the folders it is in. False when
// the program group could not be deleted, or the log names no program folder.
bool uninst_delete_program(const UninstallRun& run, FileProgress& progress);

void uninst_run_wizard(HWND owner, UninstallRun& run);

void uninst_delete_itself(const std::string& own);
