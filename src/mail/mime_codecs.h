#pragma once
#include <string>
#include <string_view>

// Transfer encodings (RFC 2045): how content of any bytes travels as lines of plain text.

std::string mime_qp_encode(std::string_view bytes, bool binary = false);  // binary: line ends are content too
std::string mime_qp_decode(std::string_view text);
std::string mime_qp_escape(char byte);  // "=E4"
std::string mime_base64_encode(std::string_view bytes, bool line_breaks = true);
std::string mime_base64_decode(std::string_view text);

struct CMimeCodec {
    std::string (*encode)(std::string_view bytes);
    std::string (*decode)(std::string_view text);
};
// The one for a Content-Transfer-Encoding; any other name, as "7bit" or "8bit", leaves bytes as they are.
CMimeCodec mime_create_transfer_codec(std::string_view encoding);

// Characters of headers, whatever the language of the system.
inline bool mime_is_space(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
inline bool mime_is_8bit(char c) { return static_cast<unsigned char>(c) >= 128; }
