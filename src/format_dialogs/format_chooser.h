#pragma once
#include <windows.h>

#include <optional>

#include "doc/candidate_format.h"
#include "format_dialogs/format_list_view.h"
#include "formats/printer_margins.h"
#include "ui/dialog_toolbar.h"

// What the dialogs share in which a label sheet is chosen: the list of formats, the picture of the sheet, the templates
// made for it (in some), and the open document, which follows the choice behind the dialog.
struct FormatChooser {
    bool sheet_only = false;  // no templates, no other files
    HWND dialog = nullptr;
    FormatListView list = {};
    DialogToolbar toolbar;
    SheetFormat format_before;                 // of the document that was open; the one behind the dialog changes
    std::optional<CandidateFormat> candidate;  // shown in the picture
    std::string template_folder;               // of the candidate
    bool template_shown = false;
    PrinterMargins shown_margins;  // in the picture, 0 = not shown
    bool chosen = false;           // the dialog ended with a new document
    bool is_for_upkeep = false;    // the user changes formats there: who closes it wants none of them
};

namespace chooser_id {
constexpr int search = 491, sort = 493, take = 1000;
}

// Runs such a dialog with its record. False: the user cancelled, and what was open before is open again.
bool fmt_run_chooser(HWND owner, const char* dialog, DLGPROC procedure, const FormatChooser& chooser, void* record);

void fmt_set_up_chooser(FormatChooser& chooser, HWND dialog);  // once it has its toolbar

// The format under the cursor: its picture, options and templates. The open document stays.
void fmt_preview_list_item(FormatChooser& chooser, const FormatListItem* item);  // nullptr = none

// Ends the dialog with a new document on the candidate. False: there is none, or the user thought better of it.
bool fmt_take_candidate(FormatChooser& chooser);
// The Enter key takes the format or template that is marked where it is pressed. False: that is in neither list.
bool fmt_take_marked(FormatChooser& chooser);

// What the dialogs do alike; without a result the message is the dialog's own.
std::optional<INT_PTR> fmt_chooser_message(FormatChooser& chooser, UINT message, WPARAM wparam, LPARAM lparam);
