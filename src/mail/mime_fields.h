#pragma once
#include <string>
#include <string_view>

// Values of header fields. Letters beyond ASCII travel in them as encoded words (RFC 2047). Decoded values hold the
// bytes of their character set as they came.

struct DecodedText {
    std::string text;
    std::string charset;  // of the first encoded word; empty when there was none
};
DecodedText mime_word_decode(std::string_view value);
std::string mime_word_encode(std::string_view text, std::string_view charset, char encoding);  // 'B' or 'Q'

// How the value of a field falls into words.
struct CFieldCodec {
    std::string_view delimiters = {};  // a new line begins after each
    bool one_word = false;             // text for people: blanks and brackets have no meaning
};
CFieldCodec mime_create_field_codec(std::string_view field_name);

std::string mime_field_encode(const CFieldCodec& codec, std::string_view value, std::string_view charset);
DecodedText mime_field_decode(std::string_view value);

// For all fields of the library.
struct MimeFieldSettings {
    std::string default_charset;  // for values that name none
    bool fold_lines = false;      // break long lines when encoding, join them when decoding
};
inline MimeFieldSettings mime_field_settings;
