#pragma once
#include <windows.h>

#include <functional>
#include <string>
#include <vector>

#include "doc/named_files.h"
#include "support/bytes.h"

inline constexpr const char* temporary_picture = "0#tmpb";  // so their names begin

// Pictures that were pasted, scanned or edited lie in the folder of a running program, which is emptied at its end. A
// file that is to keep them takes them along: into a folder beside it, named like the file. So it does with those that
// a stick or disc holds, or this computer alone while the file lies on a stick or server, with those that are no longer
// there but in memory, and with those in whose place it would show another one that lies beside it. `files` then name
// the copies, by which `build` makes the file; unless that is written all is as before.
enum class Outcome { done, failed, cancelled };  // cancelled: by the user, who needs no message
Outcome doc_write_with_pictures(const std::string& path, const std::vector<NamedFile>& files,
                                const std::function<Bytes()>& build);
bool doc_is_done_or_tell(HWND owner, const std::string& path, Outcome outcome);

// Of the open document some pictures may be in memory alone, as after their stick was pulled out. Whoever needs
// their files gives them new ones first, in the folder of the running program.
void doc_write_lost_pictures(std::vector<NamedFile> files);
