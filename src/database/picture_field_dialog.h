#pragma once
#include <windows.h>

#include <optional>
#include <string>

// "Datenbank Bild einfügen": the picture file that a field of a table names, chosen anew or edited. Nothing when the
// user cancelled.
std::optional<std::string> dbs_show_picture_dialog(HWND owner, const std::string& path, const std::string& table);
