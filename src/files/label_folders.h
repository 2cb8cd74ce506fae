#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

#include "files/file_list.h"

// Folders of label files lie side by side in the data folder.

// When that is gone the user says where it is now. False: he does without it this time.
bool file_look_for_data_folder(HWND owner);
// Where a dialog begins: the folder that was chosen there last, or the data folder when there is none or it is gone.
std::string file_first_folder(HWND owner, const std::string& last);

std::vector<std::string> file_label_folders();  // their names
std::string file_last_folder();                 // the whole path of the one that the user has opened last
// The user names a new one. Gives its name once it is there.
std::optional<std::string> file_show_new_folder_dialog(HWND owner);

// What the user has typed as the name of a label file, without the extension. Empty: it cannot be one, and he was told.
std::string file_typed_name(HWND dialog, int field, const std::string& extension);

// After a question. Both give false when nothing was deleted.
bool file_delete_selected_folder(HWND owner, const std::string& name);
bool file_delete_selected(HWND owner, const FileListEntry& file);
