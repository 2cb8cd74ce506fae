#include "support/copy_file.h"

#include <windows.h>

#include <algorithm>
#include <vector>

#include "support/files.h"
#include "support/paths.h"
#include "support/text.h"

constexpr uint8_t packed_mark[] = {'S', 'Z', 'D', 'D', 0x88, 0xF0, 0x27, 0x33, 'A'};

bool is_packed_file(std::span<const uint8_t> file)
{
    return file.size() >= sizeof packed_mark &&
           std::equal(std::begin(packed_mark), std::end(packed_mark), file.begin());
}

// Eight items follow each byte of flags: a plain character, or the place and length of what the last 4096 characters
// repeat.
std::optional<Bytes> unpack_file(std::span<const uint8_t> file)
{
    ByteReader in(file);
    in.skip(sizeof packed_mark + 1);
    const uint32_t size = in.u32();
    if (in.failed() || size > file.size() * 10)  // a repeat of 18 characters takes more than two bytes
        return std::nullopt;

    std::vector<uint8_t> window(4096, ' ');
    size_t place = window.size() - 16;
    Bytes unpacked;
    const auto put = [&](uint8_t character) {
        window[place++ % window.size()] = character;
        unpacked.push_back(character);
    };
    while (unpacked.size() < size && !in.failed())
        for (unsigned flags = in.u8() | 0x100; flags != 1 && unpacked.size() < size && !in.failed(); flags >>= 1) {
            const uint8_t first = in.u8();
            if (flags & 1) {
                put(first);
                continue;
            }
            const uint8_t second = in.u8();
            const size_t from = first | (second & 0xF0) << 4;
            for (size_t i = 0; i < (second & 0x0Fu) + 3 && unpacked.size() < size; ++i)
                put(window[(from + i) % window.size()]);
        }
    return in.failed() ? std::nullopt : std::optional(std::move(unpacked));
}

std::string full_path(const std::string& path)
{
    char full[1024];
    const DWORD length = GetFullPathNameA(path.c_str(), sizeof full, full, nullptr);
    return length > 0 && length < sizeof full ? full : path;
}

bool copy_file(const std::string& source, const std::string& target)
{
    if (equal_ignoring_case(full_path(source), full_path(target)))
        return file_exists(source);
    const std::optional<Bytes> bytes = read_file(source);
    if (!bytes)
        return false;
    if (!is_packed_file(*bytes))
        return write_file(target, *bytes);
    const std::optional<Bytes> unpacked = unpack_file(*bytes);
    return unpacked && write_file(target, *unpacked);
}
