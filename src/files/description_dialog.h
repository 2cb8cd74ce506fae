#pragma once
#include <windows.h>

void doc_show_description_dialog(HWND owner);  // of the open document, and what of it is printed
