#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "support/settings.h"

// The programs that work with what is made here: "Drovel" shows catalogues, "Mervask" fills in templates and prints
// them. They are installed apart from this one.

inline constexpr const char* catalogue_program = "Drovel.exe";
inline constexpr const char* template_program = "Mervask.exe";

// Their settings. These are named by their whole path, so that the paths in them are stored whole, too.
inline std::string catalogue_program_ini() { return ini_path("Katalog.ini"); }
inline std::string template_program_ini() { return ini_path("Mervask.ini"); }

std::string xchg_template_folder();  // where the template program keeps its templates; empty when not known

// Their folders; without one the user was told and has the help page about it.
std::optional<std::string> xchg_find_catalogue_program();
std::optional<std::string> xchg_find_template_program();

// With a template it opens that which was exported last.
void xchg_start_template_program(bool with_template);
