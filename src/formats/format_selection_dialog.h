#pragma once
#include <windows.h>

// Here a new document begins: the user finds a label sheet among all formats, by its kind, brand or own number, sees it
// on paper and as a label behind the dialog, and can take a ready-made template of it.

enum class FormatPurpose {
    new_document,
    file_search,  // labels on that sheet are looked for: no templates, no other files
};

// False: the user cancelled, and what was open before is open again.
bool fmt_show_selection_dialog(HWND owner, FormatPurpose purpose = FormatPurpose::new_document);
