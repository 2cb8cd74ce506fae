#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The label catalogue: a card index of stored labels in a file (".kds").

struct CatalogueEntry {
    std::string catalogue;       // the file into which the entry was first stored; may have moved since
    std::string title1, title2;  // "Bezeichnung I" and "II"
    std::string ranking, location, lent_to, author;
    std::string label_file;  // with its folder
    std::string remarks;     // may have several lines

    bool operator==(const CatalogueEntry&) const = default;
};
using Catalogue = std::vector<CatalogueEntry>;

// The fields as dialogs show them, each with the control that has the same number in all of them
struct CatalogueField {
    int control;
    std::string CatalogueEntry::*text;
    int most_characters;
};
std::span<const CatalogueField> cat_fields();

// A file that is missing or empty is an empty catalogue. Nothing when it cannot be read: then nobody may write it.
std::optional<Catalogue> cat_read_catalogue(const std::string& path);
bool cat_write_catalogue(const std::string& path, const Catalogue& catalogue);

// Both read the file anew, since other computers may have changed it. Where the entry as it was before is no longer
// there, or none is given, the new one comes at the end. Gives its place; nothing, or false, when nothing was changed.
std::optional<size_t> cat_store_entry(const std::string& path, const CatalogueEntry* before,
                                      const CatalogueEntry& entry);
bool cat_delete_entry(const std::string& path, const CatalogueEntry& entry);

// An entry as text with its place, from 0: so it stands in the file and in the memo element of its label.
std::string cat_entry_text(const CatalogueEntry& entry, size_t place);
CatalogueEntry cat_parse_entry(std::string_view text);

std::string cat_catalogue_in_use();  // the one last chosen, else "katalog.kds"
