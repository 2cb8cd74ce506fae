#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A mail as a tree of parts (RFC 2045 and 2046). All that is read may come from strangers.

struct CMimeField {
    std::string name;     // as written
    std::string value;    // decoded; folded lines keep their line ends
    std::string charset;  // of the value, empty when it had no encoded words
};

struct CMimeHeader {
    std::vector<CMimeField> fields;
};

struct CMimeBody : CMimeHeader {
    std::string content;  // decoded; of a multipart body what stands before its first part
    std::vector<CMimeBody> parts;
};
using CMimeMessage = CMimeBody;

enum class MimeMediaType { text, image, audio, video, application, multipart, message, other };

const CMimeField* mime_header_find_field(const CMimeHeader& header, std::string_view name);  // nullptr when missing
std::optional<std::string> mime_field_get_parameter(const CMimeField& field, std::string_view parameter);
std::string mime_body_get_name(const CMimeBody& body);
std::string mime_body_get_main_type(const CMimeBody& body);
MimeMediaType mime_body_get_media_type(const CMimeBody& body);

std::vector<const CMimeBody*> mime_body_collect_leaves(const CMimeBody& body);  // all that have no parts, in order
bool mime_body_save_to_file(const CMimeBody& body, const std::string& path);    // no file for an empty one

// Reads a message or part from its text; false when its header breaks off within a line.
bool mime_body_load(CMimeBody& body, std::string_view text);
// The text of a message; nothing when parts have no boundary between them or a field would end its line early.
std::optional<std::string> mime_body_store(const CMimeBody& body);
