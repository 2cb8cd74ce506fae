#include "ui/questions.h"

#include "strings_main.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

constexpr int id_text = 100, id_yes = 101, id_no = 102, id_cancel = 103;

struct Question {
    std::string text, caption;
};

static constexpr DialogControl question_buttons[] = {
    {id_yes, txt::ja, txt::ja}, {id_no, txt::nein, txt::nein}, {id_cancel, txt::abbrechen, txt::abbrechen}};
static constexpr DialogLook question_look = {.controls = question_buttons};

static INT_PTR CALLBACK question_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, question_look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        const auto& question = dialog_record<Question>(dialog);
        SetWindowTextA(dialog, question.caption.c_str());
        ui_set_growing_text(dialog, id_text, question.text);
        ui_center_window(dialog);
        return TRUE;
    }
    if (message != WM_COMMAND)
        return FALSE;
    const bool with_cancel = GetDlgItem(dialog, id_cancel) != nullptr;
    const Answer no_answer = with_cancel ? Answer::cancel : Answer::no;
    switch (LOWORD(wparam)) {
    case id_yes:
        return EndDialog(dialog, static_cast<INT_PTR>(Answer::yes));
    case id_no:
        return EndDialog(dialog, static_cast<INT_PTR>(Answer::no));
    case id_cancel:
    case IDCANCEL:
        return EndDialog(dialog, static_cast<INT_PTR>(no_answer));
    }
    return FALSE;
}

static Answer ask_in_dialog(HWND owner, const std::string& text, const std::string& caption, bool with_cancel)
{
    Question question = {text, caption};
    return static_cast<Answer>(run_dialog(owner, with_cancel ? "YesNoAbbDlg" : "YesNoDlg", question_proc, &question));
}
Answer (*show_question)(HWND, const std::string&, const std::string&, bool) = ask_in_dialog;

bool ui_ask_yes_no(HWND owner, const UiText& text, const UiText& caption)
{
    return show_question(owner, text.value, caption.value, false) == Answer::yes;
}

Answer ui_ask_yes_no_cancel(HWND owner, const UiText& text, const UiText& caption)
{
    return show_question(owner, text.value, caption.value, true);
}
