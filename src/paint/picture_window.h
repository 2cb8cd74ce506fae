#pragma once
#include <functional>
#include <optional>
#include <string>

#include "paint/edit_picture.h"
#include "paint/paint_tools.h"
#include "paint/picture_view.h"
#include "support/mouse.h"

// A window of the picture editor with one picture. Its frame holds as many as were opened.
struct PictureWindow {
    HWND handle = nullptr;
    std::string name;
    int number = 0;  // told after the name while other windows show the same file
    EditedPicture picture;
    Dib opened = {};  // as it came
    std::function<bool(const Dib&)> hand_back;

    PictureView view = {};
    bool magnifies = false;  // around the pointer

    Press press = {};                            // of the button
    Stroke stroke = {};                          // under the held button; without pixels there is none
    std::optional<LiftedSelection> lifted = {};  // is moved by that stroke
};

void pic_register_window_class();
bool pic_create_image_window(HWND client, const std::string& file, const Dib& dib,
                             std::function<bool(const Dib&)> hand_back);
PictureWindow* pic_active_window(HWND client);  // nullptr without one
PictureWindow* pic_window_of(HWND handle);
std::vector<HWND> pic_windows(HWND client);
std::string pic_window_title(const PictureWindow& window);

void pic_show_changed(PictureWindow& window);  // the window follows its picture
// Takes what a command has made. Without it there was no memory, and the user is told.
void pic_change(PictureWindow& window, const Dib& changed);

void pic_zoom_to(PictureWindow& window, int percent);
void pic_switch_magnifier(PictureWindow& window);
