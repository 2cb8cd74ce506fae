#pragma once
// Makes AVI films for tests.
#include <windows.h>
#include <vfw.h>

#include <fstream>
#include <string>
#include <vector>

struct TestFilm {
    int pictures = 10, width = 64, height = 48;
    int rate = 10, scale = 1;  // pictures a second
    int sound_ms = 0;          // 8000 samples a second, of one byte
    DWORD codec = BI_RGB;      // BI_RLE8 compresses the pictures; of others only the name stands in the file
};

// Each picture has one grey, 10 darker than the one before.
inline BYTE grey_of_picture(int number) { return static_cast<BYTE>(250 - 10 * number); }

inline PAVISTREAM add_stream(PAVIFILE file, DWORD type, int rate, int scale, int sample_size, void* format, LONG size)
{
    AVISTREAMINFOA info = {};
    info.fccType = type;
    info.dwRate = rate;
    info.dwScale = scale;
    info.dwSampleSize = sample_size;
    info.dwQuality = static_cast<DWORD>(-1);
    PAVISTREAM stream = nullptr;
    AVIFileCreateStreamA(file, &stream, &info);
    AVIStreamSetFormat(stream, 0, format, size);
    return stream;
}

inline void write_pictures(PAVISTREAM stream, int count, LONG size)
{
    for (int i = 0; i < count; ++i) {
        std::vector<BYTE> rows(size, grey_of_picture(i));
        AVIStreamWrite(stream, i, 1, rows.data(), size, AVIIF_KEYFRAME, nullptr, nullptr);
    }
}

// After the first, each picture changes one row less than the one before, from the lowest up.
inline void write_changes(PAVISTREAM stream, const TestFilm& film)
{
    for (int i = 0; i < film.pictures; ++i) {
        std::vector<BYTE> runs;
        for (int row = i; row < film.height; ++row)
            runs.insert(runs.end(), {static_cast<BYTE>(film.width), grey_of_picture(i), 0, 0});
        runs.insert(runs.end(), {0, 1});
        AVIStreamWrite(stream, i, 1, runs.data(), static_cast<LONG>(runs.size()), i ? 0 : AVIIF_KEYFRAME, nullptr,
                       nullptr);
    }
}

inline void write_silence(PAVISTREAM stream, int count)
{
    std::vector<BYTE> samples(count, 128);
    AVIStreamWrite(stream, 0, count, samples.data(), count, 0, nullptr, nullptr);
}

// Wine counts the writes, not the samples.
inline void correct_sound_length(const std::string& path, uint32_t samples)
{
    std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
    std::string head(1000, '\0');
    file.read(head.data(), static_cast<std::streamsize>(head.size()));
    constexpr size_t place_of_length = 32;
    file.seekp(static_cast<std::streamoff>(head.find("auds") + place_of_length));
    file.write(reinterpret_cast<const char*>(&samples), sizeof samples);
}

inline bool write_film(const std::string& path, const TestFilm& film = {})
{
    AVIFileInit();
    PAVIFILE file = nullptr;
    const bool is_made = AVIFileOpenA(&file, path.c_str(), OF_WRITE | OF_CREATE, nullptr) == AVIERR_OK;
    if (is_made) {  // all streams must be there before the first is written to
        const LONG size = (film.width * 3 + 3) / 4 * 4 * film.height;
        const bool has_runs = film.codec == BI_RLE8;
        struct {
            BITMAPINFOHEADER header;
            RGBQUAD greys[256];
        } dib = {{sizeof(BITMAPINFOHEADER), film.width, film.height, 1, WORD(has_runs ? 8 : 24), film.codec,
                  DWORD(size), 0, 0, 0, 0},
                 {}};
        for (int i = 0; i < 256; ++i)
            dib.greys[i] = {BYTE(i), BYTE(i), BYTE(i), 0};
        WAVEFORMATEX wave = {WAVE_FORMAT_PCM, 1, 8000, 8000, 1, 8, 0};
        PAVISTREAM pictures = nullptr, sound = nullptr;
        if (film.pictures)
            pictures = add_stream(file, streamtypeVIDEO, film.rate, film.scale, 0, &dib,
                                  has_runs ? sizeof dib : sizeof dib.header);
        if (film.sound_ms)
            sound = add_stream(file, streamtypeAUDIO, 8000, 1, 1, &wave, sizeof wave);
        if (pictures) {
            has_runs ? write_changes(pictures, film) : write_pictures(pictures, film.pictures, size);
            AVIStreamRelease(pictures);
        }
        if (sound) {
            write_silence(sound, film.sound_ms * 8);
            AVIStreamRelease(sound);
        }
        AVIFileRelease(file);
        if (film.sound_ms)
            correct_sound_length(path, film.sound_ms * 8);
    }
    AVIFileExit();
    return is_made;
}
