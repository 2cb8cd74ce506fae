#include "files/archive_file.h"

#include <zlib.h>

#include "support/files.h"

constexpr uint16_t version = 1;
constexpr size_t title_size = 42;  // of no meaning
constexpr size_t smallest_entry = 10, longest_name = 511;
constexpr uint64_t most_unpacked_bytes = 4 * uint64_t{usual_file_limit};

ArchiveWriter::ArchiveWriter()
{
    archive_.u16(0);
    archive_.u16(version);
    archive_.zeros(title_size);
}

bool ArchiveWriter::add(const std::string& name, std::span<const uint8_t> file)
{
    Bytes packed(compressBound(static_cast<uLong>(file.size())));
    uLongf size = static_cast<uLongf>(packed.size());
    unpacked_bytes_ += file.size();
    if (files_ == UINT16_MAX || name.size() > longest_name || unpacked_bytes_ > most_unpacked_bytes ||
        compress2(packed.data(), &size, file.data(), static_cast<uLong>(file.size()), Z_DEFAULT_COMPRESSION) != Z_OK ||
        archive_.size() + smallest_entry + name.size() + size > usual_file_limit)
        return false;
    archive_.u32(static_cast<uint32_t>(size));
    archive_.counted_text(name);
    archive_.u32(static_cast<uint32_t>(file.size()));
    archive_.bytes({packed.data(), size});
    ++files_;
    return true;
}

Bytes ArchiveWriter::take()
{
    archive_.patch_u32(0, files_ | version << 16);
    return archive_.take();
}

// Deflate packs at most about a thousand bytes into one, and no file is packed that could not be read.
static bool is_possible_size(const ArchiveEntry& entry)
{
    return entry.size <= usual_file_limit && entry.size <= 1032 * uint64_t{entry.packed.size()} + 64;
}

std::optional<std::vector<ArchiveEntry>> archive_entries(std::span<const uint8_t> archive)
{
    ByteReader in(archive);
    const size_t count = in.u16();  // older programs counted files that they could not pack
    in.skip(2 + title_size);
    std::vector<ArchiveEntry> entries;
    uint64_t unpacked_bytes = 0;
    while (entries.size() < count && in.left() > 0 && !in.failed()) {
        ArchiveEntry& entry = entries.emplace_back();
        const uint32_t packed_size = in.u32();
        entry.name = in.counted_text();
        entry.size = in.u32();
        entry.packed = in.bytes(packed_size);
        unpacked_bytes += entry.size;
        if (entry.name.size() > longest_name || !is_possible_size(entry) || unpacked_bytes > most_unpacked_bytes)
            in.fail();
    }
    if (in.failed() || entries.empty())
        return std::nullopt;
    return entries;
}

std::optional<Bytes> archive_unpack(const ArchiveEntry& entry)
{
    Bytes file(entry.size);
    uLongf size = static_cast<uLongf>(file.size());
    if (uncompress(file.data(), &size, entry.packed.data(), static_cast<uLong>(entry.packed.size())) != Z_OK)
        return std::nullopt;
    file.resize(size);
    return file;
}
