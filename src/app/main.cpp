#include <windows.h>
#include <shlwapi.h>

#include "app/startup.h"
#include "support/libraries.h"

int WINAPI WinMain(HINSTANCE instance, HINSTANCE, LPSTR, int show)
{
    load_only_trusted_libraries();
    return app_win_main(instance, PathGetArgsW(GetCommandLineW()), show);
}
