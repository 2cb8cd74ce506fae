#include "strings_main.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/questions.h"

constexpr UINT notice_ms = 1800;

static constexpr DialogLook notice_look = {.title = txt::hinweis, .help_page = "info.htm"};

static INT_PTR CALLBACK notice_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, notice_look, message, wparam, lparam))
        return *done;
    switch (message) {
    case WM_INITDIALOG:
        ui_set_growing_text(dialog, id_notice, dialog_record<std::string>(dialog));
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
