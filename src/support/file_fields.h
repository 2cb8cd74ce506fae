#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "support/bytes.h"

// The layout of a record is described once, by a function that names its fields in their order; given a FieldReader it
// reads them, given a FieldWriter it writes them. Most fields take 16 bits in files, whatever they have in memory.

class FieldReader {
public:
    static constexpr bool reading = true;
    explicit FieldReader(ByteReader& bytes) : bytes(bytes) {}

    template <class... Field>
    void words(Field&... fields)
    {
        ((fields = static_cast<Field>(bytes.i16())), ...);
    }
    template <class... Field>
    void counts(Field&... fields)  // 16 bits without sign
    {
        ((fields = static_cast<Field>(bytes.u16())), ...);
    }
    template <class... Field>
    void dwords(Field&... fields)
    {
        ((fields = static_cast<Field>(bytes.u32())), ...);
    }
    template <class... Field>
    void reals(Field&... fields)
    {
        ((fields = bytes.f32()), ...);
    }
    void text(std::string& value, size_t most)
    {
        value = bytes.counted_text();
        value.resize(std::min({value.size(), most, value.find('\0')}));
    }
    void data(std::string& value, size_t most)  // may hold any byte
    {
        value = bytes.counted_text();
        value.resize(std::min(value.size(), most));
    }
    void fixed_text(std::string& value, size_t size) { value = bytes.fixed_text(size); }  // a field of that size
    void letters(std::string& value, size_t size) { value = bytes.text(size); }           // always as many
    template <class List>
    void points(List& list)
    {
        std::remove_cvref_t<decltype(*list)> points(bytes.checked_count(bytes.u16(), 8));
        for (auto& point : points)  // 32 bits each, of which the lower half counts
            point.x = static_cast<int16_t>(bytes.i32()), point.y = static_cast<int16_t>(bytes.i32());
        list.set(std::move(points));
    }
    void unused(size_t size) { bytes.skip(size); }

    ByteReader& bytes;
};

class FieldWriter {
public:
    static constexpr bool reading = false;
    explicit FieldWriter(ByteWriter& bytes) : bytes(bytes) {}

    template <class... Field>
    void words(const Field&... fields)
    {
        (bytes.u16(word(fields)), ...);
    }
    template <class... Field>
    void counts(const Field&... fields)
    {
        (bytes.u16(static_cast<uint16_t>(fields)), ...);
    }
    template <class... Field>
    void dwords(const Field&... fields)
    {
        (bytes.u32(static_cast<uint32_t>(fields)), ...);
    }
    template <class... Field>
    void reals(const Field&... fields)
    {
        (bytes.f32(static_cast<float>(fields)), ...);
    }
    void text(const std::string& value, size_t most) { bytes.counted_text(std::string_view(value).substr(0, most)); }
    void data(const std::string& value, size_t most) { text(value, most); }
    void fixed_text(const std::string& value, size_t size) { bytes.fixed_text(value, size); }
    void letters(const std::string& value, size_t size) { bytes.text(std::string_view(value).substr(0, size)); }
    template <class List>
    void points(const List& list)
    {
        const size_t count = list ? std::min<size_t>(list->size(), UINT16_MAX) : 0;
        bytes.u16(static_cast<uint16_t>(count));
        for (size_t i = 0; i < count; ++i)
            bytes.i32((*list)[i].x), bytes.i32((*list)[i].y);
    }
    void unused(size_t size) { bytes.zeros(size); }

    ByteWriter& bytes;

private:
    template <class Field>
    static uint16_t word(Field value)  // numbers too large for their place become the largest that it takes
    {
        if constexpr (std::is_same_v<Field, int>)
            return static_cast<uint16_t>(std::clamp<int>(value, INT16_MIN, INT16_MAX));
        else
            return static_cast<uint16_t>(value);
    }
};
