#include "ui/file_dialog.h"

#include <dlgs.h>

#include "strings_main.h"
#include "support/paths.h"

bool ui_begin_file_page(HWND page, UINT message, LPARAM lparam)
{
    if (message == WM_INITDIALOG)
        SetWindowLongPtrA(page, DWLP_USER, reinterpret_cast<OPENFILENAMEW*>(lparam)->lCustData);
    return GetWindowLongPtrA(page, DWLP_USER) != 0;
}

void ui_set_file_dialog_text(HWND dialog, int control, const std::string& text)
{
    SendMessageW(dialog, CDM_SETCONTROLTEXT, control, reinterpret_cast<LPARAM>(to_wide(text).c_str()));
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
        ui_set_file_dialog_text(GetParent(page), control, ui_string(text));
}

std::string ui_marked_file(HWND page)
{
    wchar_t path[1024] = L"";
    SendMessageW(GetParent(page), CDM_GETFILEPATH, std::size(path), reinterpret_cast<LPARAM>(path));
    const std::string taken = take_path(path);
    return file_exists(taken) ? taken : "";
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
