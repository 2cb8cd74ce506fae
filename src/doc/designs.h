#pragma once
#include <windows.h>

#include <string>

// The program's own forms (".dsx") lie in its folder of templates. Like all templates they open as new documents, so
// that saving never writes over them.

// The name of a document that was made from a template. Empty when there is such a file already: saving then asks for
// a name in place of writing over somebody's work.
std::string doc_name_after_template(const std::string& path, const char* extension);

bool doc_show_design_dialog(HWND owner);  // the user chooses one; false when none was opened
