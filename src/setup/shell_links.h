#pragma once
#include <string>

// Links to installed files, on the desktop and in a group of the start menu.

std::string desktop_folder();                                // of all users: who installs is often an administrator
std::string program_group_folder(const std::string& group);  // in the start menu of all users

// Makes "TITLE.lnk" in that folder, replacing one of the same title. Characters that no file name has are left out.
bool inst_create_shell_link(const std::string& folder, const std::string& title, const std::string& target,
                            const std::string& description = "");

// Deletes the links in a folder that lead to the uninstaller, to the program and what lies beside it, or to what is no
// longer there. Those to the labels of users in folders below stay.
void delete_program_links(const std::string& folder, const std::string& program_folder, const std::string& uninstaller);

// Tests put their own function here: where the system has a folder, as CSIDL_... tells.
extern std::string (*shell_folder)(int folder);
