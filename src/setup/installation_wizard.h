#pragma once
#include "setup/install_run.h"

// Asks, copies, and sets up the network use if wanted. Returns when the user is done with it.
void inst_run_wizard(InstallRun& run);
