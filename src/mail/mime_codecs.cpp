#include "mail/mime_codecs.h"

#include <array>

#include "support/text.h"

constexpr std::string_view line_end = "\r\n";

// ---- Quoted-printable

constexpr size_t longest_line = 76;

std::string mime_qp_escape(char byte)
{
    constexpr const char* digits = "0123456789ABCDEF";
    const auto code = static_cast<unsigned char>(byte);
    return {'=', digits[code >> 4], digits[code & 15]};
}

// Lines of text are kept, but blanks at their end get lost on the way, and a dot of its own may end the mail.
static bool needs_escape(std::string_view bytes, size_t i, bool binary)
{
    const char byte = bytes[i];
    if (byte == ' ' || byte == '\t')
        return i + 1 == bytes.size() || (!binary && bytes[i + 1] == '\r');
    if (!binary && (byte == '\r' || byte == '\n'))
        return false;
    if (!binary && byte == '.' && i >= 2 && bytes.substr(i - 2, 2) == line_end && bytes.substr(i + 1, 2) == line_end)
        return true;
    return byte < '!' || byte > '~' || byte == '=';
}

std::string mime_qp_encode(std::string_view bytes, bool binary)
{
    std::string text;
    size_t line_start = 0;
    size_t after_blank = 0;  // where the line may be broken; 0 = nowhere

    for (size_t i = 0; i < bytes.size(); ++i) {
        const std::string piece = needs_escape(bytes, i, binary) ? mime_qp_escape(bytes[i]) : std::string(1, bytes[i]);
        if (!binary && (bytes[i] == '\r' || bytes[i] == '\n')) {
            text += piece;
            line_start = text.size();
            after_blank = 0;
            continue;
        }
        while (text.size() - line_start + piece.size() >= longest_line) {
            const size_t place = after_blank ? after_blank : text.size();
            text.insert(place, "=\r\n");
            line_start = place + 3;
            after_blank = 0;
        }
        text += piece;
        if (bytes[i] == ' ' || bytes[i] == '\t')
            after_blank = text.size();
    }
    return text;
}

static int hex_digit(char c)
{
    if (c >= '0' && c <= '9')
        return c - '0';
    const char capital = static_cast<char>(c & ~('a' - 'A'));
    return capital >= 'A' && capital <= 'F' ? capital - 'A' + 10 : -1;
}

std::string mime_qp_decode(std::string_view text)
{
    std::string bytes;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '=') {
            bytes += text[i];
            continue;
        }
        if (i + 2 >= text.size())
            break;
        const int high = hex_digit(text[i + 1]), low = hex_digit(text[i + 2]);
        if (high >= 0 && low >= 0)
            bytes += static_cast<char>(high << 4 | low);
        else if (text.substr(i + 1, 2) != line_end)  // else the line goes on
            continue;
        i += 2;
    }
    return bytes;
}

// ---- Base64

constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string mime_base64_encode(std::string_view bytes, bool line_breaks)
{
    std::string text;
    size_t line_length = 0;
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const std::string_view group = bytes.substr(i, 3);
        unsigned bits = 0;
        for (size_t k = 0; k < 3; ++k)
            bits = bits << 8 | (k < group.size() ? static_cast<unsigned char>(group[k]) : 0);
        for (size_t k = 0; k < 4; ++k)
            text += k <= group.size() ? alphabet[bits >> (18 - 6 * k) & 63] : '=';

        line_length += 4;
        const bool is_last = i + 3 >= bytes.size();
        if (line_breaks && (line_length == longest_line || is_last)) {
            text += line_end;
            line_length = 0;
        }
    }
    return text;
}

constexpr auto base64_values = [] {
    std::array<signed char, 256> values;
    values.fill(-1);
    for (size_t i = 0; i < alphabet.size(); ++i)
        values[static_cast<unsigned char>(alphabet[i])] = static_cast<signed char>(i);
    return values;
}();

std::string mime_base64_decode(std::string_view text)
{
    std::string bytes;
    unsigned bits = 0;
    int bit_count = 0;
    for (char c : text) {
        if (c == '=')
            break;
        const int value = base64_values[static_cast<unsigned char>(c)];
        if (value < 0)
            continue;
        bits = bits << 6 | static_cast<unsigned>(value);
        bit_count += 6;
        if (bit_count >= 8) {
            bit_count -= 8;
            bytes += static_cast<char>(bits >> bit_count & 255);
        }
    }
    return bytes;
}

// ---- Names

static std::string unchanged(std::string_view bytes) { return std::string(bytes); }

CMimeCodec mime_create_transfer_codec(std::string_view encoding)
{
    if (equal_ignoring_case(encoding, "quoted-printable"))
        return {[](std::string_view bytes) { return mime_qp_encode(bytes); }, mime_qp_decode};
    if (equal_ignoring_case(encoding, "base64"))
        return {[](std::string_view bytes) { return mime_base64_encode(bytes); }, mime_base64_decode};
    return {unchanged, unchanged};
}
