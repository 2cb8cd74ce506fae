#pragma once
#include <windows.h>
#include <commdlg.h>

#include <optional>
#include <string>

#include "support/text.h"

// The system's own dialogs for files, folders and colours. Without a result the user cancelled.

struct FileChoice {
    std::string title;
    std::string filter;  // pairs of name and pattern, each ended by a zero character or "|"
    std::string folder;  // shown first
    const char* last_folder =
        nullptr;              // the setting that tells where such a file was chosen last; goes before `folder`
    std::string name;         // proposed
    int filter_index = 1;     // goes in and out, from 1
    bool may_be_new = false;  // to open: a name that no file has yet

    // Controls that stand below the system's own, with their procedure. It gets the record with dialog_record.
    const char* dialog = nullptr;
    LPOFNHOOKPROC procedure = nullptr;
    void* record = nullptr;
};
std::optional<std::string> ui_choose_open_file(HWND owner, FileChoice& choice);

// The name that is typed may tell another of the offered kinds than the list; one that tells none gets the extension of
// the chosen kind. Asks before an existing file.
std::optional<std::string> ui_choose_save_file(HWND owner, FileChoice& choice);
bool ui_is_of_kind(const std::string& path, const std::string& patterns);  // as a filter has them: "*.jpg;*.jpeg"

std::optional<std::string> ui_choose_folder(HWND owner, const std::string& shown_first = "");  // no last backslash
void ui_browse_folder_to_control(HWND dialog, int control);
std::optional<COLORREF> ui_choose_color(HWND owner, COLORREF current);

// Every such dialog is run by these; tests put their own there. Dialogs with templates and hooks go through them too.
extern BOOL (*run_open_dialog)(OPENFILENAMEW& dialog);
extern BOOL (*run_save_dialog)(OPENFILENAMEW& dialog);
extern BOOL (*run_color_dialog)(CHOOSECOLORA& dialog);
extern std::optional<std::string> (*run_folder_dialog)(HWND owner, const std::string& title, const std::string& first);
