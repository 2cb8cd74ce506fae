#pragma once
#include <windows.h>

#include "support/text.h"

// Questions in the program's own dialogs.
bool ui_ask_yes_no(HWND owner, const UiText& text, const UiText& caption);
// Before something is deleted or replaced for good. Enter alone keeps it: it may have been pressed twice.
bool ui_may_be_lost(HWND owner, const UiText& question, const UiText& caption);
// True where no file has that name, or the user gives the one that has it away.
bool ui_may_replace(HWND owner, const std::string& path, const UiText& caption);
// Before a dialog closes without what the user has gathered or typed in it.
bool ui_may_drop_entries(HWND dialog);
enum class Answer { cancel, yes, no };
Answer ui_ask_yes_no_cancel(HWND owner, const UiText& text, const UiText& caption, bool about_loss = false);

// Tells something in a small window that closes itself after 1.8 seconds. Owned by the window with the focus.
void ui_show_notice(const UiText& text);

// Tests answer and look at what is asked and noticed by putting their own functions here.
extern Answer (*show_question)(HWND owner, const std::string& text, const std::string& caption, bool with_cancel);
extern void (*show_notice)(HWND owner, const std::string& text);
