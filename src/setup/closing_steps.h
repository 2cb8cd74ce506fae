#pragma once
#include "setup/install_log.h"
#include "setup/install_run.h"

// What makes the copied files an installation: settings that tell the program where it is, drivers, links, and the
// documents that open with it. From here on the product has the name that its desktop link shows.
void inst_finish_install(InstallRun& run, InstallLog& log);
