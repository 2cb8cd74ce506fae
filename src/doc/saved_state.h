#pragma once
#include <optional>
#include <string>

#include "support/file_stamp.h"

// The open document has just been read, or written to its file.
void doc_note_saved();
bool doc_is_as_saved();  // whatever label is shown

// The open document has just been changed: should the program crash, the next start brings it back as it is now.
void doc_keep_last_change();

// The state that is written next is one of the open document: after a crash it comes back under that name.
void doc_note_name_for_rescue();
// The name of a rescued state; empty when it had none. As ever, who saves it is asked if others have changed that file.
std::string doc_name_of_rescued(const std::string& snapshot);

std::optional<FileStamp> doc_known_stamp(const std::string& path);  // as doc_note_file has it
