#include "mail/pop3_session.h"

#include <algorithm>
#include <cstring>
#include <set>

#include "mail/mime_message.h"
#include "mail/postvane.h"
#include "support/foreign_text.h"
#include "support/paths.h"
#include "support/text.h"

// Never destroyed: that would wait for its thread while the system unloads the library.
static CPop3Session& g_pop3_session = *new CPop3Session;
static std::string g_pop3_last_message;  // the whole reply, as it was sent

// ---- Connection

// The caller's buffer gets the reason of a failure, or nothing.
static int report(bool done, char* error)
{
    strcpy(error, done ? "" : pop3_last_text(g_pop3_session).c_str());
    return done;
}

int pop3_create(const char* host, char* error)
{
    constexpr uint16_t port = 110;
    return report(pop3_connect(g_pop3_session, host, port), error);
}

int pop3_connent(const char* user, const char* password, char* error)
{
    return report(pop3_login(g_pop3_session, user, password, false), error);
}

int pop3_delete(int message, char* error) { return report(pop3_delete_message(g_pop3_session, message), error); }

int pop3_close()
{
    pop3_disconnect(g_pop3_session);
    return 1;
}

int pop3_list()
{
    const auto messages = pop3_list_messages(g_pop3_session);
    return messages ? static_cast<int>(messages->size()) : 0;
}

// ---- Overview of a message

// What follows the name of a field and the blank after it, up to the end of the line.
static bool copy_field(const std::string& reply, std::string_view name, char* buffer)
{
    constexpr size_t longest = 255;
    const size_t found = reply.find(name);
    if (found == std::string::npos)
        return false;
    size_t start = found + name.size();
    const size_t end = reply.find("\r\n", start);
    start = std::min(start + 1, end);
    buffer[end == std::string::npos ? 0 : reply.copy(buffer, std::min(end - start, longest), start)] = 0;
    return true;
}

int pop3_header(int message, char* from, char* subject, char* date, int* size, int* has_attachment)
{
    *has_attachment = 0;
    const auto reply = pop3_get_header(g_pop3_session, message);
    if (!reply || !copy_field(*reply, "Subject:", subject) || !copy_field(*reply, "From:", from) ||
        !copy_field(*reply, "Date:", date))
        return 0;
    if (const auto bytes = pop3_get_size(g_pop3_session, message))
        *size = *bytes;
    auto has = [&](const char* type) { return reply->find(type) != std::string::npos; };
    *has_attachment = has("Content-Type: multipart/mixed") || has("Content-type: application");
    return 1;
}

// ---- Text and attachments

// The mail as it was sent: without the status line, the closing line, and the dots that POP3 puts before dots.
static std::string message_of(std::string_view reply)
{
    constexpr std::string_view line_end = "\r\n";
    auto next_line = [&](size_t start) {
        const size_t end = reply.find(line_end, start);
        return end == std::string_view::npos ? reply.size() : end + line_end.size();
    };
    std::string message;
    message.reserve(reply.size());
    for (size_t start = next_line(0), end; start < reply.size(); start = end) {
        end = next_line(start);
        std::string_view line = reply.substr(start, end - start);
        if (line.starts_with('.'))
            line.remove_prefix(1);
        if (line == line_end && reply[start] == '.')
            break;
        message += line;
    }
    return message;
}

// Mails have it in the character set of their sender.
static std::string attachment_name(const CMimeBody& part) { return take_text_file(mime_body_get_name(part)); }

static void copy_text(const std::string& text, char* buffer, int size)
{
    const size_t length = std::min(strlen(text.c_str()), static_cast<size_t>(std::max(size, 1) - 1));
    buffer[text.copy(buffer, length)] = 0;
}

int pop3_getmail(int message, char* text, char* attachment_names, int* length)
{
    auto reply = pop3_retrieve(g_pop3_session, message);
    if (!reply)
        return -1;
    g_pop3_last_message = std::move(*reply);
    const int needed = static_cast<int>(g_pop3_last_message.size());  // neither text is longer than the whole mail
    if (*length < needed) {
        *length = needed;
        return 2;
    }

    CMimeMessage mail;
    mime_body_load(mail, message_of(g_pop3_last_message));
    std::string names;
    for (const CMimeBody* part : mime_body_collect_leaves(mail)) {
        if (mime_body_get_media_type(*part) == MimeMediaType::text)
            copy_text(part->content.c_str() + std::string("\r\n"), text, *length);
        else if (const std::string name = attachment_name(*part); !name.empty())
            names += (names.empty() ? "" : ",") + name;
    }
    if (!names.empty())
        copy_text(names, attachment_names, *length);
    return 1;
}

// A name from a mail as a name in a folder: it leads nowhere else and Windows takes it. Empty when nothing is left.
static std::string safe_file_name(std::string name)
{
    constexpr size_t longest = 199;
    name.erase(0, name.find_last_of("\\/:") + 1);
    std::replace_if(
        name.begin(), name.end(),
        [](char c) {
            return !is_plain_file_name(std::string{'x', c, 'x'});
        },
        '_');
    name.erase(name.find_last_not_of(". ") + 1);
    if (name.size() > longest)
        name.erase(0, name.size() - longest);  // the extension stays
    return name.empty() || is_plain_file_name(name) ? name : "_" + name;
}

int pop3_save_attatch(const char* folder)
{
    CMimeMessage mail;
    mime_body_load(mail, message_of(g_pop3_last_message));
    std::set<std::string> used;
    for (const CMimeBody* part : mime_body_collect_leaves(mail)) {
        const std::string name = safe_file_name(attachment_name(*part));
        if (mime_body_get_media_type(*part) == MimeMediaType::text || name.empty())
            continue;
        const std::string stem = file_stem(name);
        std::string free_name = name;
        for (int i = 2; !used.insert(lower(free_name)).second; ++i)  // two attachments may have one name
            free_name = stem + " (" + std::to_string(i) + ")" + name.substr(stem.size());
        mime_body_save_to_file(*part, folder + free_name);
    }
    return 1;
}
