#pragma once
#include <string>
#include <vector>

// The files of installed fonts, and new fonts for the system.

std::string HoleFontfilename(const std::string& face);  // full path; empty when there is none
std::vector<std::string> files_of_font(
    const std::string& face);                                // that one first, then those of bold and italic letters
std::string GetFontNameFromTTFile(const std::string& path);  // the face; empty when the file is no font

// Copies the file to the fonts of the computer, or of this user alone where he may not do that, and tells all programs.
bool InstallFontToSystem(const std::string& path);
