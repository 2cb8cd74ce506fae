#pragma once
#include <windows.h>

#include <initializer_list>
#include <optional>
#include <string_view>

#include "support/measure.h"

// Fields for numbers and measures.

// Lets through what belongs to a number; a typed comma becomes a point.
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
// The first characters are digits; else the user is told.
bool ui_check_digits(HWND owner, std::string_view text, size_t first_characters);

double ui_get_decimal(HWND dialog, int control);  // takes a comma or a point; 0 when there is no number
void ui_set_decimal(HWND dialog, int control, double value, int places);

// Pairs of fields for label units shown in the unit of the dialog. The second field may be none.
struct FieldPair {
    int first, second = 0;
};
struct UnitPair {
    double first, second = 0;  // label units
};
void ui_show_unit_fields(HWND dialog, FieldPair fields, UnitPair values, MeasureUnit unit);
void ui_show_unit_fields_1dp(HWND dialog, FieldPair fields, UnitPair values, MeasureUnit unit);  // 12.5 mm
// Nothing, with a message and the focus in the field, when a value is negative. Without second field its value is 1
// unit of the dialog.
std::optional<UnitPair> ui_read_unit_fields(HWND dialog, FieldPair fields, MeasureUnit unit);

// Three radio buttons with consecutive numbers choose between pixels, millimetres and inches. The fields then show what
// they hold in that unit; a wrong entry keeps the old one.
void ui_change_unit(HWND dialog, int first_button, std::initializer_list<FieldPair> fields, MeasureUnit& unit,
                    MeasureUnit chosen);
