#include "ui/name_dialog.h"

#include "strings_main.h"
#include "support/paths.h"
#include "ui/dialog_parts.h"

static constexpr int id_name = 100, most_letters = 100;

struct NameQuestion {
    const DialogLook& look;
    const std::function<bool(HWND, const std::string&)>& keep;
};

static bool take(HWND dialog, const NameQuestion& question)
{
    const std::string name = trimmed(ui_get_text(dialog, id_name));
    if (name.empty())
        ui_error(dialog, txt::bitte_machen_sie_eine_eingabe);
    else if (!is_plain_file_name(name))
        ui_error(dialog, txt::falsche_eingabe_fuer_dateinamen);
    else if (question.keep(dialog, name))
        return true;
    ui_focus(dialog, id_name);
    return false;
}

static INT_PTR CALLBACK NameDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    const auto& question = dialog_record<NameQuestion>(dialog);
    if (const auto done = dialog_look(dialog, question.look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        SendDlgItemMessageA(dialog, id_name, EM_LIMITTEXT, most_letters, 0);
        return TRUE;
    }
    if (message != WM_COMMAND)
        return FALSE;
    if (LOWORD(wparam) == IDCANCEL || (LOWORD(wparam) == IDOK && take(dialog, question)))
        EndDialog(dialog, LOWORD(wparam));
    return TRUE;
}

void ui_ask_name(HWND owner, const char* dialog, const DialogLook& look,
                 const std::function<bool(HWND dialog, const std::string& name)>& keep)
{
    NameQuestion question = {look, keep};
    run_dialog(owner, dialog, NameDialogProc, &question);
}
