#pragma once
// A small set-up medium and computers of its own for it, without traces in that of the test.
#include <shlobj.h>

#include <string>

#include "program.h"
#include "setup/installer.h"
#include "setup/shell_links.h"
#include "support/files.h"

class TestMedium {
public:
    TestMedium() : folder_before_(shell_folder)
    {
        for (const char* name : {"CD\\EXE\\vorlagen\\Standard", "CD\\EXE\\Ordner"})
            create_folders(folder / name);
        for (const char* name : {"EXE\\Quorvantel_Server_Demo.exe", "EXE\\Dismantler.exe", "EXE\\s1.pdf",
                                 "EXE\\vorlagen\\Standard\\Übersicht.dv1", "SETUP.INI"})
            write_file(cd() + name, std::string(name));
        sit_at("");
        folders.program.clear();  // the installer and the uninstaller have none of their own
        shell_folder = [](int wanted) {
            return computer_ + (wanted == CSIDL_COMMON_DESKTOPDIRECTORY ? "Desktop" : "Start");
        };
    }
    ~TestMedium() { shell_folder = folder_before_; }

    std::string cd() const { return folder / "CD\\"; }
    std::string windows() const { return computer_ + "Windows\\"; }
    void sit_at(const std::string& computer)
    {
        computer_ = with_backslash(folder / computer);
        for (const char* name : {"Windows", "Desktop", "Start"})
            create_folders(computer_ + name);
    }

    // As it is after the user's choices
    InstallRun run() const
    {
        InstallRun run = inst_find_product(cd(), windows()).value();
        run.program_folder = folder / "Programme\\Etiketten\\";
        run.group_name = "Fennmoor ®";
        return run;
    }

    TestFolder folder;
    Answers answers;

private:
    static inline std::string computer_;
    std::string (*folder_before_)(int);
};
