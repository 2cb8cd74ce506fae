#pragma once
#include <optional>
#include <string>
#include <vector>

#include "media/film_pictures.h"

// AVI films: their pictures, and the sound that is played with them.

struct PictureTrack : FilmTrack {
    std::unique_ptr<FilmPictures> pictures;

    Dib picture_at(int64_t sample) const;  // none before the start and after the end
};

struct SoundTrack : FilmTrack {
    std::shared_ptr<const FilmFile> film;
    const FilmStream* stream;
    int sample_bytes;

    Bytes samples(int64_t first, int count) const;  // fewer where the sound ends
};

struct Film {
    std::vector<PictureTrack> pictures;  // the first sets the pace
    std::optional<SoundTrack> sound;     // the one that is played

    explicit operator bool() const { return !pictures.empty() || sound; }
    int64_t start_ms() const;
    int64_t last_ms() const;
};

struct OpenedFilm {
    Film film;          // what can be shown or heard; empty when nothing can
    std::string fault;  // for the user: what went wrong or is missing
};
OpenedFilm vid_open_film(const std::string& path);
