#pragma once
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "doc/named_files.h"
#include "ui/long_work.h"

enum class Outcome { done, failed, cancelled };  // cancelled: by the user, who needs no message

inline constexpr const char* temporary_picture = "0#tmpb";  // so their names begin

// Pictures that were pasted, scanned or edited lie in the folder of a running program, which is emptied at its end. A
// file that is to keep them takes them along: into a folder beside it, named like the file. So it does with those that
// a stick or disc holds, or this computer alone while the file lies on a stick or server, with those that are no longer
// there but in memory, and with those in whose place it would show another one that lies beside it.
class TakenPictures {
public:
    explicit TakenPictures(std::string file) : file_(std::move(file)) {}

    Outcome take_all(const std::vector<NamedFile>& files);  // all others stay where they are

    void give_back();  // the file was not written: the names and the folder are as before

private:
    bool take(const NamedFile& file);
    bool may_stay(const std::string& picture) const;
    std::string free_name(const std::string& extension);

    std::string file_;
    std::set<std::string> staying_;
    std::map<std::string, std::string> copies_;
    std::vector<std::pair<std::string*, std::string>> renamed_;
    std::optional<LongWork> copying_;
    int next_ = 0;
};

// Of the open document some pictures may be in memory alone, as after their stick was pulled out. Whoever needs
// their files gives them new ones first, in the folder of the running program.
void doc_write_lost_pictures(std::vector<NamedFile> files);
