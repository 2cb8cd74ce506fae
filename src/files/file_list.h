#pragma once
#include <windows.h>

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "doc/label_file_kinds.h"
#include "formats/sheet_format.h"
#include "support/paths.h"

struct ElementRecord;

// Label files of a folder. Nothing is opened for that.

struct FileListEntry {
    std::string name, folder;
    int category = 0;                    // of its sheet; the picture in lists
    std::optional<uint64_t> bytes = {};  // with all files that it shows, once that was asked for
    std::string back = {};               // what the user has chosen for its back

    std::string path() const { return join_path(folder, name); }
};

constexpr int category_not_read = -2,  // lists then show no picture
    category_label = 1, category_unknown = 15, category_count = 16;

// Their names alone: on a slow server it takes its time to look into the files. Lists add what is seen of them.
std::vector<FileListEntry> file_names_in_folder(const std::string& folder, const std::string& extension);
void file_read_details(FileListEntry& file, bool with_bytes);

struct FileFilter {
    std::string text = {};  // stands somewhere on its labels; empty = any file
    bool match_case = false;
    bool with_names = false;              // the text may also be part of the name of the file or of a picture
    const SheetFormat* format = nullptr;  // for that sheet alone; an own one also as it was before it was corrected
    int category = -1;                    // -1 = all
    bool with_subfolders = false;
};
bool file_shows_text(const ElementRecord& element, const FileFilter& filter);  // names of files are none
// Found by their sheet and by what they hold, until the user cancels. Files that are no label files are left out.
std::vector<FileListEntry> file_walk_folder(const std::string& folder, const std::string& extension,
                                            const FileFilter& filter = {});

// Nobody needs to know in which kind of file a label lies: the list offers all kinds together first.
void file_offer_all_kinds(HWND list, std::span<const int> kinds, int LabelFileKind::*title);
using FindFiles = std::function<std::vector<FileListEntry>(const std::string& extension)>;
std::vector<FileListEntry> file_find_in_chosen_kinds(HWND list, std::span<const int> kinds, const FindFiles& find);
