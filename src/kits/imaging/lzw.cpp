#include <algorithm>
#include <array>

#include "kits/imaging/codecs.h"

Bytes unpack_lzw(FileBytes codes, size_t size)
{
    constexpr uint32_t clear = 256, end = 257, first_run = 258;
    struct Run {
        size_t at, length;  // in what is unpacked
    };
    std::array<Run, 4096> runs;
    Run before = {};
    Bytes bytes(size);
    size_t done = 0;
    uint32_t known = first_run, read = 0;
    int bits_left = 0;
    for (const uint8_t byte : codes) {
        const int bits = known < 511 ? 9 : known < 1023 ? 10 : known < 2047 ? 11 : 12;
        read = read << 8 | byte;
        bits_left += 8;
        if (bits_left < bits)
            continue;
        bits_left -= bits;
        const uint32_t code = read >> bits_left & ((1u << bits) - 1);
        if (code == end || done == size)
            break;
        if (code == clear) {
            known = first_run;
            before = {};
            continue;
        }
        if (before.length && known < runs.size())  // the run before and the byte that follows now
            runs[known++] = {before.at, before.length + 1};
        if (code >= known)
            break;
        if (code < clear) {
            bytes[done] = static_cast<uint8_t>(code);
            before = {done, 1};
        } else {
            before = {done, std::min(runs[code].length, size - done)};
            for (size_t i = 0; i < before.length; i++)  // which may begin in the run itself
                bytes[done + i] = bytes[runs[code].at + i];
        }
        done += before.length;
    }
    bytes.resize(done);
    return bytes;
}
