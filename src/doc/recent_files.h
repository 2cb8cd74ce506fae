#pragma once
#include <array>
#include <string>

constexpr int max_recent_files = 10;

// The label files opened and saved last, the newest first; places may be empty.
std::array<std::string, max_recent_files> doc_recent_files();
void doc_add_recent_file(const std::string& path);
