// mime_parts FOLDER: reads each "x.eml" there, lists its parts in "x.parts" and writes it anew as "x.stored".
#include <cstdio>

#include "mail/mime_message.h"
#include "support/files.h"
#include "support/paths.h"

static std::string hex(const std::string& bytes)
{
    std::string text;
    char digits[3];
    for (unsigned char byte : bytes) {
        snprintf(digits, sizeof digits, "%02x", byte);
        text += digits;
    }
    return text;
}

// Subject and sender, then each part that has none below it: words with blanks between them, texts in hexadecimal.
static std::string listing(const CMimeMessage& message)
{
    std::string text;
    for (const char* name : {"Subject", "From"})
        if (const CMimeField* field = mime_header_find_field(message, name))
            text += field->charset + " " + hex(field->value) + "\n";
    for (const CMimeBody* part : mime_body_collect_leaves(message))
        text += mime_body_get_main_type(*part) + " " + hex(mime_body_get_name(*part)) + " " + hex(part->content) + "\n";
    return text;
}

int main(int, char** arguments)
{
    const std::string folder = with_backslash(arguments[1]);
    for (const FolderEntry& entry : list_folder(folder, "*.eml")) {
        const Bytes bytes = read_file(folder + entry.name).value_or(Bytes());
        CMimeMessage message;
        if (!mime_body_load(message, std::string(bytes.begin(), bytes.end())))
            return 1;
        write_file(folder + file_stem(entry.name) + ".parts", listing(message));
        write_file(folder + file_stem(entry.name) + ".stored", mime_body_store(message).value_or(""));
    }
    return 0;
}
