#pragma once
#include <windows.h>

#include <string>

struct Document;

// The document of the main window and the label files that the user opens and saves.

// Opens a label file in place of the open document, whose changes were asked about before. A template becomes a new
// document of its name. False: the user was told.
bool file_load_document(const std::string& path);

// The same after the question; also false when the user stays with the open document.
bool file_open_document(const std::string& path);

// Before the open document, or its copy, is written under that name: the series of a single label that becomes a sheet
// go on to all labels.
void file_suit_kind(Document& document, const std::string& path);

// Writes the document; the extension tells whether all of the sheet or the current label alone. The document then has
// that name, unless it is a sheet of which only a label was written. False: the user was told.
bool file_save_document(const std::string& path);

// The label that was written last out of a sheet that stays unsaved. Asked for once; empty when there is none.
std::string file_take_saved_label();

// Where the open document belongs. Empty when it has no file yet, or nothing can be saved there: those out of e-mails
// and .zip files are write-protected, and their folder is soon gone.
std::string file_home_of_document();

// The question before a file is replaced. It tells when somebody else has changed the file since it was opened here.
// Who changes it after the answer is not overwritten.
bool file_may_be_written(HWND owner, const std::string& path);
// The same where the user has agreed already, or saves what he has open: asks only in that case.
bool file_may_be_written_again(HWND owner, const std::string& path);

// To the recycle bin, with its own pictures unless another label shows them. False: it is there still.
bool file_delete(HWND owner, const std::string& path);
