#pragma once
#include <string>

// What Windows must know of the installed program.

// Documents with the extension open with the program. False when the registry cannot be written.
bool inst_associate_extension(const std::string& program, const std::string& extension);
// Takes that back, unless another program has them by now.
void remove_association(const std::string& program, const std::string& extension);

// The database drivers that the converter needs register themselves. Gives a bit for each that does not, in their
// order.
enum class DriverStep { register_them, unregister_them };
unsigned inst_register_dao_drivers(const std::string& folder, DriverStep step);

// From now on all users of this computer may change what is in the folder: the program keeps settings and labels there.
// It stays so when the program is removed, since their labels stay, too.
bool let_users_write(const std::string& folder);
