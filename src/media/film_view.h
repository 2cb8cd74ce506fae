#pragma once
#include <map>

#include "media/film.h"
#include "media/film_sound.h"
#include "media/film_strip.h"

// The viewer of a film: its pictures as a strip that the user scrolls, plays and marks.
struct FilmView {
    Film film = {};
    FilmSound sound = {};
    HWND window = nullptr;

    int64_t time_ms = 0;                     // of the picture in the middle
    int scrolled_px = 0;                     // down, when the tracks have no room
    std::vector<MarkedSamples> marked = {};  // of each track

    struct Playing {
        uint64_t started_ms;  // by the clock
        int64_t from_ms;      // of the film
    };
    std::optional<Playing> playing = {};

    using ShownPictures = std::map<std::pair<const PictureTrack*, int64_t>, Dib>;
    ShownPictures shown = {};  // decoding takes long, and most are needed again
};

void vid_create_film_view(HWND parent, const RECT& place, FilmView& view);
void vid_show_film(FilmView& view, Film film);
void vid_play(FilmView& view);  // again: stops
void vid_stop(FilmView& view);
void vid_show_time(FilmView& view, int64_t time_ms);
Dib vid_marked_picture(const FilmView& view);  // the first one; none when nothing is marked
