#include "mail/mime_message.h"

#include <algorithm>
#include <map>

#include "mail/mime_codecs.h"
#include "mail/mime_fields.h"
#include "support/files.h"
#include "support/text.h"

// No honest mail comes near these; without them a small one could fill the memory.
constexpr int deepest_part = 30, most_parts = 2000;
constexpr size_t most_fields = 1000;

constexpr std::string_view line_end = "\r\n";
constexpr const char* content_type = "Content-Type";

// ---- Fields and parameters

const CMimeField* mime_header_find_field(const CMimeHeader& header, std::string_view name)
{
    for (const CMimeField& field : header.fields)
        if (equal_ignoring_case(field.name, name))
            return &field;
    return nullptr;
}

static bool is_escaped(std::string_view text) { return text.starts_with("\\\"") || text.starts_with("\\\\"); }

// How long a parameter's value is, quotes included.
static size_t parameter_length(std::string_view text)
{
    if (text.starts_with('"'))
        for (size_t i = 1; i < text.size(); i += is_escaped(text.substr(i)) ? 2 : 1)
            if (text[i] == '"')
                return i + 1;
    const auto ends = [](char c) {
        constexpr std::string_view specials = "()<>@,;:\\\"/[]?=";
        return (!mime_is_8bit(c) && c <= ' ') || c == 127 || specials.find(c) != std::string_view::npos;
    };
    return std::find_if(text.begin(), text.end(), ends) - text.begin();
}

// As it was before it was put into quotes and folded into several lines
static std::string plain_value(std::string_view value)
{
    const bool is_quoted = value.starts_with('"');
    if (is_quoted)
        value = value.substr(1, value.size() - 2);
    std::string text;
    for (size_t i = 0; i < value.size(); ++i) {
        i += is_quoted && is_escaped(value.substr(i));
        if (value[i] != '\r' && value[i] != '\n')
            text += value[i] == '\t' ? ' ' : value[i];  // it stands for a blank where a line was folded
    }
    return text;
}

static std::map<std::string, std::string> parameters_of(std::string_view rest)
{
    std::map<std::string, std::string> parameters;
    for (size_t start; (start = rest.find(';')) != std::string_view::npos;) {
        rest.remove_prefix(start + 1);
        const size_t name_end = rest.find_first_of("=;");
        if (name_end == std::string_view::npos)
            break;
        if (rest[name_end] == ';')
            continue;
        const std::string name = lower(trimmed(rest.substr(0, name_end)));
        rest.remove_prefix(name_end + 1);
        rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r\n"), rest.size()));

        const std::string_view value = rest.substr(0, parameter_length(rest));
        rest.remove_prefix(value.size());
        parameters.emplace(name, plain_value(value));
    }
    return parameters;
}

// "utf-8''%C3%84" without the character set and language, which only the first piece has
static std::string unescaped(std::string value, bool is_first)
{
    if (is_first)
        value.erase(0, value.find('\'', value.find('\'') + 1) + 1);
    std::ranges::replace(value, '%', '=');
    return mime_qp_decode(value);
}

// Long values and those with other letters come as "name*", or in pieces as "name*0", "name*1*" (RFC 2231).
std::optional<std::string> mime_field_get_parameter(const CMimeField& field, std::string_view parameter)
{
    const auto parameters = parameters_of(field.value);
    const std::string name = lower(std::string(parameter));
    const auto piece = [&](const std::string& ending, bool is_first) -> std::optional<std::string> {
        if (const auto plain = parameters.find(name + ending); plain != parameters.end())
            return plain->second;
        const auto escaped = parameters.find(name + ending + "*");
        return escaped != parameters.end() ? std::optional(unescaped(escaped->second, is_first)) : std::nullopt;
    };
    if (auto whole = piece("", true))
        return whole;
    std::string value;
    int count = 0;
    for (; const auto next = piece("*" + std::to_string(count), count == 0); ++count)
        value += *next;
    return count > 0 ? std::optional(value) : std::nullopt;
}

static std::string mime_header_get_parameter(const CMimeHeader& header, std::string_view field,
                                             std::string_view parameter)
{
    const CMimeField* found = mime_header_find_field(header, field);
    return found ? mime_field_get_parameter(*found, parameter).value_or("") : "";
}

std::string mime_body_get_name(const CMimeBody& body)
{
    const std::string name = mime_header_get_parameter(body, content_type, "name");
    return name.empty() ? mime_header_get_parameter(body, "Content-Disposition", "filename") : name;
}

static std::string mime_body_get_boundary(const CMimeBody& body)
{
    return mime_header_get_parameter(body, content_type, "boundary");
}

std::string mime_body_get_main_type(const CMimeBody& body)
{
    const CMimeField* type = mime_header_find_field(body, content_type);
    return type ? type->value.substr(0, type->value.find('/')) : "text";
}

MimeMediaType mime_body_get_media_type(const CMimeBody& body)
{
    constexpr std::string_view names[] = {"text", "image", "audio", "video", "application", "multipart", "message"};
    const std::string type = mime_body_get_main_type(body);
    const auto found = std::find_if(std::begin(names), std::end(names), [&](std::string_view name) {
        return equal_ignoring_case(std::string_view(type).substr(0, name.size()), name);
    });
    return static_cast<MimeMediaType>(found - std::begin(names));
}

static std::string mime_body_get_transfer_encoding(const CMimeBody& body)
{
    const CMimeField* encoding = mime_header_find_field(body, "Content-Transfer-Encoding");
    return encoding ? trimmed(encoding->value) : "";
}

// ---- Content

static void collect_leaves(const CMimeBody& body, std::vector<const CMimeBody*>& leaves)
{
    if (mime_body_get_media_type(body) != MimeMediaType::multipart)
        leaves.push_back(&body);
    else
        for (const CMimeBody& part : body.parts)
            collect_leaves(part, leaves);
}

std::vector<const CMimeBody*> mime_body_collect_leaves(const CMimeBody& body)
{
    std::vector<const CMimeBody*> leaves;
    collect_leaves(body, leaves);
    return leaves;
}

bool mime_body_save_to_file(const CMimeBody& body, const std::string& path)
{
    return body.content.empty() || write_file(path, body.content);
}

// ---- Loading: each function takes what it has read off the front of the text

static bool is_blank(char c) { return c == ' ' || c == '\t'; }

static void skip_blanks(std::string_view& text)
{
    text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
}

// The end of a line that may go on in the next ones, which then begin with a blank.
static size_t folded_line_end(std::string_view text)
{
    size_t end = text.find(line_end);
    while (end != std::string_view::npos && end + 2 < text.size() && is_blank(text[end + 2]))
        end = text.find(line_end, end + 2);
    return end;
}

static bool mime_field_load(std::string_view& text, CMimeField& field)
{
    const size_t colon = text.find_first_of(":\r\n");
    if (colon != std::string_view::npos && text[colon] == ':') {
        field.name = text.substr(0, colon);
        text.remove_prefix(colon + 1);
    }
    skip_blanks(text);
    const size_t end = folded_line_end(text);
    if (end == std::string_view::npos)
        return false;
    DecodedText value = mime_field_decode(text.substr(0, end));
    field.value = std::move(value.text);
    field.charset = std::move(value.charset);
    text.remove_prefix(end + line_end.size());
    return true;
}

// Up to and with the blank line.
static bool mime_header_load(std::string_view& text, CMimeHeader& header)
{
    while (!text.empty() && text.front() != '\r' && text.front() != '\0') {
        CMimeField field;
        if (!mime_field_load(text, field))
            return false;
        if (header.fields.size() < most_fields)
            header.fields.push_back(std::move(field));
    }
    text.remove_prefix(std::min(line_end.size(), text.size()));
    return true;
}

struct Delimiter {
    size_t start, end;  // without the line end before it, with the one after it
    bool is_last;
};

// The next line that is "--" and the boundary. The text begins with a line end.
static std::optional<Delimiter> find_delimiter(std::string_view text, size_t from, const std::string& boundary)
{
    const std::string line = "\r\n--" + boundary;
    for (size_t start = from; (start = text.find(line, start)) != std::string_view::npos; start += line_end.size()) {
        size_t end = start + line.size();
        const bool is_last = text.substr(end, 2) == "--";
        end = std::min(text.find_first_not_of(" \t", is_last ? end + 2 : end), text.size());
        if (end == text.size() || text.substr(end, 2) == line_end)  // else a longer boundary begins like this one
            return Delimiter{start, std::min(end + 2, text.size()), is_last};
    }
    return std::nullopt;
}

static bool load_part(CMimeBody& body, std::string_view text, int depth, int& parts_left);

static void load_parts(CMimeBody& body, std::string_view text, Delimiter before, const std::string& boundary, int depth,
                       int& parts_left)
{
    while (!before.is_last && before.end < text.size() && parts_left-- > 0) {
        const auto after = find_delimiter(text, before.end - line_end.size(), boundary);
        const size_t end = std::max(after ? after->start : text.size(), before.end);
        load_part(body.parts.emplace_back(), text.substr(before.end, end - before.end), depth, parts_left);
        if (!after)
            break;
        before = *after;
    }
}

static bool load_part(CMimeBody& body, std::string_view text, int depth, int& parts_left)
{
    const std::string_view whole = text;
    if (!mime_header_load(text, body))
        return false;

    const std::string boundary = mime_body_get_boundary(body);
    if (mime_body_get_media_type(body) == MimeMediaType::multipart && !boundary.empty() && depth < deepest_part) {
        // The first boundary may follow the header at once; its line end is then the blank line.
        const size_t start = whole.size() - text.size() - line_end.size();
        if (const auto first = find_delimiter(whole, start, boundary)) {
            text = text.substr(0, first->start - start);
            load_parts(body, whole, *first, boundary, depth + 1, parts_left);
        }
    }
    body.content = mime_create_transfer_codec(mime_body_get_transfer_encoding(body)).decode(text);
    return true;
}

bool mime_body_load(CMimeBody& body, std::string_view text)
{
    int parts_left = most_parts;
    return load_part(body, text, 0, parts_left);
}

// ---- Storing

// Whether no line break in it would let another field begin.
static bool is_one_field(std::string_view line)
{
    constexpr std::string_view breaks("\r\n\0", 3);
    for (size_t i = 0; (i = line.find_first_of(breaks, i)) != std::string_view::npos; i += line_end.size())
        if (line.substr(i, 2) != line_end || i + 2 >= line.size() || !is_blank(line[i + 2]))
            return false;
    return true;
}

static std::optional<std::string> mime_header_store(const CMimeHeader& header)
{
    std::string text;
    for (const CMimeField& field : header.fields) {
        const std::string line =
            field.name + ": " + mime_field_encode(mime_create_field_codec(field.name), field.value, field.charset);
        if (!is_one_field(line))
            return std::nullopt;
        text += line + "\r\n";
    }
    return text + "\r\n";
}

std::optional<std::string> mime_body_store(const CMimeBody& body)
{
    auto text = mime_header_store(body);
    if (!text)
        return std::nullopt;
    *text += mime_create_transfer_codec(mime_body_get_transfer_encoding(body)).encode(body.content);
    if (body.parts.empty())
        return text;

    const std::string boundary = mime_body_get_boundary(body);
    if (boundary.empty())
        return std::nullopt;
    if (text->ends_with(line_end))  // it becomes that of the first boundary
        text->resize(text->size() - line_end.size());
    for (const CMimeBody& part : body.parts) {
        const auto part_text = mime_body_store(part);
        if (!part_text)
            return std::nullopt;
        *text += "\r\n--" + boundary + "\r\n" + *part_text;
    }
    return *text + "\r\n--" + boundary + "--\r\n";
}
