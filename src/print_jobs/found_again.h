#pragma once
#include <string>
#include <vector>

struct FoundAgain {
    int told = -1;          // which one it was; -1 = it is new
    bool is_other = false;  // something else stands in that place now
};
enum class Places {
    tell_all,  // of a series, whose texts are others each time
    stay,      // of labels on a sheet
    move,      // of records, when one before them comes or goes: once some have moved, the other places tell nothing
};
// What a print job names is known by its place and what stood there: "12\tMeier\tUlm". Its sheet or table may have been
// changed since: what is as it was comes first, then one with the same texts elsewhere, then one that still has those
// of them that hardly any other has, then what stands in that place now. Gives the told one for each of those that are
// there now.
std::vector<FoundAgain> prt_find_again(const std::vector<std::string>& now, const std::vector<std::string>& told,
                                       Places places);
