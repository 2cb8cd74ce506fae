#pragma once
#include <string>
#include <vector>

// The files of installed fonts, and new fonts for the system.

// The file of a face first, then those of its bold and italic letters
std::vector<std::string> files_of_font(const std::string& face);
std::string GetFontNameFromTTFile(const std::string& path);  // the face; empty when the file is no font

// Copies the file to the fonts of the computer, or of this user alone where he may not do that, and tells all programs.
bool InstallFontToSystem(const std::string& path);
