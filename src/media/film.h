#pragma once
#include <windows.h>
#include <vfw.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "kits/imaging/dib.h"
#include "media/film_track.h"

// AVI films, as the system's own functions read them.

class AviLibrary {
public:
    AviLibrary() { AVIFileInit(); }
    ~AviLibrary() { AVIFileExit(); }
    AviLibrary(const AviLibrary&) = delete;
    AviLibrary& operator=(const AviLibrary&) = delete;
};

struct ReleaseTrack {
    void operator()(PAVISTREAM stream) const { AVIStreamRelease(stream); }
};
using UniqueTrack = std::unique_ptr<std::remove_pointer_t<PAVISTREAM>, ReleaseTrack>;

struct CloseFrames {
    void operator()(PGETFRAME frames) const { AVIStreamGetFrameClose(frames); }
};

struct PictureTrack : FilmTrack {
    UniqueTrack stream;
    std::unique_ptr<std::remove_pointer_t<PGETFRAME>, CloseFrames> frames;

    Dib picture_at(int64_t sample) const;  // none before the start and after the end
};

struct SoundTrack : FilmTrack {
    UniqueTrack stream;
    int sample_bytes = 0;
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
OpenedFilm vid_open_film(const std::string& path);  // needs an AviLibrary as long as the film lives
