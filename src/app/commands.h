#pragma once
#include <climits>
#include <optional>
#include <span>

#include "doc/element_record.h"

// Every command of menus, toolbars, tool windows and keys is a row in the table of its group (commands_file.cpp,
// commands_edit.cpp ...). To build one, write its function above the table and name it in the row:
//
//     static void new_document(int) { ... }
//     ...
//     {command_new, "Datei_neu.htm", "IM0102.SCM", new_document},
//
// One that only opens a dialog needs none: its row names that of the dialog (command_steps.h).
//
// Its number, name, icon and tooltip stand in data/commands.tsv. The menus of texts, pictures, shapes and barcodes have
// commands of their own that do what others do: that file says which, and they need no row here, unless they have a
// help page of their own. A row without a function is greyed in all menus and toolbars and does nothing.

enum : unsigned short {  // When a command is offered. Conditions of a single one stand in command_state.cpp.
    needs_elements = 1,  // on the label
    needs_table = 2,     // a database is open
    not_for_parts = 4,   // which do not repeat on the sheet

    ends_typing = 8,  // others interrupt it
};

// What must be selected. Without it a command is grey, and when a key asks for it the user is told what is missing.
struct Needed {
    int message;  // told when too few or too many elements are selected
    int least = 1, most = INT_MAX;
    bool (*suits)(const ElementRecord&) = nullptr;  // each of them
    bool takes_some = false;                        // one that suits is enough; the others leave the selection
    bool makes_new = false;                         // where none suits
    bool takes_typed = false;                       // where nothing is selected: the text that is being typed
};
constexpr Needed or_typed_text(Needed needed)
{
    needed.takes_typed = true;
    return needed;
}

// Page and movie are shown in place of running the command when the user has asked for help on the next one: with
// "Direkthilfe", F1 or F2.
struct Command {
    int number;
    const char* page = nullptr;   // of the help file
    const char* movie = nullptr;  // of the movie folder
    void (*run)(int number) = nullptr;
    const Needed* needed = nullptr;  // none: it works with anything, also with nothing
    unsigned short traits = 0;
    const char* pointer_page = nullptr;  // for "Direkthilfe", where it is not the same page
};

extern const std::span<const Command> file_commands, print_commands, settings_commands, edit_commands, view_commands,
    surface_commands, insert_commands, text_commands, object_commands, change_commands, align_commands, table_commands,
    help_commands, tool_window_commands;

const Command* app_find_command(int number);  // nullptr for an unknown number
const Command* app_find_acting(int number);   // the command that it acts as, or itself
bool app_command_is_built(int number);
std::optional<int> app_command_picture(int number);  // its cell in the strips MENU_COMMAND and BAR_COMMAND
int app_command_tooltip(int number);                 // its text, 0 = none

// Runs a command, or shows its help when the user has asked for that. Menus, keys and buttons all end here; commands
// that go on with another command call it too.
void app_run_command(int number);
