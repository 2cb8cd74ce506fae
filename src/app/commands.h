#pragma once
#include <optional>
#include <span>

// Every command of menus, toolbars, tool windows and keys is a row in the table of its group (commands_file.cpp,
// commands_edit.cpp ...). To build one, write its function above the table and name it in the row:
//
//     static void new_document(int) { ... }
//     ...
//     {command_new, "Datei_neu.htm", "IM0102.SCM", new_document},
//
// Its number, name, icon and tooltip stand in data/commands.tsv. A row without a function is greyed in all menus and
// toolbars and does nothing.

enum : unsigned short {
    // How the user can ask for a command's help in place of running it
    by_pointer = 1,  // "Direkthilfe", then the command
    by_page = 2,     // F1 in a menu
    by_movie = 4,    // F2 in a menu
    by_all = 7,
    pointer_stays = 8,      // after the page the pointer still asks
    page_only_clears = 16,  // F1 is forgotten without showing anything

    // When it is offered. Conditions of a single command stand in command_state.cpp.
    needs_elements = 32,  // on the label
    needs_table = 64,     // a database is open
    not_for_parts = 128,  // which do not repeat on the sheet

    ends_typing = 256,  // others interrupt it
};

struct Command {
    int number;
    const char* page;   // of the help file
    const char* movie;  // of the movie folder
    void (*run)(int number) = nullptr;
    unsigned short traits = by_all;
    int acts_as = 0;                     // runs the command of that number, under this help if it has a page
    const char* pointer_page = nullptr;  // where it is not the same page
};

// The menus of texts, pictures, shapes and barcodes have commands of their own that do what others do.
constexpr Command same_command(int number, int other) { return {number, nullptr, nullptr, nullptr, 0, other}; }

extern const std::span<const Command> file_commands, settings_commands, edit_commands, view_commands, insert_commands,
    change_commands, align_commands, object_commands, table_commands, help_commands, tool_window_commands;

const Command* app_find_command(int number);  // nullptr for an unknown number
const Command* app_find_acting(int number);   // the command that it acts as, or itself
bool app_command_is_built(int number);
std::optional<int> app_command_picture(int number);  // its cell in the strips MENU_COMMAND and BAR_COMMAND
int app_command_tooltip(int number);                 // its text, 0 = none

// Runs a command, or shows its help when the user has asked for that. Menus, keys and buttons all end here; commands
// that go on with another command call it too.
void app_run_command(int number);
