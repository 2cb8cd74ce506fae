#pragma once
#include <array>

#include "media/film.h"
#include "media/sound_ring.h"

// Plays the sound of a film. The window gets MM_WOM_DONE, which it passes on. Without a device the film is silent.
class FilmSound {
public:
    FilmSound() = default;
    ~FilmSound() { stop(); }
    FilmSound(const FilmSound&) = delete;
    FilmSound& operator=(const FilmSound&) = delete;

    void play(HWND window, const SoundTrack& track, int64_t from_ms);
    void stop();
    void buffer_done();
    std::optional<int64_t> time_ms() const;  // of the film; nothing while it is silent

private:
    struct Buffer {
        WAVEHDR header;
        std::array<char, 16384> data;
    };
    bool open(HWND window);
    bool fill();

    HWAVEOUT device_ = nullptr;
    HWND window_ = nullptr;
    const SoundTrack* track_ = nullptr;
    DWORD samples_per_second_ = 0, bytes_per_second_ = 0;
    int64_t start_ms_ = 0;
    std::vector<Buffer> buffers_;
    std::optional<SoundRing> ring_;
};
