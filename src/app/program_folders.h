#pragma once
#include <string>

inline constexpr const char* format_database = "Quorvantel_Server.lib";

// Fills `folders`: the program's own, and for this computer those for settings and temporary files. False when the
// program's files are nowhere to be found. A program that is to open a file is called from the folder of that file,
// which may be an unpacked mail: there nothing is looked for.
bool app_find_folders(bool opens_file = false);
// Where the label files lie, as the installation or the user has set it; asks him when nothing is known.
void app_find_data_folder();

// The first folder with the format database of a size above 0; empty when there is none.
std::string app_find_program_folder(const std::string& own, const std::string& installed, const std::string& current);
// A folder below `program`, or for a program whose folder cannot be written to, the user's own.
std::string app_writable_folder(const std::string& program, const std::string& name);
// Where own formats, adjustments, catalogues, presets and jobs lie: in `program`, or in the same case the user's own.
std::string app_user_files_folder(const std::string& program);
