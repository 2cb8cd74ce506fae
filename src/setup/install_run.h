#pragma once
#include <windows.h>

#include <string>

#include "kits/imaging/dib.h"
#include "strings_setup.h"
#include "support/paths.h"

// What a set-up medium can carry. The medium holds the program in its folder "EXE".
struct SetupProductRecord {
    int description_id;            // of its desktop shortcut
    std::string program_name;      // its file without ".exe"; its settings file is named so, too
    std::string display_name;      // for the user
    std::string uninstaller_name;  // its file without ".exe"; the install log is named so, too
    std::string folder_word;       // the user's documents lie in that folder of the program
};

// What becomes of the program folder
enum class InstallKind {
    first,          // all is made
    update,         // the program is renewed; what users have made and set there stays
    this_computer,  // another one has installed the program: only links and the double click on labels
};

// One run of the installer. Folders end with a backslash.
struct InstallRun {
    std::string setup_folder;    // the medium
    std::string windows_folder;  // settings that other programs must find
    SetupProductRecord product;
    std::string version_stamp;
    Dib background;
    HWND main_window = nullptr;

    // What the user chose
    InstallKind kind = InstallKind::first;
    std::string program_folder, group_name;
    std::string user_name, company;
    bool ends_unasked = false;

    std::string setting(const char* section, const char* key, const std::string& otherwise = "") const;
    bool carries(const std::string& file) const;  // the medium has it in "EXE"
    std::string program_file() const { return program_folder + product.program_name + ".exe"; }
    std::string settings_file() const { return setup_folder + "SETUP.INI"; }
    std::string program_ini() const { return windows_folder + product.program_name + ".ini"; }
    std::string uninstaller() const;  // of this program folder: each has its own, with a log of the same name
    std::string install_log() const { return app_set_extension(uninstaller(), ".ini"); }
    std::string link_title(const std::string& title) const;  // a second program folder has "title-2"
    std::string network_ini() const { return program_folder + "inst.ini"; }
};
