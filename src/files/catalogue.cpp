#include "files/catalogue.h"

#include <algorithm>
#include <cstdint>

#include "support/files.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "support/shared_file.h"

constexpr char place_mark = static_cast<char>(209);
constexpr uint16_t end_of_entry = 0xFFFF;

// In the order of the file, where the number of its control begins the line of each field.
static constexpr CatalogueField fields[] = {
    {200, &CatalogueEntry::catalogue, 256}, {201, &CatalogueEntry::title1, 25},
    {202, &CatalogueEntry::title2, 25},     {203, &CatalogueEntry::ranking, 3},
    {204, &CatalogueEntry::location, 25},   {205, &CatalogueEntry::lent_to, 25},
    {206, &CatalogueEntry::author, 25},     {207, &CatalogueEntry::label_file, 256},
    {208, &CatalogueEntry::remarks, 512},
};

std::span<const CatalogueField> cat_fields() { return fields; }

static bool has_lines(const CatalogueField& field) { return field.text == &CatalogueEntry::remarks; }

std::string cat_entry_text(const CatalogueEntry& entry, size_t place)
{
    std::string text = place_mark + std::to_string(place);
    for (const CatalogueField& field : fields) {
        std::string value = (entry.*field.text).substr(0, field.most_characters);
        if (!has_lines(field))
            std::replace(value.begin(), value.end(), '\n', ' ');
        text += '\n';
        text += static_cast<char>(field.control);
        text += value;
    }
    return text;
}

// The marks are letters as well ("É" is 201): only the one that comes next, at the start of a line, begins a field.
CatalogueEntry cat_parse_entry(std::string_view text)
{
    CatalogueEntry entry;
    for (const CatalogueField& field : fields) {
        const char mark[] = {'\n', static_cast<char>(field.control)};
        const size_t start = text.find(std::string_view(mark, sizeof mark));
        if (start == text.npos)
            break;
        text.remove_prefix(start + sizeof mark);
        const size_t length = has_lines(field) ? text.size() : std::min(text.find('\n'), text.size());
        entry.*field.text = text.substr(0, std::min<size_t>(length, field.most_characters));
        text.remove_prefix(length);
    }
    return entry;
}

std::optional<Catalogue> cat_read_catalogue(const std::string& path)
{
    const std::optional<Bytes> bytes = read_shared_file(path);
    if (!bytes)
        return std::nullopt;
    if (bytes->empty())
        return Catalogue();

    ByteReader file(*bytes);
    Catalogue catalogue(file.checked_count(file.u16(), 6));
    for (CatalogueEntry& entry : catalogue) {
        file.skip(2);  // its place, which is told by the order as well
        entry = cat_parse_entry(file.counted_text());
        file.skip(2);
    }
    return file.failed() ? std::nullopt : std::optional(std::move(catalogue));
}

bool cat_write_catalogue(const std::string& path, const Catalogue& catalogue)
{
    if (catalogue.size() > UINT16_MAX)
        return false;
    ByteWriter file;
    file.u16(static_cast<uint16_t>(catalogue.size()));
    for (size_t place = 0; place < catalogue.size(); ++place) {
        file.u16(static_cast<uint16_t>(place));
        file.counted_text(cat_entry_text(catalogue[place], place));
        file.u16(end_of_entry);
    }
    return write_file(path, file.result());
}

std::optional<size_t> cat_store_entry(const std::string& path, const CatalogueEntry* before,
                                      const CatalogueEntry& entry)
{
    create_folders(app_get_folder(path));
    const FileTurn turn(path);
    std::optional<Catalogue> catalogue = turn ? cat_read_catalogue(path) : std::nullopt;
    if (!catalogue)
        return std::nullopt;
    auto place = before ? std::find(catalogue->begin(), catalogue->end(), *before) : catalogue->end();
    if (place == catalogue->end())
        place = catalogue->insert(place, entry);
    else
        *place = entry;
    return cat_write_catalogue(path, *catalogue) ? std::optional<size_t>(place - catalogue->begin()) : std::nullopt;
}

bool cat_delete_entry(const std::string& path, const CatalogueEntry& entry)
{
    const FileTurn turn(path);
    std::optional<Catalogue> catalogue = turn ? cat_read_catalogue(path) : std::nullopt;
    if (!catalogue)
        return false;
    const auto old = std::find(catalogue->begin(), catalogue->end(), entry);
    if (old == catalogue->end())
        return false;
    catalogue->erase(old);
    return cat_write_catalogue(path, *catalogue);
}

std::string cat_catalogue_in_use()
{
    const std::string last = ini_read("Katalog", "Name");
    return last.empty() ? join_path(folders.catalogues, "katalog.kds") : last;
}
