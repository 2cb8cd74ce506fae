#include "media/film.h"

#include <algorithm>
#include "support/text.h"

#include "kits/imaging/dib_conversion.h"
#include "strings_main.h"

// ---- Streams

static FilmTrack track_of(const AVISTREAMINFOA& info)
{
    return {.scale = info.dwScale, .rate = info.dwRate, .start = info.dwStart, .length = info.dwLength};
}

// The system counts samples in 31 bits. No film lasts longer than a month.
static bool has_sane_times(const AVISTREAMINFOA& info)
{
    constexpr int64_t most_samples = INT32_MAX, most_ms = int64_t{31} * 24 * 3600 * 1000;
    const FilmTrack track = track_of(info);
    return track.scale > 0 && track.rate > 0 && track.length > 0 && track.end() <= most_samples &&
           static_cast<double>(track.end()) * track.sample_ms() <= most_ms;
}

// "XVID" of the file's four letters; pictures without a procedure have no such name.
static std::string procedure_name(PAVISTREAM stream)
{
    BITMAPINFOHEADER format = {};
    LONG size = sizeof format;
    AVIStreamReadFormat(stream, 0, &format, &size);
    std::string name(reinterpret_cast<const char*>(&format.biCompression), 4);
    return std::ranges::all_of(name, [](unsigned char letter) { return letter > ' ' && letter < 127; }) ? name : "";
}

static std::string missing_codec(PAVISTREAM stream)
{
    const std::string name = procedure_name(stream);
    return fill_in(txt::die_bilder_dieses_films_koennen, {name.empty() ? "" : " \"" + name + "\""});
}

static std::string add_pictures(Film& film, UniqueTrack stream, const AVISTREAMINFOA& info)
{
    PictureTrack track = {track_of(info), std::move(stream), nullptr};
    track.frames.reset(AVIStreamGetFrameOpen(track.stream.get(), nullptr));
    const Dib first = track.picture_at(track.start);
    if (!first)
        return missing_codec(track.stream.get());
    track.picture = {first.width(), first.height()};
    film.pictures.push_back(std::move(track));
    return {};
}

static void add_sound(Film& film, UniqueTrack stream, const AVISTREAMINFOA& info)
{
    if (!film.sound && info.dwSampleSize > 0 && info.dwSampleSize <= INT32_MAX)
        film.sound = SoundTrack{track_of(info), std::move(stream), static_cast<int>(info.dwSampleSize)};
}

static size_t packed_size(const BITMAPINFOHEADER& header)
{
    const size_t colors = header.biClrUsed || header.biBitCount > 8 ? header.biClrUsed : size_t{1} << header.biBitCount;
    const size_t masks = header.biSize == sizeof header && header.biCompression == BI_BITFIELDS ? 12 : 0;
    const size_t rows = dib_row_size(std::abs(header.biWidth), header.biBitCount) * std::abs(header.biHeight);
    return header.biSize + masks + colors * sizeof(RGBQUAD) + (header.biSizeImage ? header.biSizeImage : rows);
}

Dib PictureTrack::picture_at(int64_t sample) const
{
    if (!frames || sample < start || sample >= end())
        return {};
    const void* packed = AVIStreamGetFrame(frames.get(), static_cast<LONG>(sample));
    if (!packed)
        return {};
    const size_t size = packed_size(*static_cast<const BITMAPINFOHEADER*>(packed));
    return dib_from_packed({static_cast<const uint8_t*>(packed), size});
}

// ---- Files

int64_t Film::start_ms() const
{
    int64_t first = sound ? sound->ms_of(sound->start) : INT64_MAX;
    for (const PictureTrack& track : pictures)
        first = std::min(first, track.ms_of(track.start));
    return first;
}

int64_t Film::last_ms() const
{
    int64_t last = sound ? sound->last_ms() : 0;
    for (const PictureTrack& track : pictures)
        last = std::max(last, track.last_ms());
    return last;
}

static std::string read_streams(PAVIFILE file, Film& film)
{
    constexpr int most_streams = 25;
    std::string fault;
    PAVISTREAM opened = nullptr;
    for (int i = 0; AVIFileGetStream(file, &opened, 0, i) == AVIERR_OK; ++i) {
        UniqueTrack stream(opened);
        if (i == most_streams)
            return ui_string(txt::der_film_hat_mehr_als);
        AVISTREAMINFOA info = {};
        if (AVIStreamInfoA(opened, &info, sizeof info) != AVIERR_OK || !has_sane_times(info))
            continue;
        if (info.fccType == streamtypeVIDEO) {
            if (const std::string missing = add_pictures(film, std::move(stream), info); !missing.empty())
                fault = missing;
        } else if (info.fccType == streamtypeAUDIO) {
            add_sound(film, std::move(stream), info);
        }
    }
    return fault;
}

OpenedFilm vid_open_film(const std::string& path)
{
    PAVIFILE file = nullptr;
    const HRESULT result = AVIFileOpenA(&file, path.c_str(), OF_READ | OF_SHARE_DENY_WRITE, nullptr);
    if (result == AVIERR_BADFORMAT)
        return {{}, ui_string(txt::falsches_format)};
    if (result != AVIERR_OK)
        return {{}, ui_string(txt::der_film_laesst_sich_nicht) + "\n" + path};
    OpenedFilm opened;
    opened.fault = read_streams(file, opened.film);
    AVIFileRelease(file);
    if (!opened.film && opened.fault.empty())
        opened.fault = ui_string(txt::in_dieser_datei_sind_weder) + "\n" + path;
    return opened;
}
