#pragma once
#include <windows.h>

#include <optional>

// Fields for numbers. All dialogs read them here, so that each refuses what is not wholly a number of its kind.

// Lets through what belongs to a number; a typed point becomes a comma. Fields for whole numbers take it as well:
// without it 2,5 would become 25.
struct NumberField {
    int most_characters = 8;
    bool with_minus = false;
    bool with_arrows = false;  // up-down arrows for whole numbers between the bounds
    int lowest = 0, highest = 100;
};
void ui_attach_numeric_edit(HWND dialog, int control, const NumberField& kind);  // again: replaces the kind
void ui_detach_numeric_edit(HWND dialog, int control);                           // else at the end of the dialog

// A field for whole numbers with its up-down arrows.
void ui_attach_number(HWND dialog, int control, int lowest, int highest, int value);
// The number, or nothing after telling the user what is wrong and going back to the field.
std::optional<int> ui_read_number(HWND dialog, int control, int lowest, int highest);
std::optional<int> ui_typed_number(HWND dialog, int control);  // while he types: nothing when it is none yet

// The same for numbers with a comma. A field that is left as it is keeps its exact value, though less of it may be
// shown. It may show the value in another unit, whose size is told.
void ui_set_decimal(HWND dialog, int control, double value, int most_places, double unit = 1);
std::optional<double> ui_read_decimal(HWND dialog, int control, double lowest, double highest, double unit = 1);
std::optional<double> ui_typed_decimal(HWND dialog, int control, double unit = 1);
