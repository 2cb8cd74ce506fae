#include "app/tool_windows.h"

void tb_show_tool_window(bool) {}
