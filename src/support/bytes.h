#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<uint8_t>;

// Reads little-endian values out of a file image and never past its end. What is not there reads as 0 or empty and
// marks the reader as failed for good, so that one look at the end covers a whole record.
class ByteReader {
public:
    explicit ByteReader(std::span<const uint8_t> bytes) : bytes_(bytes) {}

    uint8_t u8() { return value<uint8_t>(); }
    uint16_t u16() { return value<uint16_t>(); }
    int16_t i16() { return value<int16_t>(); }
    uint32_t u32() { return value<uint32_t>(); }
    int32_t i32() { return value<int32_t>(); }
    float f32() { return value<float>(); }
    double f64() { return value<double>(); }
    std::span<const uint8_t> bytes(size_t size);
    std::string text(size_t size);        // all characters
    std::string fixed_text(size_t size);  // a field of that size; the text ends at its first zero
    std::string counted_text();           // 16-bit length, then the characters

    // A count read before: fails and gives 0 unless that many records of at least that size can follow.
    size_t checked_count(size_t count, size_t smallest_record, size_t most = SIZE_MAX);

    void skip(size_t size) { bytes(size); }
    void seek(size_t position);
    size_t position() const { return position_; }
    size_t left() const { return bytes_.size() - position_; }
    bool failed() const { return failed_; }
    void fail();  // for a value that cannot be right

private:
    template <class T>
    T value();

    std::span<const uint8_t> bytes_;
    size_t position_ = 0;
    bool failed_ = false;
};

// Builds a file image of little-endian values.
class ByteWriter {
public:
    void u8(uint8_t value) { put(value); }
    void u16(uint16_t value) { put(value); }
    void i16(int16_t value) { put(value); }
    void u32(uint32_t value) { put(value); }
    void i32(int32_t value) { put(value); }
    void f32(float value) { put(value); }
    void f64(double value) { put(value); }
    void bytes(std::span<const uint8_t> bytes);
    void text(std::string_view text);                     // the characters alone
    void fixed_text(std::string_view text, size_t size);  // cut to the field, filled with zeros, ends with a zero
    void counted_text(std::string_view text);             // 16-bit length, then at most 65535 characters
    void zeros(size_t count);

    size_t size() const { return bytes_.size(); }
    void patch_u32(size_t position, uint32_t value);  // a length or count known only later
    const Bytes& result() const { return bytes_; }
    Bytes take() { return std::move(bytes_); }

private:
    template <class T>
    void put(T value);

    Bytes bytes_;
};
