#pragma once
#include "doc/open_document.h"

// What commands share before and after their own work.

// Lives while a command shows a dialog: whatever the mouse had begun ends. At its end label, menus and status bar are
// up to date and the label has the focus again.
class CommandDialog {
public:
    enum Work {
        stays,
        hidden,  // desk and label make room for a dialog as large as the window
        typing   // a text being typed stays under edit: the dialog changes its look or puts something there
    };
    explicit CommandDialog(Work work = stays);
    ~CommandDialog();
    CommandDialog(const CommandDialog&) = delete;
    CommandDialog& operator=(const CommandDialog&) = delete;

private:
    Work work_;
};

void app_finish_command();  // the same without a dialog: repaints, updates the menus and gives the label the focus

// The selected elements of what is being edited, in the order of the selection
std::vector<ElementRecord*> app_selected_elements();

void app_refuse(int text);  // tells the user why a command does nothing

// Refusals: they tell the user and give false.
bool app_something_selected();
bool app_selection_suits(bool (*suits)(const ElementRecord&));
// Leaves only those selected that the command is for: a right click into a frame takes the frame and the text in it.
bool app_select_suitable(bool (*suits)(const ElementRecord&));
void app_tell_unsuitable();  // "Diese Funktion wird für dieses Element nicht unterstützt !"

// The save question, then an empty label on the same sheet. False: the command must not go on.
bool app_start_afresh();

// The document lies in its file as it is, if need be after the user has named one. False: he did not save it.
bool app_save_changes();
