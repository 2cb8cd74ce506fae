#pragma once
// The system's own file dialogs, with the page that the program adds to them.
#include "program.h"
#include "ui.h"

// A user who answers all but the choice of a file to open, which is made in the real dialog. The argument is taken
// before the other answers replace it.
struct AnswersBesideFileDialog : Answers {
    explicit AnswersBesideFileDialog(decltype(run_open_dialog) system_dialog = run_open_dialog)
    {
        run_open_dialog = system_dialog;
    }
};

// Types the name of a file and agrees; false as long as the dialog is not there.
inline bool type_file(HWND dialog, const std::string& path)
{
    constexpr int name_field = 0x47C;
    if (!GetDlgItem(dialog, name_field))
        return false;
    SetDlgItemTextA(dialog, name_field, path.c_str());
    return press(dialog, IDOK), true;
}
