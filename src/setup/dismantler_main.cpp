#include "setup/uninstaller.h"
#include "support/libraries.h"

int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR, int)
{
    load_only_trusted_libraries();
    return uninst_win_main();
}
