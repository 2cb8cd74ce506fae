#pragma once
#include <windows.h>

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "doc/label_file.h"
#include "print/job_grid.h"
#include "print/label_run.h"

// Label files whose labels are laid onto the sheets of a run

// As they were when the run was put together: colleagues may change or delete them while the print dialog is open.
class RunFiles {
public:
    void add(const std::string& path, LabelFile file)  // also in the place of the one that was read
    {
        files_[path] = std::move(file);
        std::erase_if(last_, [&](const Entry& entry) { return entry.path == path; });
    }
    std::shared_ptr<const Document> get(const std::string& path);  // complete, for composing

private:
    std::map<std::string, LabelFile> files_;  // without their pictures

    // Labels of one file mostly follow each other: the last few stay complete.
    struct Entry {
        std::string path;
        std::shared_ptr<const Document> document;
    };
    std::vector<Entry> last_;
};

// Reads each file once; an empty path is none. Nothing after telling the user about one that cannot be read or lies on
// another sheet. Without a format the first file gives it. The caller may look at each file, too.
std::shared_ptr<RunFiles> prt_read_run_files(
    HWND owner, std::span<const std::string> paths, std::optional<SheetFormat>& format,
    const std::function<void(const std::string& path, const Document& file)>& look_at = {});

RunDesign prt_run_design(const Document& file, const std::string& path, Elements elements, int label = 0);

// Numbers go on to the last label of a run, however many the sheet of their file has.
void prt_make_numbers_endless(Elements& elements);

// The files that are printed on the back of each label; an empty path leaves it empty. Of a sheet with several labels
// each gets the one in its own place, and series on the back go on with those of the front. Without places that is the
// first.
void prt_add_back_sides(LabelRun& run, std::shared_ptr<RunFiles> files, std::vector<std::string> paths,
                        std::vector<JobPlace> places = {});
