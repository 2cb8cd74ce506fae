#include "setup/installer.h"

int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR, int) { return inst_win_main(); }
