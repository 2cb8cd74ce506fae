#include <windows.h>

#include "app/startup.h"
#include "support/libraries.h"

int WINAPI WinMain(HINSTANCE instance, HINSTANCE, LPSTR command_line, int show)
{
    load_only_trusted_libraries();
    return app_win_main(instance, command_line, show);
}
