#include <charconv>

#include "kits/imaging/codecs.h"

// CALS type 1: a header of text in records of 128 characters, then group 4 fax codes.

constexpr size_t record_size = 128, header_size = 2048;
constexpr std::string_view first_record = "srcdocid:", size_record = "rpelcnt:";

bool is_cals(FileBytes file) { return file.size() > header_size && begins_with(file, first_record); }

DecodedPicture read_cals(FileBytes file)
{
    for (size_t at = 0; at < header_size; at += record_size) {
        const FileBytes record = file.subspan(at, record_size);
        if (!begins_with(record, size_record))
            continue;
        const char *text = reinterpret_cast<const char*>(record.data()), *end = text + record.size();
        const auto number = [end](const char*& from) {
            while (from < end && (*from < '0' || *from > '9'))
                from++;
            int value = 0;
            from = std::from_chars(from, end, value).ptr;
            return value;
        };
        const int width = number(text), height = number(text);
        DecodedPicture picture =
            read_system_picture(tiff_of_fax(width, height, file.subspan(header_size), FaxCoding::group_4));
        picture.compression = fax_codes;
        return picture;
    }
    return {};
}

Bytes write_cals(const Dib& dib)
{
    const auto digits = [](int value) {
        const std::string text = std::to_string(value);
        return std::string(6 - text.size(), '0') + text;
    };
    ByteWriter file;
    for (const std::string& record :
         {std::string("srcdocid: NONE"), std::string("dstdocid: NONE"), std::string("txtfilid: NONE"),
          std::string("figid: NONE"), std::string("srcgph: NONE"), std::string("doccls: NONE"), std::string("rtype: 1"),
          std::string("rorient: 000,270"), "rpelcnt: " + digits(dib.width()) + "," + digits(dib.height()),
          std::string("rdensty: 0300"), std::string("notes: NONE")})
        file.text(record + std::string(record_size - record.size(), ' '));
    file.text(std::string(header_size - file.size(), ' '));
    file.bytes(fax_coded(dib, FaxCoding::group_4));
    return file.take();
}
