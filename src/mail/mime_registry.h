#pragma once
#include <algorithm>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "support/text.h"

// Codecs by the name that a mail calls for, in any case.
template <class Codec>
class MimeRegistry {
public:
    MimeRegistry(std::initializer_list<std::pair<std::string, Codec>> codecs) : codecs_(codecs) {}

    std::optional<Codec> find(std::string_view name) const
    {
        for (const auto& [registered, codec] : codecs_)
            if (equal_ignoring_case(registered, name))
                return codec;
        return std::nullopt;
    }
    void replace(std::string_view name, const std::optional<Codec>& codec)
    {
        std::erase_if(codecs_, [&](const auto& entry) { return equal_ignoring_case(entry.first, name); });
        if (codec)
            codecs_.emplace_back(name, *codec);
    }

private:
    std::vector<std::pair<std::string, Codec>> codecs_;
};
