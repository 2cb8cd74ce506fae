#pragma once
#include <string>

// What Windows must know of the installed program.

// All that a double click may open does so with the program: labels, sheets, templates and what comes by e-mail.
void associate_documents(const std::string& program);
// Takes that back. False when another program has them by now.
bool remove_associations(const std::string& program);

// In Windows' own list of programs, from where the user can remove it as well
bool list_program(const std::string& title, const std::string& program, const std::string& uninstaller);
void unlist_program(const std::string& uninstaller);

// The database drivers that the converter needs register themselves. Gives a bit for each that does not, in their
// order.
enum class DriverStep { register_them, unregister_them };
unsigned inst_register_dao_drivers(const std::string& folder, DriverStep step);

// From now on all users of this computer may change what is in the folder: the program keeps settings and labels there.
// It stays so when the program is removed, since their labels stay, too.
bool let_users_write(const std::string& folder);

bool is_running(const std::string& program);  // here or on another computer: its file cannot be replaced or deleted
