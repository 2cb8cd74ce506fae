#include "ui/file_dialog.h"

#include <dlgs.h>

#include "strings_main.h"
#include "support/paths.h"

bool ui_begin_file_page(HWND page, UINT message, LPARAM lparam)
{
    if (message == WM_INITDIALOG)
        SetWindowLongPtrA(page, DWLP_USER, reinterpret_cast<OPENFILENAMEA*>(lparam)->lCustData);
    return GetWindowLongPtrA(page, DWLP_USER) != 0;
}

void ui_name_file_dialog(HWND page, int confirm, int file_kind)
{
    const struct {
        int control, text;
    } texts[] = {{IDOK, confirm},
                 {IDCANCEL, txt::abbrechen},
                 {pshHelp, txt::hilfe_7700},
                 {stc3, txt::dateiname_7800},
                 {stc2, file_kind}};
    for (const auto& [control, text] : texts)
        SendMessageA(GetParent(page), CDM_SETCONTROLTEXT, control, reinterpret_cast<LPARAM>(ui_string(text).c_str()));
}

std::string ui_marked_file(HWND page)
{
    std::string path(1024, '\0');
    const LRESULT length =
        SendMessageA(GetParent(page), CDM_GETFILEPATH, path.size(), reinterpret_cast<LPARAM>(path.data()));
    path.resize(length > 0 && length <= static_cast<LRESULT>(path.size()) ? length - 1 : 0);
    return file_exists(path) ? path : "";
}

static UINT_PTR CALLBACK SaveDialogHookProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (!ui_begin_file_page(page, message, lparam))
        return FALSE;
    if (auto done = dialog_look(page, dialog_record<const DialogLook>(page), message, wparam, lparam))
        return *done;
    if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lparam)->code == CDN_INITDONE)
        ui_name_file_dialog(page, txt::speichern_32730, txt::speichern_als);
    return FALSE;
}

std::optional<std::string> ui_show_save_dialog(HWND owner, FileChoice& choice, const DialogLook& look)
{
    choice.dialog = "SAVEDLG32";
    choice.procedure = SaveDialogHookProc;
    choice.record = const_cast<DialogLook*>(&look);
    return ui_choose_save_file(owner, choice);
}
