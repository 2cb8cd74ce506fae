#pragma once
#include <string>

inline constexpr const char* settings_folder = "DIZOVO";  // in the program folder

// Where this run finds its things. Start-up fills it once; all end with a backslash where not told otherwise.
struct ProgramFolders {
    std::string program;     // may lie on a file server
    std::string settings;    // of this computer: a folder of its name in settings_folder
    std::string user_files;  // own formats, adjustments, presets ...: the program folder, or the user's own folder
    std::string temp;        // of this computer and run alone, below "0#tmps\"
    std::string backup;      // "BackUp\"
    std::string data;        // the label files, as the user gave it
    std::string templates;   // "vorlagen\"
    std::string pictures;    // "bilder", no backslash
    std::string catalogues;  // "Kataloge", no backslash
    std::string videos;      // help movies and their player
    std::string help_file, first_steps_help_file, manual_file, manual_pdf_file;
};
inline ProgramFolders folders;
