#pragma once
#include <functional>
#include <optional>
#include <span>
#include <string>

#include "doc/document.h"
#include "support/bytes.h"
#include "support/file_stamp.h"

// Label files of all kinds (see label_file_kinds.h), and those of older program versions. Reading makes a Document and
// touches nothing else: no window, no open document, no pictures (see complete_elements.h).

enum class LoadError {
    none,
    missing,  // no such file, or an empty one
    unreadable,
    unknown_version,
    unknown_format,  // its sheet is in no group of the database
    damaged,         // what stood before the damage is in the document
    cancelled,
};

struct LabelFileOptions {
    bool single_label = false;                            // see doc_is_single_label_file
    int most_labels = 0;                                  // 0 = all
    std::function<bool(int done, int total)> go_on = {};  // asked after each label; false cancels
};

// A file as it was when it was read or written here. Folders that are mirrored to other computers change its stamp
// alone.
struct KnownFile {
    std::optional<FileStamp> stamp = {};  // nothing: there was none
    std::optional<size_t> contents = {};  // their hash
};

struct LabelFile {
    Document document;
    KnownFile as_read = {};
    LoadError error = LoadError::none;
    bool whole = false;      // nothing was left out: the document may be saved over its file
    bool is_older = false;   // of an older version than the newest
    bool is_import = false;  // from one of the oldest programs, which could not read it back
    explicit operator bool() const { return error == LoadError::none; }
};

bool doc_is_single_label_file(std::string_view path);
bool doc_is_single_label(const Document& document);  // only its first label is filled
// Whether the labels of the sheet are worked on, by the name of its file. Nothing: what lies on them tells, as for a
// database series, whose records come on all labels from the one where its fields lie.
std::optional<bool> doc_is_sheet_by_name(std::string_view path);
bool doc_opens_as_sheet(const Document& document, std::string_view path);

LabelFile doc_read_label_file(const std::string& path, const LabelFileOptions& options);
LabelFile doc_read_label_file(const std::string& path);  // all of it, single or sheet by its name
// The same from memory; the name tells imports of old files apart.
LabelFile doc_parse_label_file(std::span<const uint8_t> file, const std::string& name, const LabelFileOptions& options);

struct SaveOptions {
    bool single_label = false;  // the current label alone
};
// Builds the file of a document in the newest version.
Bytes doc_build_label_file(const Document& document, const SaveOptions& options);

// Writes a document. Temporary pictures that it uses are copied into a folder beside the file and its elements then
// name the copies. False: the old file is as it was.
bool doc_write_label_file(Document& document, const std::string& path);  // all of it, single or sheet by its name
// The user is told what went wrong, unless he has cancelled.
bool doc_write_or_tell(HWND owner, Document& document, const std::string& path, const SaveOptions& options);

// Whether a file is no longer as the user knows it, from opening or saving it or from the question whether it may be
// replaced. Who opens one or asks notes it as it was before, for others may save it meanwhile. Writing notes it by
// itself.
void doc_note_file(const std::string& path, const KnownFile& file);
bool doc_is_changed_by_others(const std::string& path);
bool doc_is_deleted(const std::string& path);  // it was there; colleagues delete as well

// The open document, with progress window, messages and repaint.

// False: the user was told, and what was open is open still. Of a damaged file, after a message, that is open which
// could be read, without a name.
bool doc_load_file(const std::string& path);
bool doc_save_file(const std::string& path);  // false: the user was told, also when others have changed that file
void doc_open(Document document,
              const std::string& path);  // takes the place of the open one; path empty = not saved yet

// For dialogs that show others in its place until the user has chosen: its steps of undo stay, and it can come back.
struct KeptDocument;
void doc_show(Document document, const std::string& path, bool sheet_view);
void doc_put_back(const KeptDocument& before);
