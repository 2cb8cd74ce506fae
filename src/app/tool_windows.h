#pragma once

// At most one floating tool window is open. Dialogs and notices of commands hide it for their time.
void tb_show_tool_window(bool shown);
void tb_open_tool_window(const char* dialog);  // in place of the one before; the name of its template
void tb_close_tool_window();

class ToolWindowPause {
public:
    ToolWindowPause() { tb_show_tool_window(false); }
    ~ToolWindowPause() { tb_show_tool_window(true); }
    ToolWindowPause(const ToolWindowPause&) = delete;
    ToolWindowPause& operator=(const ToolWindowPause&) = delete;
};
