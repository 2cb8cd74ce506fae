#include "media/film_file.h"

#include <vfw.h>

#include <algorithm>
#include <charconv>

Bytes FilmFile::read(uint64_t place, size_t size) const
{
    Bytes bytes(size);
    OVERLAPPED from = {};
    from.Offset = static_cast<DWORD>(place);
    from.OffsetHigh = static_cast<DWORD>(place >> 32);
    DWORD read = 0;
    ReadFile(file.get(), bytes.data(), static_cast<DWORD>(size), &read, &from);
    bytes.resize(read);
    return bytes;
}

Bytes FilmFile::read(const FilmStream& stream, uint64_t from, size_t size) const
{
    Bytes bytes;
    auto portion = std::ranges::upper_bound(stream.portions, from, {}, &FilmPortion::earlier);
    if (portion != stream.portions.begin())
        --portion;
    for (; portion != stream.portions.end() && bytes.size() < size; ++portion) {
        const uint64_t skipped = from + bytes.size() - portion->earlier;
        if (skipped >= portion->size)
            continue;
        const Bytes more =
            read(portion->place + skipped, std::min<size_t>(portion->size - skipped, size - bytes.size()));
        bytes.insert(bytes.end(), more.begin(), more.end());
    }
    return bytes;
}

namespace {

constexpr size_t chunk_head = 8;

class FilmReader {
public:
    explicit FilmReader(FilmFile& film) : film_(film)
    {
        LARGE_INTEGER size = {};
        GetFileSizeEx(film.file.get(), &size);
        end_ = size.QuadPart;
    }

    void read()
    {
        read_chunks({0, end_});
        const std::vector<Range> parts = std::move(parts_);  // large films have several, and an index of the first
        for (size_t i = parts.empty() || !read_index(parts[0]) ? 0 : 1; i < parts.size(); ++i)
            read_chunks(parts[i]);
    }

private:
    struct Range {
        uint64_t begin, end;
    };

    // Lists are only brackets round their chunks. Those of pictures and sounds are skipped at first, for mostly an
    // index tells where these lie.
    void read_chunks(Range range)
    {
        constexpr int most_chunks = 2'000'000;  // ten hours of film
        for (uint64_t place = range.begin; place + chunk_head <= range.end && chunks_ < most_chunks; ++chunks_) {
            ByteReader head = bytes_at(place);
            const uint32_t name = head.u32(), size = head.u32(), kind = head.u32();
            const uint64_t content = place + chunk_head;
            place = content + size + size % 2;
            if (name == FOURCC_LIST && kind == listtypeAVIMOVIE) {
                place = size ? std::min(place, end_) : end_;  // not told when the recording broke off
                parts_.push_back({content + 4, place});
            } else if (name == FOURCC_LIST || name == FOURCC_RIFF) {
                place = content + 4;
            } else {
                read_chunk(name, content, size);
            }
        }
    }

    // Small chunks come many at a time: a film may have a million of them.
    ByteReader bytes_at(uint64_t place)
    {
        constexpr size_t needed = chunk_head + 4, at_a_time = 4096;
        if (place < read_place_ || place + needed > read_place_ + read_.size()) {
            read_ = film_.read(place, at_a_time);
            read_place_ = place;
        }
        return ByteReader(std::span(read_).subspan(place - read_place_));
    }

    void read_chunk(uint32_t name, uint64_t place, uint32_t size)
    {
        constexpr size_t most_streams = 256, stream_header = 48, most_format = 1 << 16, most_index = 32 << 20;
        std::vector<FilmStream>& streams = film_.streams;
        if (name == ckidSTREAMHEADER && streams.size() < most_streams)
            add_stream(film_.read(place, stream_header));
        else if (name == ckidSTREAMFORMAT && size && !streams.empty() && streams.back().format.empty())
            streams.back().format = film_.read(place, std::min<size_t>(size, most_format));
        else if (name == ckidAVINEWINDEX && size && index_.empty())
            index_ = film_.read(place, std::min<size_t>(size, most_index));
        else
            add_portion(name, place, size, false);
    }

    void add_stream(const Bytes& header)
    {
        ByteReader from(header);
        FilmStream stream;
        stream.type = from.u32();
        from.skip(16);
        stream.times.scale = from.u32();
        stream.times.rate = from.u32();
        stream.times.start = from.u32();
        from.skip(12);
        stream.sample_size = from.u32();
        film_.streams.push_back(std::move(stream));
    }

    // "01dc" is a picture of the second stream, "00wb" sound of the first.
    void add_portion(uint32_t name, uint64_t place, uint32_t size, bool is_key)
    {
        const std::string_view letters(reinterpret_cast<const char*>(&name), sizeof name), kind = letters.substr(2);
        size_t number = 0;
        const auto [after, error] = std::from_chars(letters.data(), letters.data() + 2, number, 16);
        const bool is_known = kind == "dc" || kind == "db" || kind == "wb";
        if (after != letters.data() + 2 || !is_known || number >= film_.streams.size() || place + size > end_)
            return;
        FilmStream& stream = film_.streams[number];
        stream.portions.push_back({place, size, is_key || stream.portions.empty(), stream.size()});
    }

    // Its places count from the list of portions or from the start of the file.
    bool read_index(Range part)
    {
        constexpr size_t entry_size = 16;
        std::optional<uint64_t> origin;
        for (ByteReader entries(index_); entries.left() >= entry_size;) {
            const uint32_t name = entries.u32(), flags = entries.u32(), place = entries.u32(), size = entries.u32();
            for (const uint64_t possible : {part.begin - 4, uint64_t{0}})
                if (!origin && ByteReader(film_.read(possible + place, sizeof name)).u32() == name)
                    origin = possible;
            if (!origin)
                return false;
            add_portion(name, *origin + place + chunk_head, size, flags & AVIIF_KEYFRAME);
        }
        return origin.has_value();
    }

    FilmFile& film_;
    uint64_t end_ = 0;
    std::vector<Range> parts_;
    Bytes index_;
    int chunks_ = 0;
    Bytes read_;
    uint64_t read_place_ = 0;
};

}  // namespace

std::optional<FilmFile> read_film_file(UniqueHandle file)
{
    FilmFile film = {std::move(file), {}};
    const Bytes head = film.read(0, 12);
    ByteReader from(head);
    const bool is_riff = from.u32() == FOURCC_RIFF;
    from.skip(4);
    if (!is_riff || from.u32() != formtypeAVI)
        return std::nullopt;
    FilmReader(film).read();
    return film;
}
