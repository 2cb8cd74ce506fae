#include "media/film.h"

#include <algorithm>

#include "strings_main.h"
#include "support/text.h"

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

Dib PictureTrack::picture_at(int64_t sample) const
{
    return sample < start || sample >= end() ? Dib() : pictures->picture(static_cast<size_t>(sample - start));
}

Bytes SoundTrack::samples(int64_t first, int count) const
{
    return film->read(*stream, (first - start) * sample_bytes, size_t{1} * count * sample_bytes);
}

// No film lasts longer than a month.
static bool has_sane_times(const FilmTrack& track)
{
    constexpr int64_t most_ms = int64_t{31} * 24 * 3600 * 1000;
    return track.scale > 0 && track.rate > 0 && track.length > 0 &&
           static_cast<double>(track.end()) * track.sample_ms() <= most_ms;
}

// "XVID" of the file's four letters; pictures without a procedure have no such name.
static std::string procedure_name(const FilmStream& stream)
{
    ByteReader format(stream.format);
    format.skip(16);
    const std::string name = format.text(4);
    return std::ranges::all_of(name, [](unsigned char letter) { return letter > ' ' && letter < 127; }) ? name : "";
}

static std::string missing_codec(const FilmStream& stream)
{
    const std::string name = procedure_name(stream);
    return fill_in(txt::die_bilder_dieses_films_koennen, {name.empty() ? "" : " \"" + name + "\""});
}

static std::string add_tracks(Film& film, const std::shared_ptr<const FilmFile>& file)
{
    constexpr size_t most_streams = 25;
    std::string fault = file->streams.size() > most_streams ? ui_string(txt::der_film_hat_mehr_als) : "";
    for (const FilmStream& stream : std::span(file->streams).first(std::min(file->streams.size(), most_streams))) {
        FilmTrack track = stream.times;
        if (stream.type == streamtypeVIDEO) {
            track.length = static_cast<int64_t>(stream.portions.size());
            if (!has_sane_times(track))
                continue;
            auto pictures = std::make_unique<FilmPictures>(file, stream);
            const Dib first = pictures->picture(0);
            track.picture = {first.width(), first.height()};
            if (first)
                film.pictures.push_back({track, std::move(pictures)});
            else
                fault = missing_codec(stream);
        } else if (stream.type == streamtypeAUDIO && stream.sample_size && stream.sample_size <= INT32_MAX) {
            track.length = static_cast<int64_t>(stream.size() / stream.sample_size);
            if (has_sane_times(track) && !film.sound)
                film.sound = SoundTrack{track, file, &stream, static_cast<int>(stream.sample_size)};
        }
    }
    return fault;
}

OpenedFilm vid_open_film(const std::string& path)
{
    UniqueHandle handle(CreateFileA(path.c_str(), GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr));
    if (!handle)
        return {{}, ui_string(txt::der_film_laesst_sich_nicht) + "\n" + path};
    auto file = read_film_file(std::move(handle));
    if (!file)
        return {{}, ui_string(txt::falsches_format)};
    OpenedFilm opened;
    opened.fault = add_tracks(opened.film, std::make_shared<const FilmFile>(std::move(*file)));
    if (!opened.film && opened.fault.empty())
        opened.fault = ui_string(txt::in_dieser_datei_sind_weder) + "\n" + path;
    return opened;
}
