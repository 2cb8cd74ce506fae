#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

// The boxes in which the user describes a new field of a table. Dialogs give the words for their labels themselves.

struct NewField {
    std::string name;
    char letter = 'c';  // of its type: c text, else see special_fields.h
    int length = 0;
};

std::string dbs_capitals(const std::string& name);  // "Straße" becomes "STRASSE"

void dbs_begin_new_field(HWND dialog);
void dbs_choose_field_type(HWND dialog);  // after another choice in the list of types
void dbs_show_new_field(HWND dialog, const NewField& field);
void dbs_clear_new_field(HWND dialog);

// What the user has typed. Nothing, with the focus in the wrong box, when no table can hold it or another field has its
// name.
std::optional<NewField> dbs_read_new_field(HWND dialog, const std::vector<std::string>& other_names);
