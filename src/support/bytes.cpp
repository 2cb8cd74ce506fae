#include "support/bytes.h"

#include <algorithm>
#include <cstring>

void ByteReader::fail()
{
    failed_ = true;
    position_ = bytes_.size();
}

std::span<const uint8_t> ByteReader::bytes(size_t size)
{
    if (size > left()) {
        fail();
        return {};
    }
    const auto part = bytes_.subspan(position_, size);
    position_ += size;
    return part;
}

template <class T>
T ByteReader::value()
{
    T value = {};
    const auto part = bytes(sizeof value);
    if (!part.empty())
        memcpy(&value, part.data(), sizeof value);
    return value;
}

template uint8_t ByteReader::value();
template uint16_t ByteReader::value();
template int16_t ByteReader::value();
template uint32_t ByteReader::value();
template int32_t ByteReader::value();
template float ByteReader::value();
template double ByteReader::value();

std::string ByteReader::text(size_t size)
{
    const auto part = bytes(size);
    return std::string(part.begin(), part.end());
}

std::string ByteReader::fixed_text(size_t size)
{
    const auto part = bytes(size);
    return std::string(part.begin(), std::find(part.begin(), part.end(), 0));
}

std::string ByteReader::counted_text() { return text(u16()); }

size_t ByteReader::checked_count(size_t count, size_t smallest_record, size_t most)
{
    if (count <= most && count <= left() / std::max<size_t>(smallest_record, 1))
        return count;
    fail();
    return 0;
}

void ByteReader::seek(size_t position)
{
    if (position > bytes_.size())
        fail();
    else if (!failed_)
        position_ = position;
}

template <class T>
void ByteWriter::put(T value)
{
    uint8_t raw[sizeof value];
    memcpy(raw, &value, sizeof value);
    bytes_.insert(bytes_.end(), raw, raw + sizeof value);
}

template void ByteWriter::put(uint8_t);
template void ByteWriter::put(uint16_t);
template void ByteWriter::put(int16_t);
template void ByteWriter::put(uint32_t);
template void ByteWriter::put(int32_t);
template void ByteWriter::put(float);
template void ByteWriter::put(double);

void ByteWriter::bytes(std::span<const uint8_t> bytes) { bytes_.insert(bytes_.end(), bytes.begin(), bytes.end()); }
void ByteWriter::text(std::string_view text) { bytes_.insert(bytes_.end(), text.begin(), text.end()); }
void ByteWriter::zeros(size_t count) { bytes_.resize(bytes_.size() + count); }

void ByteWriter::fixed_text(std::string_view value, size_t size)
{
    const size_t length = std::min(value.size(), size ? size - 1 : 0);
    text(value.substr(0, length));
    zeros(size - length);
}

void ByteWriter::counted_text(std::string_view value)
{
    const size_t length = std::min<size_t>(value.size(), UINT16_MAX);
    u16(static_cast<uint16_t>(length));
    text(value.substr(0, length));
}

void ByteWriter::patch_u32(size_t position, uint32_t value)
{
    if (position + sizeof value <= bytes_.size())
        memcpy(&bytes_[position], &value, sizeof value);
}
