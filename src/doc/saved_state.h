#pragma once

// The open document has just been read, or written to its file.
void doc_note_saved();
bool doc_is_as_saved();  // whatever label is shown

// The open document has just been changed: should the program crash, the next start brings it back as it is now.
void doc_keep_last_change();
