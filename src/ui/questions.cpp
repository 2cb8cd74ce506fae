#include "ui/questions.h"

#include "strings_main.h"
#include "support/gdi.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

// Makes room for a long text: the dialog grows, what stands below the text moves down.
static void show_text(HWND dialog, int control, const std::string& text)
{
    ui_set_text(dialog, control, text);
    HWND field = GetDlgItem(dialog, control);
    RECT room, needed;
    GetClientRect(field, &room);
    needed = room;
    {
        const WindowDc dc(field);
        const Selected font(dc, reinterpret_cast<HFONT>(SendMessageA(field, WM_GETFONT, 0, 0)));
        DrawTextA(dc, text.c_str(), -1, &needed, DT_CALCRECT | DT_WORDBREAK | DT_NOPREFIX);
    }
    const int more = needed.bottom - room.bottom;
    if (more <= 0)
        return;
    SetWindowPos(field, nullptr, 0, 0, room.right, needed.bottom, SWP_NOMOVE | SWP_NOZORDER);
    for (HWND button = GetWindow(field, GW_HWNDNEXT); button; button = GetWindow(button, GW_HWNDNEXT)) {
        RECT area;
        GetWindowRect(button, &area);
        MapWindowPoints(nullptr, dialog, reinterpret_cast<POINT*>(&area), 2);
        SetWindowPos(button, nullptr, area.left, area.top + more, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
    }
    RECT whole;
    GetWindowRect(dialog, &whole);
    SetWindowPos(dialog, nullptr, 0, 0, width_of(whole), height_of(whole) + more, SWP_NOMOVE | SWP_NOZORDER);
}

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
        show_text(dialog, id_text, question.text);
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
        show_text(dialog, id_notice, dialog_record<std::string>(dialog));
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
