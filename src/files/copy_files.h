#pragma once
#include <windows.h>

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "doc/named_files.h"
#include "support/bytes.h"

// A label goes elsewhere together with the files that it shows.

// Files packed by old set-up media are unpacked on the way; any other is copied as it is. A removable disk that is full
// can be changed. The old target stays when the copy fails.
bool file_copy_with_disk_retry(const std::string& source, const std::string& target);

enum class CopyScope { label, sheet };  // the label being edited, or all of them

std::vector<Elements*> file_copied_elements(Document& document, CopyScope scope);  // those of all parts come along

bool file_uses_database(Document& document, CopyScope scope);

// Copies the pictures of a document into a folder; the elements then name the copies. Where another file has the name
// already the copy gets a free one. What could not be copied is named as before and comes back: tell the user.
std::vector<std::string> file_copy_referenced_files(Document& document, CopyScope scope, const std::string& folder);

// Where the pictures are that the records of a table name; an empty path is that of a lost one.
std::map<std::string, std::string> file_pictures_of_records(DatabaseLink table);

// A copy of a dBase table, as long as this lives, whose records name their pictures in another way
class RenamedPictures {
public:
    RenamedPictures(const Bytes& table, const std::function<std::string(const std::string&)>& new_name);
    ~RenamedPictures();
    RenamedPictures(const RenamedPictures&) = delete;
    RenamedPictures& operator=(const RenamedPictures&) = delete;
    bool fits() const { return fits_; }  // else a new name is too long for its field
    const std::string& path() const { return path_; }

private:
    std::string path_;
    bool fits_;
};

// What the user is asked, and what is copied, once for all labels that are copied together
struct CopyRun {
    FileFinder search = {};
    std::optional<bool> with_databases = {};
    bool may_ask_for_disk = true;
    std::map<std::pair<std::string, bool>, std::string> tables = {};  // without or with pictures, and their copies
};

// Copies a label file with all files that it shows to another folder, where the copy then finds them. What could not be
// copied comes back; with the label file among it there is no copy.
std::vector<std::string> file_copy_label_file(HWND owner, const std::string& path, const std::string& folder,
                                              CopyRun& run);

// Bytes of the label file and of all files that it shows
uint64_t file_sum_required_space(const Document& document, CopyScope scope, const std::string& label_file);
bool file_confirm_required_space(HWND owner, const Document& document, CopyScope scope, const std::string& label_file);
