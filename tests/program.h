#pragma once
// The surroundings of a test of the main program: a folder of its own and a user who answers.
#include <windows.h>

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/questions.h"

// A folder that is empty at first and gone at the end. Settings, help and all other things of the program lie in it.
class TestFolder {
public:
    TestFolder() : before_(folders)
    {
        char temp[MAX_PATH];
        GetTempPathA(sizeof temp, temp);
        path_ = with_backslash(temp) + "test-" + std::to_string(GetCurrentProcessId()) + "-" +
                std::to_string(++count_) + "\\";
        delete_folder(path_);  // left by a test that crashed
        for (const char* part :
             {"", "DIZOVO", "0#tmps", "BackUp", "Ordner", "vorlagen", "bilder", "Kataloge", "videos"})
            create_folders(path_ + part);
        folders = {.program = path_,
                   .settings = path_ + "DIZOVO\\",
                   .user_files = path_,
                   .temp = path_ + "0#tmps\\",
                   .backup = path_ + "BackUp\\",
                   .data = path_ + "Ordner",
                   .templates = path_ + "vorlagen\\",
                   .pictures = path_ + "bilder",
                   .catalogues = path_ + "Kataloge",
                   .videos = path_ + "videos\\",
                   .help_file = path_ + "Quorvantel.chm",
                   .first_steps_help_file = path_ + "E1.chm",
                   .manual_file = path_ + "handbuch.doc",
                   .manual_pdf_file = path_ + "s1.pdf"};
    }
    ~TestFolder()
    {
        delete_folder(path_);
        folders = before_;
    }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    std::string operator/(const std::string& name) const { return path_ + name; }

private:
    static inline int count_ = 0;
    ProgramFolders before_;
    std::string path_;
};

// Answers message boxes, questions and choosers in place of the user and keeps what he was told. What is not answered
// beforehand gets IDOK, yes, or "cancelled" from a chooser.
class Answers {
public:
    Answers()
        : before_{current_,        show_message_box, show_question,    show_notice,
                  run_open_dialog, run_save_dialog,  run_color_dialog, run_folder_dialog}
    {
        current_ = this;
        show_message_box = on_message;
        show_question = on_question;
        show_notice = on_notice;
        run_open_dialog = run_save_dialog = on_file;
        run_color_dialog = on_color;
        run_folder_dialog = on_folder;
    }
    ~Answers()
    {
        current_ = before_.answers;
        show_message_box = before_.message;
        show_question = before_.question;
        show_notice = before_.notice;
        run_open_dialog = before_.open;
        run_save_dialog = before_.save;
        run_color_dialog = before_.color;
        run_folder_dialog = before_.folder;
    }
    Answers(const Answers&) = delete;
    Answers& operator=(const Answers&) = delete;

    std::deque<int> buttons;       // of message boxes, the next one first
    std::deque<Answer> questions;  // likewise
    std::deque<std::string> files, folders;
    std::deque<COLORREF> colors;

    std::vector<std::string> told;  // texts of messages, questions and notices, in their order
    std::string last() const { return told.empty() ? "" : told.back(); }

private:
    template <class T>
    static std::optional<T> next(std::deque<T>& answers)
    {
        if (answers.empty())
            return std::nullopt;
        T answer = answers.front();
        answers.pop_front();
        return answer;
    }
    static int on_message(HWND, const std::wstring& text, const std::wstring&, UINT)
    {
        current_->told.push_back(from_wide(text));
        return next(current_->buttons).value_or(IDOK);
    }
    static Answer on_question(HWND, const std::string& text, const std::string&, bool)
    {
        current_->told.push_back(text);
        return next(current_->questions).value_or(Answer::yes);
    }
    static void on_notice(HWND, const std::string& text) { current_->told.push_back(text); }
    static BOOL on_file(OPENFILENAMEW& dialog)
    {
        const auto file = next(current_->files);
        if (!file || file->size() >= dialog.nMaxFile)
            return FALSE;
        lstrcpyW(dialog.lpstrFile, to_wide(*file).c_str());
        return TRUE;
    }
    static BOOL on_color(CHOOSECOLORA& dialog)
    {
        const auto color = next(current_->colors);
        dialog.rgbResult = color.value_or(dialog.rgbResult);
        return color.has_value();
    }
    static std::optional<std::string> on_folder(HWND, const std::string&, const std::string&)
    {
        return next(current_->folders);
    }

    static inline Answers* current_ = nullptr;
    struct {
        Answers* answers;
        decltype(show_message_box) message;
        decltype(show_question) question;
        decltype(show_notice) notice;
        decltype(run_open_dialog) open;
        decltype(run_save_dialog) save;
        decltype(run_color_dialog) color;
        decltype(run_folder_dialog) folder;
    } before_;
};
