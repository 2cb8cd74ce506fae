#include "setup/installer.h"
#include "support/libraries.h"

int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR, int)
{
    load_only_trusted_libraries();
    return inst_win_main();
}
