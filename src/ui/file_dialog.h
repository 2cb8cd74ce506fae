#pragma once
#include "ui/choosers.h"
#include "ui/dialog_look.h"

// Our pages in the system's file dialogs. They stand below its own controls and look like all dialogs.

// For the first line of a page's procedure: keeps the record of the FileChoice for dialog_record, and lets the page do
// without messages that come before it has one.
bool ui_begin_file_page(HWND page, UINT message, LPARAM lparam);
// The system's buttons and labels in our words; at CDN_INITDONE.
void ui_name_file_dialog(HWND page, int confirm, int file_kind);
void ui_set_file_dialog_text(HWND dialog, int control, const std::string& text);  // of one of the system's controls
std::string ui_marked_file(HWND page);  // its path; empty when no file is marked

// The system's save dialog with the help page and the movie of what is saved.
std::optional<std::string> ui_show_save_dialog(HWND owner, FileChoice& choice, const DialogLook& look);
