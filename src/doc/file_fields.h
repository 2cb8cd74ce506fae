#pragma once
#include <algorithm>
#include <string>

#include "doc/element_record.h"
#include "support/bytes.h"

// The layout of a record is described once, by a function that names its fields in their order; given a FieldReader it
// reads them, given a FieldWriter it writes them. Most fields take 16 bits in files, whatever they have in memory.

class FieldReader {
public:
    static constexpr bool reading = true;
    explicit FieldReader(ByteReader& file) : file(file) {}

    template <class... Field>
    void words(Field&... fields)
    {
        ((fields = static_cast<Field>(file.i16())), ...);
    }
    template <class... Field>
    void dwords(Field&... fields)
    {
        ((fields = static_cast<Field>(file.u32())), ...);
    }
    template <class... Field>
    void reals(Field&... fields)
    {
        ((fields = file.f32()), ...);
    }
    void text(std::string& value, size_t most)
    {
        value = file.counted_text();
        value.resize(std::min({value.size(), most, value.find('\0')}));
    }
    void data(std::string& value, size_t most)  // may hold any byte
    {
        value = file.counted_text();
        value.resize(std::min(value.size(), most));
    }
    void points(PointList& list)
    {
        std::vector<LabelPoint> points(file.checked_count(file.u16(), 8));
        for (LabelPoint& point : points)  // 32 bits each, of which the lower half counts
            point.x = static_cast<int16_t>(file.i32()), point.y = static_cast<int16_t>(file.i32());
        list.set(std::move(points));
    }
    void unused(size_t size) { file.skip(size); }

    ByteReader& file;
};

class FieldWriter {
public:
    static constexpr bool reading = false;
    explicit FieldWriter(ByteWriter& file) : file(file) {}

    template <class... Field>
    void words(const Field&... fields)
    {
        (file.u16(static_cast<uint16_t>(fields)), ...);
    }
    template <class... Field>
    void dwords(const Field&... fields)
    {
        (file.u32(static_cast<uint32_t>(fields)), ...);
    }
    template <class... Field>
    void reals(const Field&... fields)
    {
        (file.f32(static_cast<float>(fields)), ...);
    }
    void text(const std::string& value, size_t most) { file.counted_text(std::string_view(value).substr(0, most)); }
    void data(const std::string& value, size_t most) { text(value, most); }
    void points(const PointList& list)
    {
        const size_t count = list ? std::min<size_t>(list->size(), UINT16_MAX) : 0;
        file.u16(static_cast<uint16_t>(count));
        for (size_t i = 0; i < count; ++i)
            file.i32((*list)[i].x), file.i32((*list)[i].y);
    }
    void unused(size_t size) { file.zeros(size); }

    ByteWriter& file;
};
