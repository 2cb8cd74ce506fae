#include "app/tool_windows.h"

void tb_show_tool_window(bool) {}
void tb_open_tool_window(const char*) {}
void tb_close_tool_window() {}
