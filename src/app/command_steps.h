#pragma once
#include "app/commands.h"
#include "app/main_frame.h"
#include "doc/document_operations.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "ui/main_window.h"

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

// For commands that change the selected element or add one: without a selection the label must have room.
inline bool app_can_insert() { return !g_open.selection.empty() || doc_has_room_for(); }

// Commands that only open a dialog name it in their row: opens<pic_show_size_dialog>.
template <auto show_dialog, CommandDialog::Work work = CommandDialog::stays>
void opens(int)
{
    const CommandDialog dialog(work);
    show_dialog(g_hwnd_main);
}
template <auto show_dialog, CommandDialog::Work work = CommandDialog::stays>
void opens_to_insert(int)
{
    if (app_can_insert())
        opens<show_dialog, work>(0);
}
template <auto act>
void does(int)  // commands that are one function and no more
{
    act();
}
template <auto show_dialog>
void opens_in_place(int)  // of the open document: the save question comes first
{
    if (app_confirm_discard())
        opens<show_dialog>(0);
}

void app_finish_command();  // the same without a dialog: repaints, updates the menus and gives the label the focus

void app_refuse(int text);   // tells the user why a command does nothing
void app_tell_unsuitable();  // "Diese Funktion wird für dieses Element nicht unterstützt !"

void app_set_state_of_selection(int state, bool on);

// ---- What commands need to have selected

inline constexpr Needed one_element = {txt::bitte_markieren_sie_ein_element},
                        an_element = or_typed_text({txt::bitte_waehlen_sie_ein_element_aus_mit_2952}),
                        two_elements = {txt::bitte_markieren_sie_mindestens_zwei_2970, 2};

template <KindTrait trait>
bool has_trait(const ElementRecord& element)
{
    return element.has_trait(trait);
}
template <ElementState state>
bool has_state(const ElementRecord& element)
{
    return element.has_state(state);
}
template <KindRefusal refusal>
bool allows(const ElementRecord& element)
{
    return !element.refuses(refusal);
}

std::optional<int> app_meant_typed_text(const Needed* needed);   // where nothing is selected and it will do
std::optional<int> app_missing_selection(const Needed* needed);  // text that tells it; none: all is there
// The same, told to the user. A right click into a frame takes the frame and the text in it: where some are enough,
// only those that the command is for stay selected.
bool app_has_selected(const Needed* needed);
// Where nothing is selected: all of the label, when the user agrees to the question. Else that was looked at before.
bool app_has_selected_or_all(const Needed& needed, int question);

// The save question, then an empty label on the same sheet. False: the command must not go on.
bool app_start_afresh();

// The document has a file, if need be after the user was asked to name one. False: he did not.
bool app_has_file();
// The same, and it lies there as it is.
bool app_save_changes();
