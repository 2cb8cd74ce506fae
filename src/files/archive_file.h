#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "support/bytes.h"

// The format of label archives (".zds"): packed files, one after the other, each with its name. Archives come from
// anywhere, so nothing that they say of sizes is believed.

class ArchiveWriter {
public:
    ArchiveWriter();
    // False when the archive would become larger than what can be read.
    bool add(const std::string& name, std::span<const uint8_t> file);
    Bytes take();

private:
    ByteWriter archive_;
    uint16_t files_ = 0;
    uint64_t unpacked_bytes_ = 0;
};

struct ArchiveEntry {
    std::string name;  // with its folder on the computer that packed it
    std::span<const uint8_t> packed;
    uint32_t size;  // unpacked
};
std::optional<std::vector<ArchiveEntry>> archive_entries(std::span<const uint8_t> archive);  // none when damaged
std::optional<Bytes> archive_unpack(const ArchiveEntry& entry);
