#include "media/film_pictures.h"

#include <algorithm>

#include "kits/imaging/dib_conversion.h"

// Decompressors look for colours behind a header, whether it tells of them or not, and read on behind damaged pictures.
constexpr size_t header_room = sizeof(BITMAPINFOHEADER) + 256 * sizeof(RGBQUAD), room_behind = 1 << 16;

static BITMAPINFOHEADER* header_of(Bytes& format) { return reinterpret_cast<BITMAPINFOHEADER*>(format.data()); }

// With so many bits for a pixel; 0 when the header cannot be right
static size_t picture_size(const BITMAPINFOHEADER& header, int bits)
{
    constexpr LONG most_side = 4096;
    const bool has_colors = header.biBitCount <= 8;  // which follow right behind it
    const DWORD most_size = has_colors ? sizeof header : header_room;
    const bool is_sound = header.biSize >= sizeof header && header.biSize <= most_size && header.biWidth > 0 &&
                          header.biWidth <= most_side && header.biHeight >= -most_side &&
                          header.biHeight <= most_side && header.biBitCount <= 32 && header.biClrUsed <= 256;
    return is_sound ? dib_row_size(header.biWidth, bits) * std::abs(header.biHeight) : 0;
}

FilmPictures::FilmPictures(std::shared_ptr<const FilmFile> film, const FilmStream& stream)
    : film_(std::move(film)), stream_(stream), stored_format_(stream.format)
{
    stored_format_.resize(std::max(stored_format_.size(), header_room));
    format_ = stored_format_;
    BITMAPINFOHEADER* stored = header_of(stored_format_);
    constexpr DWORD cinepak = mmioFOURCC('c', 'v', 'i', 'd');  // a damaged picture ends what decodes it
    const DWORD compression = stored->biCompression;
    if (compression == BI_RGB || compression == BI_BITFIELDS || compression == cinepak || !picture_size(*stored, 32))
        return;
    UniqueDecompressor decompressor(ICLocate(ICTYPE_VIDEO, 0, stored, nullptr, ICMODE_DECOMPRESS));
    Bytes decoded_format(header_room);
    BITMAPINFOHEADER* decoded = header_of(decoded_format);
    if (!decompressor || ICDecompressGetFormat(decompressor.get(), stored, decoded) != ICERR_OK ||
        !picture_size(*decoded, decoded->biBitCount) ||
        ICDecompressBegin(decompressor.get(), stored, decoded) != ICERR_OK)
        return;
    rows_.resize(picture_size(*decoded, decoded->biBitCount) + room_behind);
    format_ = std::move(decoded_format);
    decompressor_ = std::move(decompressor);
}

bool FilmPictures::decode(const FilmPortion& portion)
{
    BITMAPINFOHEADER* stored = header_of(stored_format_);
    Bytes stored_rows = film_->read(portion.place, std::min<size_t>(portion.size, picture_size(*stored, 32)));
    if (!decompressor_)
        return rows_ = std::move(stored_rows), true;
    stored->biSizeImage = static_cast<DWORD>(stored_rows.size());
    stored_rows.resize(stored_rows.size() + room_behind);
    return ICDecompress(decompressor_.get(), portion.is_key ? 0 : ICDECOMPRESS_NOTKEYFRAME, stored, stored_rows.data(),
                        header_of(format_), rows_.data()) == ICERR_OK;
}

Dib FilmPictures::picture(size_t number)
{
    constexpr size_t most_before = 3000;  // where no index tells which pictures stand for themselves
    const auto needs_earlier = [&](size_t i) {
        return !stream_.portions[i].size || (decompressor_ && !stream_.portions[i].is_key);
    };
    size_t first = number;
    while (first > 0 && number - first < most_before && needs_earlier(first))
        --first;
    if (next_ < first || next_ > number + 1)
        next_ = first;
    for (; next_ <= number; ++next_)
        if (stream_.portions[next_].size)
            has_picture_ = decode(stream_.portions[next_]);
    const Dib picture = has_picture_ ? dib_from_packed(format_, rows_) : Dib();
    if (!decompressor_)  // nothing goes on from it
        rows_ = {}, next_ = 0;
    return picture;
}
