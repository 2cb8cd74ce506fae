#include "ui/questions.h"

#include <commctrl.h>

#include <utility>

#include "strings_main.h"
#include "support/paths.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

struct Question {
    std::string text, caption;
};

static constexpr DialogLook question_look = {};
static bool enter_says_no = false;  // to the question that comes next

static DWORD last_letter;  // when it was typed, or the question came

// Who is typing has not read the question yet: letters answer it only after a pause.
static LRESULT CALLBACK heed_no_typing(HWND button, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    constexpr int pause_ms = 700;
    static bool types_on = false;
    const auto* key = reinterpret_cast<const MSG*>(lparam);
    if (message != WM_GETDLGCODE || !key || key->message != WM_CHAR)
        return DefSubclassProc(button, message, wparam, lparam);
    if (key->time != last_letter)  // else it is looked at once more
        types_on = static_cast<int>(key->time - std::exchange(last_letter, key->time)) < pause_ms;
    return DefSubclassProc(button, message, wparam, lparam) | (types_on ? DLGC_WANTCHARS : 0);
}

static void set_up(HWND dialog)
{
    last_letter = GetTickCount();
    for (const int button : {id_yes, id_no, id_cancel})
        SetWindowSubclass(GetDlgItem(dialog, button), heed_no_typing, 1, 0);
    const auto& question = dialog_record<Question>(dialog);
    SetWindowTextA(dialog, question.caption.c_str());
    ui_set_growing_text(dialog, id_text, question.text);
    ui_center_window(dialog);
    if (enter_says_no)
        ui_focus(dialog, id_no);
}

static void on_command(HWND dialog, int control, int)
{
    const bool with_cancel = GetDlgItem(dialog, id_cancel) != nullptr;
    const Answer no_answer = with_cancel ? Answer::cancel : Answer::no;
    if (control == id_yes)
        EndDialog(dialog, static_cast<INT_PTR>(Answer::yes));
    else if (control == id_no)
        EndDialog(dialog, static_cast<INT_PTR>(Answer::no));
    else if (control == id_cancel || control == IDCANCEL)
        EndDialog(dialog, static_cast<INT_PTR>(no_answer));
}

static Answer ask_in_dialog(HWND owner, const std::string& text, const std::string& caption, bool with_cancel)
{
    Question question = {text, caption};
    return static_cast<Answer>(run_dialog(owner, with_cancel ? "YesNoAbbDlg" : "YesNoDlg",
                                          dialog_procedure<question_look, set_up, on_command>, &question));
}
Answer (*show_question)(HWND, const std::string&, const std::string&, bool) = ask_in_dialog;

static Answer ask(HWND owner, const UiText& text, const UiText& caption, bool with_cancel, bool about_loss)
{
    enter_says_no = about_loss;
    return show_question(owner, text.value, caption.value, with_cancel);
}

bool ui_ask_yes_no(HWND owner, const UiText& text, const UiText& caption)
{
    return ask(owner, text, caption, false, false) == Answer::yes;
}

bool ui_may_be_lost(HWND owner, const UiText& question, const UiText& caption)
{
    return ask(owner, question, caption, false, true) == Answer::yes;
}

bool ui_may_replace(HWND owner, const std::string& path, const UiText& caption)
{
    return !file_exists(path) ||
           ui_may_be_lost(owner, ui_string(txt::wollen_sie_die_datei_wirklich_32512) + "\n" + path, caption);
}

bool ui_may_drop_entries(HWND dialog)
{
    return ui_may_be_lost(dialog, txt::was_sie_zusammengestellt_haben, txt::hinweis);
}

Answer ui_ask_yes_no_cancel(HWND owner, const UiText& text, const UiText& caption, bool about_loss)
{
    return ask(owner, text, caption, true, about_loss);
}
