#pragma once
#include <windows.h>

#include <fstream>
#include <functional>
#include <string>
#include <vector>

#include "host_shell.h"
#include "support/gdi.h"

// What "READER 1.png" and so on says of each picture in a folder of the host, without line ends
inline std::vector<std::string> read_pictures(const std::string& folder, int pictures, const std::string& reader)
{
    const std::string all = "seq " + std::to_string(pictures);
    run_on_host("cd " + folder + "; " + all + " | xargs -P 4 -I{} sh -c '" + reader +
                " {}.png > {}.txt 2> /dev/null'; for i in $(" + all +
                "); do tr -d '\\n' < $i.txt; echo; done > read.txt");
    std::ifstream lines("Z:" + folder + "/read.txt");
    std::vector<std::string> result(pictures);
    for (std::string& line : result)
        std::getline(lines, line);
    return result;
}

// Prints on the test printer (300 dpi) and shows the paper to programs that others wrote.
class PrintedPages {
public:
    static constexpr int page_px = 1800;  // width and height of what the readers see

    explicit PrintedPages(const char* colors = "mono")  // as Ghostscript names them
        : colors_(colors),
          folder_("/tmp/pages-" + std::to_string(GetCurrentProcessId()) + "-" + std::to_string(GetTickCount()))
    {
        CreateDirectoryA(("Z:" + folder_).c_str(), nullptr);
        const std::string file = "Z:" + folder_ + "/pages.ps";
        DOCINFOA document = {};
        document.cbSize = sizeof document;
        document.lpszDocName = "Test";
        document.lpszOutput = file.c_str();
        StartDocA(printer_.get(), &document);
    }

    ~PrintedPages() { run_on_host("rm -r " + folder_); }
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
        return read_pictures(folder_, pages_, reader);
    }

    // Where the picture of a page lies, from 1 on, as long as this lives
    std::string picture(int page)
    {
        if (!finished_)
            finish();
        return "Z:" + folder_ + "/" + std::to_string(page) + ".png";
    }

private:
    void finish()
    {
        EndDoc(printer_.get());
        const std::string size = std::to_string(page_px);
        run_on_host("cd " + folder_ + "; gs -q -dNOPAUSE -dBATCH -sDEVICE=png" + colors_ + " -r300 -g" + size + "x" +
                    size + " -sOutputFile=%d.png pages.ps");
        finished_ = true;
    }

    std::string colors_, folder_;
    UniqueDc printer_{CreateDCA("WINSPOOL", "Etikett", nullptr, nullptr)};
    int pages_ = 0;
    bool finished_ = false;
};
