#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "doc/document.h"

// A label archive (".zds") takes a label elsewhere with all that it shows.

struct ArchiveExport {
    std::string archive;
    std::string label_file;  // names the label in the archive; that of a single label takes the current one alone
    bool with_fonts = false;
    HWND progress = nullptr;
};
// Packs a document with its pictures and, if the user wants that, its database. False: the user was told, an older
// archive is as it was.
bool xchg_write_archive(HWND owner, Document document, const ArchiveExport& wanted);

// Unpacks into a folder: there the label file, which names what lies in a folder beside it. Fonts that this
// computer lacks are installed. Gives the label file; without one the user was told, or keeps the file that is there.
std::optional<std::string> xchg_read_archive(HWND owner, const std::string& archive, const std::string& folder,
                                             HWND progress = nullptr);
