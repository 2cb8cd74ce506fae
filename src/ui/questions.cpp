#include "ui/questions.h"

#include "strings_main.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

// ---- Questions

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
        ui_set_text(dialog, id_text, question.text);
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

// ---- Notice

constexpr int id_notice = 1163;
constexpr UINT notice_ms = 1800;

static constexpr DialogLook notice_look = {.title = txt::hinweis, .help_page = "info.htm"};

static INT_PTR CALLBACK notice_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, notice_look, message, wparam, lparam))
        return *done;
    switch (message) {
    case WM_INITDIALOG:
        ui_set_text(dialog, id_notice, dialog_record<std::string>(dialog));
        ui_center_window(dialog);
        SetTimer(dialog, 1, notice_ms, nullptr);
        return TRUE;
    case WM_TIMER:
    case WM_COMMAND:
        KillTimer(dialog, 1);
        return EndDialog(dialog, IDOK);
    }
    return FALSE;
}

static void notice_in_dialog(HWND owner, const std::string& text)
{
    std::string shown = text;
    run_dialog(owner, "DIALOG_HINWEIS", notice_proc, &shown);
}
void (*show_notice)(HWND, const std::string&) = notice_in_dialog;

void ui_show_notice(const UiText& text) { show_notice(GetFocus(), text.value); }
