#pragma once
#include <windows.h>

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "doc/document.h"
#include "support/text.h"

// Changes stored label files. Each is read into a document of its own and written only when all of it was read, so that
// a file which fails stays as it was. When it is the one in the main window, that is loaded again.

struct Change {
    bool made = false;
    std::string refusal = {};        // why the document cannot be changed that way
    bool lacks_room = false;         // a text reaches beyond its label or into others now
    bool was_there = false;          // something reads already as it would after the change
    std::string longer_number = {};  // a text that stays because its number only holds what was to be replaced
};
using DocumentChange = std::function<Change(Document& document, const std::string& path)>;

struct FileToChange {
    std::string path;
    std::string saved_as;  // the same: replaces the file
};

// From the data folder on: customers often have labels of the same names.
std::string file_name_to_tell(const std::string& path);

struct FileChanges {
    int changed = 0;
    bool some_were_there = false;           // read before as they should
    std::string longer_number;              // as in `Change`, of the last file that has one
    std::vector<std::string> failures;      // "Wein.ds1: Kann Datei nicht laden !"
    std::vector<std::string> lacking_room;  // "Wein.ds1"

    void fail(const std::string& path, const UiText& reason);
};

// One after the other, until the user cancels
FileChanges file_change_each(HWND owner, const std::vector<FileToChange>& files, const DocumentChange& change);

// For changes that the user saves himself: reads a file and changes it. Nothing when there is nothing to save.
std::optional<Document> file_change_document(const std::string& path, const DocumentChange& change, FileChanges& noted);

// Tells what became of them: by name the failures and the files where a text lacks room, else how many
// files were changed, or why none was.
void file_tell_changes(HWND owner, const FileChanges& changes);
