#pragma once
#include <windows.h>

#include <fstream>
#include <functional>
#include <string>
#include <vector>

#include "support/gdi.h"

// Prints on the test printer (300 dpi) and shows the paper to programs that others wrote.
class PrintedPages {
public:
    static constexpr int page_px = 1800;  // width and height of what the readers see

    PrintedPages()
        : folder_("/tmp/pages-" + std::to_string(GetCurrentProcessId()) + "-" + std::to_string(GetTickCount()))
    {
        CreateDirectoryA(("Z:" + folder_).c_str(), nullptr);
        const std::string file = "Z:" + folder_ + "/pages.ps";
        DOCINFOA document = {};
        document.cbSize = sizeof document;
        document.lpszDocName = "Test";
        document.lpszOutput = file.c_str();
        StartDocA(printer_.get(), &document);
    }

    ~PrintedPages() { in_shell("rm -r " + folder_); }
    PrintedPages(const PrintedPages&) = delete;
    PrintedPages& operator=(const PrintedPages&) = delete;

    void add_page(const std::function<void(HDC)>& draw)
    {
        HDC dc = printer_.get();
        StartPage(dc);
        SetViewportOrgEx(dc, 0, GetDeviceCaps(dc, VERTRES) - page_px, nullptr);
        draw(dc);
        EndPage(dc);
        ++pages_;
    }

    // What "READER page.png" says of each page, without line ends.
    std::vector<std::string> read(const std::string& reader)
    {
        if (!finished_)
            finish();
        in_shell("cd " + folder_ + "; for i in $(seq " + std::to_string(pages_) + "); do " + reader +
                 " $i.png 2>/dev/null | tr -d '\\n'; echo; done > read.txt");
        std::ifstream lines("Z:" + folder_ + "/read.txt");
        std::vector<std::string> result(pages_);
        for (std::string& line : result)
            std::getline(lines, line);
        return result;
    }

private:
    void finish()
    {
        EndDoc(printer_.get());
        const std::string size = std::to_string(page_px);
        in_shell("cd " + folder_ + "; gs -q -dNOPAUSE -dBATCH -sDEVICE=pngmono -r300 -g" + size + "x" + size +
                 " -sOutputFile=%d.png pages.ps");
        finished_ = true;
    }

    // Wine does not wait for programs of the host: a file tells when they have ended.
    void in_shell(const std::string& commands)
    {
        const std::string done = folder_ + "-" + std::to_string(++count_) + ".done";
        std::string line = "\"Z:\\bin\\sh\" -c \"" + commands + "; touch " + done + "\"";
        STARTUPINFOA start = {};
        start.cb = sizeof start;
        PROCESS_INFORMATION process;
        if (!CreateProcessA("Z:\\bin\\sh", line.data(), nullptr, nullptr, FALSE, 0, nullptr, nullptr, &start, &process))
            return;
        CloseHandle(process.hThread);
        CloseHandle(process.hProcess);
        for (int wait = 0; wait < 6000 && !DeleteFileA(("Z:" + done).c_str()); ++wait)
            Sleep(10);
    }

    std::string folder_;
    UniqueDc printer_{CreateDCA("WINSPOOL", "Etikett", nullptr, nullptr)};
    int pages_ = 0, count_ = 0;
    bool finished_ = false;
};
