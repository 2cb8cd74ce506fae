#pragma once
#include <windows.h>

#include <cstdlib>
#include <fstream>
#include <regex>
#include <string>
#include <vector>

#include "host_shell.h"

// What came out of the test printer: its queue makes a PDF file of each job. A job is known by a word on its pages.
struct PrintedWord {
    std::string text;
    double left, top;  // mm from the corner of the paper
};
struct PrintedPage {
    double width, height;  // mm
    std::vector<PrintedWord> words;

    const PrintedWord* find(const std::string& text) const
    {
        for (const PrintedWord& word : words)
            if (word.text == text)
                return &word;
        return nullptr;
    }
};

// A word that no other test prints
inline std::string unique_word()
{
    static int count = 0;
    return "Q" + std::to_string(GetCurrentProcessId()) + "x" + std::to_string(GetTickCount()) + "x" +
           std::to_string(++count);
}

// Waits for the job with that word. Empty when it does not come within the time.
inline std::vector<PrintedPage> printed_pages(const std::string& word, int seconds = 60)
{
    const std::string result = "/tmp/" + word + ".txt";
    run_on_host("for i in $(seq " + std::to_string(seconds * 2) +
                "); do for f in $(find ~/PDF /var/spool/cups-pdf -name '*.pdf' -mmin -5 2>/dev/null); do "
                "pdftotext -bbox $f " +
                result + " 2>/dev/null && grep -q " + word + " " + result +
                " && rm $f && exit_now=1 && break; done; [ -n \\\"$exit_now\\\" ] && break; rm -f " + result +
                "; sleep 0.5; done");
    std::vector<PrintedPage> pages;
    std::ifstream lines("Z:" + result);
    constexpr double mm = 25.4 / 72;
    const std::regex page("<page width=\"([0-9.]+)\" height=\"([0-9.]+)\""),
        text("<word xMin=\"([-0-9.]+)\" yMin=\"([-0-9.]+)\".*>(.*)</word>");
    for (std::string line; std::getline(lines, line);) {
        std::smatch found;
        if (std::regex_search(line, found, page))
            pages.push_back({std::stod(found[1]) * mm, std::stod(found[2]) * mm, {}});
        else if (std::regex_search(line, found, text) && !pages.empty())
            pages.back().words.push_back({found[3], std::stod(found[1]) * mm, std::stod(found[2]) * mm});
    }
    lines.close();
    DeleteFileA(("Z:" + result).c_str());
    return pages;
}
