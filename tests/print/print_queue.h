#pragma once
#include <windows.h>

#include <cstdlib>
#include <ctime>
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

inline const time_t tests_begin = time(nullptr);

// Waits for the job with that word and runs commands on its file $f, which then goes. They write to $out, whose lines
// come back; none when the job does not come within the time. It is moved first: a test that runs beside this one may
// look for the same word. What was printed before by hand may have it too.
inline std::vector<std::string> read_job(const std::string& word, const std::string& commands, int seconds)
{
    const std::string result = "/tmp/" + unique_word() + ".txt";
    run_on_host("out=" + result + "; for i in $(seq " + std::to_string(seconds * 2 * slowness()) +
                "); do for f in $(find ~/PDF -name '*.pdf' -newermt @" + std::to_string(tests_begin) +
                " 2>/dev/null); do "
                "if pdftotext $f - 2>/dev/null | grep -q " +
                word + " && mv $f $out.pdf 2>/dev/null; then f=$out.pdf; " + commands +
                "; rm $f; break 2; fi; done; sleep 0.5; done");
    std::vector<std::string> lines;
    std::ifstream file("Z:" + result);
    for (std::string line; std::getline(file, line);)
        lines.push_back(line);
    file.close();
    DeleteFileA(("Z:" + result).c_str());
    return lines;
}

// Empty when nothing was printed
inline std::vector<PrintedPage> printed_pages(const std::string& word, int seconds = 60)
{
    std::vector<PrintedPage> pages;
    constexpr double mm = 25.4 / 72;
    const std::regex page("<page width=\"([0-9.]+)\" height=\"([0-9.]+)\""),
        text("<word xMin=\"([-0-9.]+)\" yMin=\"([-0-9.]+)\".*>(.*)</word>");
    for (const std::string& line : read_job(word, "pdftotext -bbox $f $out", seconds)) {
        std::smatch found;
        if (std::regex_search(line, found, page))
            pages.push_back({std::stod(found[1]) * mm, std::stod(found[2]) * mm, {}});
        else if (std::regex_search(line, found, text) && !pages.empty())
            pages.back().words.push_back({found[3], std::stod(found[1]) * mm, std::stod(found[2]) * mm});
    }
    return pages;
}

// Where the ink of the first page lies
struct PrintedInk {
    double left, top, width, height;  // mm
};
inline PrintedInk printed_ink(const std::string& word)
{
    int width = 0, height = 0, left = 0, top = 0;
    for (const std::string& line : read_job(
             word, "pdftoppm -r 600 -gray -singlefile $f $out && identify -format '%@' $out.pgm > $out; rm $out.pgm",
             60))
        sscanf(line.c_str(), "%dx%d+%d+%d", &width, &height, &left, &top);
    constexpr double mm = 25.4 / 600;
    return {left * mm, top * mm, width * mm, height * mm};
}

// In an open print dialog
inline void choose_printer(HWND dialog, const char* name)
{
    constexpr int id_printer = 1139;
    HWND list = GetDlgItem(dialog, id_printer);
    SendMessageA(list, CB_SELECTSTRING, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(name));
    SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(id_printer, CBN_SELCHANGE), reinterpret_cast<LPARAM>(list));
}
