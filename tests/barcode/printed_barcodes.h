#pragma once
#include <windows.h>

#include <fstream>
#include <functional>
#include <string>
#include <vector>

#include "support/gdi.h"

// Prints pages on the test printer (300 dpi) and shows them to barcode readers of others.

inline int run_in_shell(const std::string& command)
{
    STARTUPINFOA start = {};
    start.cb = sizeof start;
    PROCESS_INFORMATION process;
    std::string line = "\"Z:\\bin\\sh\" -c \"" + command + "\"";
    if (!CreateProcessA("Z:\\bin\\sh", line.data(), nullptr, nullptr, FALSE, 0, nullptr, nullptr, &start, &process))
        return -1;
    WaitForSingleObject(process.hProcess, INFINITE);
    DWORD result = 0;
    GetExitCodeProcess(process.hProcess, &result);
    CloseHandle(process.hThread);
    CloseHandle(process.hProcess);
    return static_cast<int>(result);
}

class PrintedPages {
public:
    explicit PrintedPages(const char* name) : folder_("/tmp/barcodes-" + std::string(name))
    {
        run_in_shell("rm -rf " + folder_ + " && mkdir " + folder_);
        const std::string file = "Z:" + folder_ + "/pages.ps";
        DOCINFOA document = {};
        document.cbSize = sizeof document;
        document.lpszDocName = "Barcodes";
        document.lpszOutput = file.c_str();
        StartDocA(printer_.get(), &document);
    }

    HDC dc() const { return printer_.get(); }
    void add_page(const std::function<void(HDC)>& draw)
    {
        StartPage(dc());
        draw(dc());
        EndPage(dc());
        ++pages_;
    }

    // What "READER page.png" says of each page; lines joined by blanks.
    std::vector<std::string> read(const std::string& reader)
    {
        if (!rendered_) {
            EndDoc(dc());
            run_in_shell("cd " + folder_ +
                         " && gs -q -dNOPAUSE -dBATCH -sDEVICE=pnggray -r300 -sOutputFile=%d.png pages.ps");
            rendered_ = true;
        }
        run_in_shell("cd " + folder_ + " && for i in $(seq " + std::to_string(pages_) + "); do " + reader +
                     " $i.png 2>/dev/null | tr '\\n' ' '; echo; done > read.txt");
        std::ifstream lines("Z:" + folder_ + "/read.txt");
        std::vector<std::string> result(pages_);
        for (std::string& line : result)
            std::getline(lines, line);
        return result;
    }

private:
    std::string folder_;
    UniqueDc printer_{CreateDCA("WINSPOOL", "Etikett", nullptr, nullptr)};
    int pages_ = 0;
    bool rendered_ = false;
};
