#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"

// Windows and OS/2 bitmaps.

constexpr size_t file_header_size = 14;

bool is_bmp(FileBytes file) { return begins_with(file, "BM"); }

DecodedPicture read_bmp(FileBytes file)
{
    ByteReader header(file);
    header.skip(10);
    const uint32_t rows_at = header.u32(), header_size = header.u32();
    const bool is_short = header_size == sizeof(BITMAPCOREHEADER);
    header.skip(is_short ? 6 : 10);
    const int bits_per_pixel = header.u16();
    const uint32_t compression = is_short ? BI_RGB : header.u32();
    if (header.failed())
        return {};
    const FileBytes picture = file.subspan(file_header_size);
    const Dib dib = rows_at > file_header_size && rows_at < file.size()
                        ? dib_from_packed(picture, file.subspan(rows_at))
                        : dib_from_packed(picture);
    const bool has_runs = compression == BI_RLE8 || compression == BI_RLE4;
    return {dib, bits_per_pixel, has_runs ? run_lengths : not_compressed};
}

static void put_file_header(ByteWriter& file, size_t before_rows, size_t rows_size)
{
    file.text("BM");
    file.u32(static_cast<uint32_t>(file_header_size + before_rows + rows_size));
    file.u32(0);
    file.u32(static_cast<uint32_t>(file_header_size + before_rows));
}

static Bytes write_16_bits(const Dib& dib)
{
    const size_t row_size = dib_row_size(dib.width(), 16), rows_size = row_size * dib.height();
    BITMAPINFOHEADER header = dib.info()->bmiHeader;
    header.biBitCount = 16;
    header.biSizeImage = static_cast<DWORD>(rows_size);
    ByteWriter file;
    put_file_header(file, sizeof header, rows_size);
    file.bytes({reinterpret_cast<const uint8_t*>(&header), sizeof header});
    for (int y = dib.height() - 1; y >= 0; y--) {
        for (int x = 0; x < dib.width(); x++)
            file.u16(rgb_555(dib.value(x, y)));
        file.zeros(row_size - dib.width() * 2);
    }
    return file.take();
}

Bytes write_bmp(const Dib& dib, bool with_16_bits)
{
    if (with_16_bits)
        return write_16_bits(dib);
    ByteWriter file;
    const size_t before_rows = dib.rows() - dib.packed().data();
    put_file_header(file, before_rows, dib.packed().size() - before_rows);
    file.bytes(dib.packed());
    return file.take();
}

Bytes write_os2_bmp(const Dib& dib)
{
    const size_t rows_size = dib_row_size(dib.width(), dib.bits_per_pixel()) * dib.height();
    ByteWriter file;
    put_file_header(file, sizeof(BITMAPCOREHEADER) + dib.colors().size() * 3, rows_size);
    file.u32(sizeof(BITMAPCOREHEADER));
    file.u16(static_cast<uint16_t>(dib.width()));
    file.u16(static_cast<uint16_t>(dib.height()));
    file.u16(1);
    file.u16(static_cast<uint16_t>(dib.bits_per_pixel()));
    for (const RGBQUAD& color : dib.colors()) {
        file.u8(color.rgbBlue);
        file.u8(color.rgbGreen);
        file.u8(color.rgbRed);
    }
    file.bytes({dib.rows(), rows_size});
    return file.take();
}
