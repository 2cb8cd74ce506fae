#pragma once
#include <windows.h>

#include <string>

// Help pages and help movies.

// Opens a page of the program's help, or of another help file.
void help_show_topic(HWND owner, const char* page, const std::string& help_file = "");
void help_open_viewer(HWND owner);  // with the program's help; it stays open when the program ends
// Plays a movie of the movie folder; asks for the folder when the player is missing. False when no folder is set.
bool help_play_video(HWND owner, const char* movie);
bool help_play_intro_video(HWND owner, const char* movie);  // the same, but tells when no folder is set
void help_show_video_notice(HWND owner);                    // how to get all movies
bool help_start_movie(const std::string& folder, const std::string& movie);  // both in that folder, as is the player
bool help_has_movies();                                                      // a movie folder is set

// F1 and F2 in a menu: the next command shows its page or movie in place of acting.
struct HelpRequest {
    bool page = false, movie = false;
};
inline HelpRequest help_request;
bool help_wanted();  // F1 was pressed; asked once, then forgotten

// Tests put their own functions here.
extern bool (*open_help_page)(HWND owner, const std::string& help_file, const std::string& page);  // else tells why not
extern bool (*start_program)(const std::string& program, const std::string& arguments);
