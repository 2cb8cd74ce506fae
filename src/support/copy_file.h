#pragma once
#include <optional>
#include <span>
#include <string>

#include "support/bytes.h"

// Old set-up media hold their files packed: "SZDD" and what follows.
bool is_packed_file(std::span<const uint8_t> file);
std::optional<Bytes> unpack_file(std::span<const uint8_t> file);  // nothing when it is damaged

// Packed files are unpacked on the way, any other is copied as it is. The old target stays when the copy fails.
bool copy_file(const std::string& source, const std::string& target);

std::string full_path(const std::string& path);  // without ".." and the like, seen from the current folder
