#include <algorithm>

#include "kits/imaging/codecs.h"

// The run lengths of the Macintosh: a count below 128 is followed by so many bytes and one more, another one by a
// single byte that occurs 257 - count times.

constexpr size_t longest = 128;

static size_t equal_bytes(FileBytes bytes)
{
    const auto differs = [first = bytes[0]](uint8_t byte) { return byte != first; };
    const FileBytes run = bytes.first(std::min(bytes.size(), longest));
    return std::find_if(run.begin(), run.end(), differs) - run.begin();
}

Bytes packbits(FileBytes bytes)
{
    Bytes packed;
    while (!bytes.empty()) {
        size_t count = equal_bytes(bytes);
        if (count > 1) {
            packed.push_back(static_cast<uint8_t>(257 - count));
            packed.push_back(bytes[0]);
        } else {
            while (count < std::min(bytes.size(), longest) && equal_bytes(bytes.subspan(count)) < 3)
                count++;
            packed.push_back(static_cast<uint8_t>(count - 1));
            packed.insert(packed.end(), bytes.begin(), bytes.begin() + count);
        }
        bytes = bytes.subspan(count);
    }
    return packed;
}

Bytes unpack_packbits(ByteReader& from, size_t size)
{
    Bytes bytes;
    while (bytes.size() < size && !from.failed()) {
        const size_t code = from.u8(), left = size - bytes.size();
        if (code < longest) {
            const FileBytes given = from.bytes(code + 1);
            bytes.insert(bytes.end(), given.begin(), given.begin() + std::min(given.size(), left));
        } else if (code > longest) {
            bytes.insert(bytes.end(), std::min(257 - code, left), from.u8());
        }
    }
    return bytes;
}
