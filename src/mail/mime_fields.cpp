#include "mail/mime_fields.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "mail/mime_codecs.h"
#include "support/text.h"

// ---- Encoded words: "=?charset?Q?text?="

constexpr size_t longest_charset = 60;

// What is left for the text in a word of at most 75 characters.
static size_t room_for_text(std::string_view charset) { return 68 - std::min(charset.size(), longest_charset); }

static bool is_plain_in_word(char c) { return c >= '!' && c <= '~' && c != '=' && c != '?' && c != '_'; }

static size_t bytes_that_fit(std::string_view text, size_t room, bool base64)
{
    if (base64)
        return std::min(text.size(), room / 4 * 3);
    size_t count = 0;
    for (size_t used = 0; count < text.size(); ++count) {
        used += is_plain_in_word(text[count]) ? 1 : 3;
        if (used > room)
            break;
    }
    return count;
}

// Each word is read on its own, so a character of several bytes must not be torn.
static size_t whole_characters(std::string_view text, size_t count, std::string_view charset)
{
    auto continues = [&](size_t i) { return (static_cast<unsigned char>(text[i]) & 0xC0) == 0x80; };
    if (!equal_ignoring_case(charset, "utf-8"))
        return count;
    size_t end = count;
    while (end > 0 && end < text.size() && continues(end))
        --end;
    return end ? end : count;
}

static std::string encode_q(std::string_view bytes)
{
    std::string text;
    for (char byte : bytes)
        text += is_plain_in_word(byte) ? std::string(1, byte) : mime_qp_escape(byte);
    return text;
}

std::string mime_word_encode(std::string_view text, std::string_view charset, char encoding)
{
    if (charset.empty())
        return std::string(text);
    const bool base64 = encoding == 'B' || encoding == 'b';
    const std::string start = "=?" + std::string(charset) + (base64 ? "?B?" : "?Q?");
    std::string words;
    while (!text.empty()) {
        const size_t count = whole_characters(text, bytes_that_fit(text, room_for_text(charset), base64), charset);
        const std::string_view piece = text.substr(0, count);
        if (!words.empty())
            words += ' ';
        words += start + (base64 ? mime_base64_encode(piece, false) : encode_q(piece)) + "?=";
        text.remove_prefix(count);
    }
    return words;
}

struct EncodedWord {
    std::string_view charset, text;
    bool base64;
    size_t end;  // in the value
};

// Nothing when what begins there is plain text after all.
static std::optional<EncodedWord> encoded_word_at(std::string_view value, size_t start)
{
    if (value.substr(start, 2) != "=?")
        return std::nullopt;
    const std::string_view rest = value.substr(start + 2);
    const size_t charset_end = rest.substr(0, longest_charset + 1).find('?');
    if (charset_end == std::string_view::npos || charset_end + 3 >= rest.size() || rest[charset_end + 2] != '?')
        return std::nullopt;
    const std::string_view charset = rest.substr(0, charset_end);
    const char encoding = lower(rest[charset_end + 1]);
    const bool is_name = std::all_of(charset.begin(), charset.end(), [](char c) { return c > ' ' && c <= '~'; });
    if (!is_name || (encoding != 'b' && encoding != 'q'))
        return std::nullopt;

    const size_t text_start = charset_end + 3;
    const size_t text_end = std::min(rest.find("?=", text_start), rest.size());
    return EncodedWord{.charset = charset,
                       .text = rest.substr(text_start, text_end - text_start),
                       .base64 = encoding == 'b',
                       .end = std::min(start + 2 + text_end + 2, value.size())};
}

static std::string decode_word(const EncodedWord& word)
{
    if (word.base64)
        return mime_base64_decode(word.text);
    std::string text(word.text);
    std::replace(text.begin(), text.end(), '_', ' ');
    return mime_qp_decode(text);
}

DecodedText mime_word_decode(std::string_view value)
{
    DecodedText result;
    for (size_t i = 0; i < value.size();) {
        if (const auto word = encoded_word_at(value, i)) {
            if (result.charset.empty())
                result.charset = word->charset;
            result.text += decode_word(*word);
            i = word->end;
            continue;
        }
        const size_t next = std::min(value.find("=?", i + 1), value.size());
        const std::string_view plain = value.substr(i, next - i);
        const bool only_parts_words =
            i > 0 && std::all_of(plain.begin(), plain.end(), mime_is_space) && encoded_word_at(value, next);
        if (!only_parts_words)
            result.text += plain;
        i = next;
    }
    return result;
}

// ---- Fields

CFieldCodec mime_create_field_codec(std::string_view field_name)
{
    constexpr CFieldCodec text = {.one_word = true}, addresses = {.delimiters = ",:"}, parameters = {.delimiters = ";"};
    static constexpr std::pair<std::string_view, CFieldCodec> codecs[] = {
        {"Subject", text},
        {"Comments", text},
        {"Content-Description", text},
        {"From", addresses},
        {"To", addresses},
        {"Resent-To", addresses},
        {"Cc", addresses},
        {"Resent-Cc", addresses},
        {"Bcc", addresses},
        {"Resent-Bcc", addresses},
        {"Reply-To", addresses},
        {"Resent-Reply-To", addresses},
        {"Content-Type", parameters},
        {"Content-Disposition", parameters},
    };
    for (const auto& [name, codec] : codecs)
        if (equal_ignoring_case(name, field_name))
            return codec;
    return {};
}

constexpr char never_closed = '\xFF';  // the closing character of a value that is one word

struct ScannedWord {
    std::string_view text;
    size_t count_8bit;
};

// The word up to the next blank or special character, or up to the closing one inside quotes and brackets.
static ScannedWord mime_field_scan_word(std::string_view value, char& closing)
{
    constexpr std::string_view specials = "(),.:;<=>@[\\]\"";
    size_t count_8bit = 0;
    for (size_t i = 0; i < value.size(); ++i) {
        const char c = value[i];
        if (mime_is_8bit(c)) {
            ++count_8bit;
        } else if (closing && c == closing) {
            closing = 0;
            return {value.substr(0, i), count_8bit};
        } else if (!closing && (mime_is_space(c) || specials.find(c) != std::string_view::npos)) {
            closing = c == '"' ? '"' : c == '(' ? ')' : c == '<' ? '>' : '\0';
            return {value.substr(0, i), count_8bit};
        }
    }
    return {value, count_8bit};
}

// The shorter of both, but text that is mostly ASCII stays readable.
static char better_encoding(const ScannedWord& word)
{
    const size_t length = word.text.size(), base64_length = (length + 2) / 3 * 4;
    return base64_length < length + 2 * word.count_8bit && 5 * word.count_8bit > length ? 'B' : 'Q';
}

// Breaks lines before their last blank.
static std::string fold_lines(std::string_view text)
{
    constexpr size_t longest_line = 76;
    std::string folded;
    size_t line_start = 0, last_blank = 0;
    for (char c : text) {
        if (c == '\r' || c == '\n')
            line_start = folded.size() + 1;
        else if (mime_is_space(c) && folded.size() > line_start)
            last_blank = folded.size();
        folded += c;
        if (folded.size() - line_start >= longest_line && last_blank > line_start) {
            folded.insert(last_blank, "\r\n\t");
            line_start = last_blank + 2;
            last_blank = 0;
        }
    }
    return folded;
}

static std::string mime_unfold_lines(std::string_view text)
{
    std::string line;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text.substr(i, 2) != "\r\n") {
            line += text[i];
            continue;
        }
        line += ' ';
        i = std::min(text.find_first_not_of(" \t\r\n", i), text.size()) - 1;
    }
    return line;
}

// Readers drop the blanks between encoded words, so neighbours that need encoding become one.
static ScannedWord scan_neighbours(std::string_view value, char& closing)
{
    ScannedWord words = mime_field_scan_word(value, closing);
    while (words.count_8bit && !closing) {
        const size_t length = words.text.size();
        const size_t next_start = std::min(value.find_first_not_of(" \t\r\n", length), value.size());
        char closing_of_next = 0;
        const ScannedWord next = mime_field_scan_word(value.substr(next_start), closing_of_next);
        if (next_start == length || !next.count_8bit)
            break;
        words = {value.substr(0, next_start + next.text.size()), words.count_8bit + next.count_8bit};
        closing = closing_of_next;
    }
    return words;
}

std::string mime_field_encode(const CFieldCodec& codec, std::string_view value, std::string_view charset)
{
    if (charset.empty())
        charset = mime_field_settings.default_charset;
    if (charset.empty() && !mime_field_settings.fold_lines)
        return std::string(value);

    std::string text;
    for (char closing = codec.one_word ? never_closed : '\0'; !value.empty();) {
        const ScannedWord word = scan_neighbours(value, closing);
        text += word.count_8bit ? mime_word_encode(word.text, charset, better_encoding(word)) : std::string(word.text);
        const std::string_view end = value.substr(word.text.size(), 1);
        text += end;
        value.remove_prefix(word.text.size() + end.size());
        if (end.empty() || codec.delimiters.find(end) == std::string_view::npos)
            continue;
        value.remove_prefix(std::min(value.find_first_not_of(" \t\r\n"), value.size()));
        if (!value.empty())
            text += "\r\n\t";
    }
    return mime_field_settings.fold_lines ? fold_lines(text) : text;
}

DecodedText mime_field_decode(std::string_view value)
{
    DecodedText decoded = mime_word_decode(value);
    if (mime_field_settings.fold_lines)
        decoded.text = mime_unfold_lines(decoded.text);
    return decoded;
}
