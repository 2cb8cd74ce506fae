#pragma once
#include <windows.h>

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "print/label_run.h"

// Label files whose labels are laid onto the sheets of a run

// Reads each file once, without its pictures; an empty path is none. False after telling the user about one that cannot
// be read or lies on another sheet. Without a format the first file gives it. The caller may look at each file, too.
bool prt_check_run_files(HWND owner, std::span<const std::string> paths, std::optional<SheetFormat>& format,
                         const std::function<void(const std::string& path, const Document& file)>& look_at = {});

// Complete documents for composing. Labels of one file mostly follow each other: the last few stay in memory.
class RunFiles {
public:
    const Document& get(const std::string& path);

private:
    struct Entry {
        std::string path;
        std::shared_ptr<const Document> document;
    };
    std::vector<Entry> last_;
};

RunDesign prt_run_design(const Document& file, const std::string& path, Elements elements, int label = 0);

// The files that are printed on the back of each label; an empty path leaves it empty. Of a sheet with several labels
// each gets the one in its own place, counted from 0; without places that is the first.
void prt_add_back_sides(LabelRun& run, std::vector<std::string> paths, std::vector<int> places = {});
