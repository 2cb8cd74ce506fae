#pragma once
#include <optional>
#include <vector>

#include "media/film_track.h"
#include "support/bytes.h"
#include "support/handles.h"

// Where the pictures and the sound of an AVI film lie. The system has a reader of its own, but a few wrong bytes end
// it, and the program with it.

struct FilmPortion {   // a picture, or some samples of sound
    uint64_t place;    // in the file, which holds all of it
    uint32_t size;     // 0: the picture before is shown once more
    bool is_key;       // a picture that needs none before it
    uint64_t earlier;  // bytes of the same stream
};

struct FilmStream {
    uint32_t type = 0;  // streamtypeVIDEO, ...
    FilmTrack times;
    uint32_t sample_size = 0;  // of sound, in bytes
    Bytes format;
    std::vector<FilmPortion> portions;

    uint64_t size() const { return portions.empty() ? 0 : portions.back().earlier + portions.back().size; }
};

struct FilmFile {
    UniqueHandle file;
    std::vector<FilmStream> streams;

    Bytes read(uint64_t place, size_t size) const;  // less where the file ends
    Bytes read(const FilmStream& stream, uint64_t from, size_t size) const;
};

std::optional<FilmFile> read_film_file(UniqueHandle file);  // nothing when it is no film
