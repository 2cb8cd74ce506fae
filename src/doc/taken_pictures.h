#pragma once
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "doc/document.h"

// Pictures that were pasted, scanned or edited lie in the folder of this running program, which is emptied at its end.
// A file that is to keep them takes them along: into a folder beside it, named like the file.
class TakenPictures {
public:
    explicit TakenPictures(const std::string& file);

    // All others stay where they are. False when the copy fails.
    bool take(std::string& picture);
    bool take_all(Elements& elements);

    void give_back();  // the file was not written: elements and folder are as before

private:
    std::string free_name(const std::string& extension);

    std::string folder_;
    std::map<std::string, std::string> copies_;
    std::vector<std::pair<std::string*, std::string>> renamed_;
    int next_ = 0;
};
