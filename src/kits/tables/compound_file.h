#pragma once
#include <optional>
#include <span>
#include <string_view>

#include "support/bytes.h"

// Office programs before 2007 keep several streams in one file, as a small disk of its own. The system's reader follows
// damaged ones in circles without end, so this one is ours.

std::optional<Bytes> compound_stream(std::span<const uint8_t> file, std::string_view name);  // of the top folder
