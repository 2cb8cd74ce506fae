#pragma once
#include <windows.h>

// The user marks labels and parts on a map of the sheet. Then the element clipboard is copied onto them, or they are
// emptied. Where the whole label is copied, the user is asked whether what others have more goes.
enum class LabelChoice { copy, clear };
void doc_show_label_choice_dialog(HWND owner, LabelChoice purpose, bool whole_label = false);
