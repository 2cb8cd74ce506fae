#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "doc/document.h"
#include "support/text.h"

// The files that a document names: pictures, data of PDF417 codes, its table. Folders are moved, renamed and copied
// with all that is in them. So each file is looked for beside the document first, unless its stored place is one for
// all, then there, then where the user has said that its folder is now, then among the program's templates. Tables,
// print jobs and catalogues name files as well and find them in the same way.

struct NamedFile {
    std::string* path;             // may be changed
    const Dib* picture = nullptr;  // as it was loaded; other files have none
};
// All but the table. Of a label that is saved or sent alone those of other labels stay out.
std::vector<NamedFile> doc_named_files(Document& document, bool single_label = false);
std::vector<NamedFile> doc_named_files(const std::vector<Elements*>& lists);
const std::string* doc_named_file(const ElementRecord& element);  // none: it names no file
std::string* doc_named_file(ElementRecord& element);
bool doc_lacks_file(const ElementRecord& element);  // that it names

// Records often name files without a folder: that is the one of their table.
std::string doc_whole_path(const std::string& named, const std::string& document);
std::string doc_find_file(const std::string& file, const std::string& document);  // empty: it is nowhere
// Only in folders that the user has named or that were found again, and among the templates: others may lie on a server
// that does not answer.
std::string doc_find_moved_file(const std::string& file);
void doc_note_found_file(const std::string& file);                 // which was away
void doc_note_moved_folder(std::string from, std::string to);      // both with a last backslash
void doc_find_files(Document& document, const std::string& path);  // the document then names their places
// As the document's file names them: so these are found though others of their names lie beside it.
std::string doc_name_to_store(const std::string& file, const std::string& document, bool is_table = false);
void doc_name_files_to_store(Document& document, const std::string& path);

// The same, but the user is asked: whether he knows a server that the document names, and where a folder is that is
// gone, each once while this lives.
class FileFinder {
public:
    std::string find(const std::string& file, const std::string& document, const char* kind = "Bild");
    void find_all(const std::vector<NamedFile>& files, const std::string& document);  // until he goes on without them
    void find_table(Document& document, const std::string& path);                     // when it is gone
    void note_damaged(const std::vector<std::string>& files);

    // Name what was found nowhere or is damaged, if anything; false: the user does not want to go on without it.
    void tell_missing(HWND owner, const std::string& advice = "") const;
    bool may_go_without(HWND owner, const UiText& question) const;

private:
    std::string look(const std::string& file, const std::string& document);
    std::string find_or_ask(const std::string& file, const std::string& document, const char* kind, bool& goes_without);
    std::string describe_missing() const;

    std::map<std::string, std::string> asked_;  // servers, and folders with their new place as the user has told it
    std::set<std::string> damaged_;
    bool goes_without_ = false;
    std::map<std::string, std::string> missing_;  // with the document that names it
};

// The folder that holds what a label or the element library has taken along: "Karte_ds" beside "Karte.ds"
std::string doc_folder_beside(const std::string& document);
bool doc_is_folder_beside(const std::string& folder);  // by its name; archives also made "Karte_ds-2"
