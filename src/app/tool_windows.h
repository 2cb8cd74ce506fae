#pragma once

// At most one floating tool window is open. Dialogs of commands hide it for their time.
void tb_show_tool_window(bool shown);
