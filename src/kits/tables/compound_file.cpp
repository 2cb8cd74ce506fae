#include "kits/tables/compound_file.h"

#include <algorithm>
#include <string>
#include <vector>

#include "support/text.h"

// A stream lies in a chain of sectors; a table tells for each sector which one comes next. Streams below a certain size
// share one stream, in small sectors with a table of their own.

namespace {
struct Sectors {
    std::span<const uint8_t> bytes;
    size_t size;                 // of each
    std::vector<uint32_t> next;  // beyond the table: the end

    // No chain is longer than all sectors together, unless it runs in a circle.
    Bytes chain(uint32_t first, size_t most = SIZE_MAX) const
    {
        most = std::min(most, bytes.size());
        Bytes chain;
        for (size_t sector = first; sector < next.size() && chain.size() < most; sector = next[sector]) {
            const auto rest = bytes.subspan(std::min(sector * size, bytes.size()));
            const auto part = rest.first(std::min({size, rest.size(), most - chain.size()}));
            if (part.empty())
                break;
            chain.insert(chain.end(), part.begin(), part.end());
        }
        return chain;
    }
};

struct Entry {
    std::string name;
    uint8_t kind = 0;
    uint32_t left = 0, right = 0, child = 0;  // other entries, which form a tree
    uint32_t first_sector = 0, size = 0;
};
}  // namespace

constexpr uint8_t stream_entry = 2;
constexpr size_t header_size = 512, entry_size = 128;

static std::vector<uint32_t> numbers(std::span<const uint8_t> bytes)
{
    std::vector<uint32_t> numbers(bytes.size() / 4);
    ByteReader in(bytes);
    for (uint32_t& number : numbers)
        number = in.u32();
    return numbers;
}

// The sectors that hold the table: the first ones stand in the header, the others in sectors that end with the number
// of the next such one.
static std::vector<uint32_t> read_table(const Sectors& sectors, std::span<const uint8_t> header, uint32_t next_list)
{
    constexpr size_t list_at = 76;
    std::vector<uint32_t> places = numbers(header.subspan(list_at));
    const size_t count = sectors.bytes.size() / sectors.size;
    while (next_list < count && places.size() < count) {
        const auto more = numbers(sectors.bytes.subspan(next_list * sectors.size, sectors.size));
        places.insert(places.end(), more.begin(), more.end() - 1);
        next_list = more.back();
    }
    std::vector<uint32_t> table;
    for (const uint32_t place : places) {
        if (place >= count || table.size() >= count)
            break;
        const auto part = numbers(sectors.bytes.subspan(place * sectors.size, sectors.size));
        table.insert(table.end(), part.begin(), part.end());
    }
    return table;
}

static std::vector<Entry> read_entries(const Bytes& folder)
{
    std::vector<Entry> entries(folder.size() / entry_size);
    ByteReader in(folder);
    for (Entry& entry : entries) {
        std::wstring name;
        for (int i = 0; i < 32; ++i)
            name += static_cast<wchar_t>(in.u16());
        entry.name = from_wide(name.substr(0, name.find(L'\0')));
        in.skip(2);
        entry.kind = in.u8();
        in.skip(1);
        entry.left = in.u32(), entry.right = in.u32(), entry.child = in.u32();
        in.skip(36);
        entry.first_sector = in.u32(), entry.size = in.u32();
        in.skip(4);
    }
    return entries;
}

static const Entry* find_stream(const std::vector<Entry>& entries, std::string_view name)
{
    std::vector<uint32_t> open = {entries.front().child};
    for (size_t seen = 0; !open.empty() && seen < entries.size();) {
        const uint32_t number = open.back();
        open.pop_back();
        if (number >= entries.size())  // there is none
            continue;
        ++seen;
        const Entry& entry = entries[number];
        if (entry.kind == stream_entry && equal_ignoring_case(entry.name, name))
            return &entry;
        open.insert(open.end(), {entry.left, entry.right});
    }
    return nullptr;
}

std::optional<Bytes> compound_stream(std::span<const uint8_t> file, std::string_view name)
{
    constexpr uint64_t signature = 0xE11AB1A1E011CFD0;
    ByteReader in(file);
    const uint64_t low = in.u32(), begin = low | static_cast<uint64_t>(in.u32()) << 32;
    in.skip(22);
    const uint16_t size_bits = in.u16(), small_size_bits = in.u16();
    in.skip(14);
    const uint32_t folder_at = in.u32();
    in.skip(4);
    const uint32_t smallest_large = in.u32(), small_table_at = in.u32();
    in.skip(4);
    const uint32_t next_list = in.u32();
    const bool is_sound = begin == signature && (size_bits == 9 || size_bits == 12) && small_size_bits == 6;
    if (!is_sound || file.size() < header_size + (size_t{1} << size_bits))
        return std::nullopt;

    Sectors large = {file.subspan(size_t{1} << size_bits), size_t{1} << size_bits, {}};
    large.next = read_table(large, file.first(header_size), next_list);
    const std::vector<Entry> entries = read_entries(large.chain(folder_at));
    const Entry* stream = entries.empty() ? nullptr : find_stream(entries, name);
    if (!stream)
        return std::nullopt;
    if (stream->size >= smallest_large)
        return large.chain(stream->first_sector, stream->size);
    const Bytes shared = large.chain(entries.front().first_sector, entries.front().size);
    const Sectors small = {shared, size_t{1} << small_size_bits, numbers(large.chain(small_table_at))};
    return small.chain(stream->first_sector, stream->size);
}
