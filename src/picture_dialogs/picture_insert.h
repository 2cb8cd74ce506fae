#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "doc/element_record.h"

// Pictures on the open label. All tell the user what goes wrong, and are true when the label has changed.

// In place of the selected picture, else as a new one.
bool pic_insert_file(std::string path, std::optional<COLORREF> transparent = {});
bool pic_insert_picture(Dib picture, const std::string& file, std::optional<COLORREF> transparent = {});
// Before a picture comes: the last one is still selected when the user brings the next. False: he gives that up.
bool pic_ask_what_it_replaces(HWND owner);
bool pic_open_picture_file(HWND owner);  // the user chooses the file, and whether it replaces the selected picture
bool pic_insert_new(const Dib& picture, const std::string& file,
                    std::optional<COLORREF> transparent = {});  // always a new one
bool pic_paste_clipboard_picture(HWND owner);  // likewise; false, without a word, only when the clipboard holds none
bool pic_insert_euro_symbol();

// Names for pictures that have no file yet; label files take such pictures along.
std::string pic_new_temp_file(const std::string& extension = ".png");
// Gives one its file; empty, and the user was told: it cannot be written.
std::string pic_save_in_temp_file(HWND owner, const Dib& picture, const std::string& made_from = "");
