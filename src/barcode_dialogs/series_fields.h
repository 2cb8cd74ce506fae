#pragma once
#include <windows.h>

#include <optional>
#include <string>

// The fields 100 "Startcode", 101 "Delta", 102 "Anzahl" and 103 "Endwert", of which the last follows the others and the
// other way round.
struct SeriesFields {
    std::string first;
    int step = 1, count = 1;
};

void ser_show_fields(HWND dialog, const SeriesFields& fields);
// The first and the last number may be typed with the texts that stand beside them. Those go to their own fields, in
// place of what the series had there; a text typed there stays, unless it was typed twice.
void ser_take_texts_off(HWND dialog);
void ser_on_field_left(HWND dialog, int control);  // on EN_KILLFOCUS
// A field that takes the focus back then would undo the click.
bool ser_is_button_clicked();
// Nothing, with a beep and the focus in the field, when one cannot be right.
std::optional<SeriesFields> ser_read_fields(HWND dialog);
