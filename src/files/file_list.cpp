#include "files/file_list.h"

#include <algorithm>
#include <iterator>
#include <optional>

#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/named_files.h"
#include "files/copy_files.h"
#include "formats/own_formats.h"
#include "strings_main.h"
#include "support/bytes.h"
#include "support/files.h"
#include "support/shown_path.h"
#include "support/text.h"
#include "ui/list_rows.h"
#include "ui/long_work.h"

constexpr int all_kinds = -1;

static int category_of(const LabelFile& file)
{
    const SheetFormat& format = file.document.format;
    if (format.surface_margin_x != 0 || format.surface_margin_y != 0)
        return category_label;
    const bool is_known = format.label_width > 0 && format.category < category_count;
    return is_known ? format.category : category_unknown;
}

static bool suits_format(const SheetFormat& stored, const SheetFormat& format)
{
    if (!format.is_own())
        return stored.code == format.code;
    return stored.is_own() && (stored.name.starts_with(format.name) || fmt_was_own_format(stored, format));
}

static bool holds_text(const std::string& text, const FileFilter& filter)
{
    return filter.match_case ? text.find(filter.text) != std::string::npos : contains_ignoring_case(text, filter.text);
}

bool file_shows_text(const ElementRecord& element, const FileFilter& filter)
{
    const std::string* file = doc_named_file(element);
    const auto holds = [&](const std::string& text) {
        return &text == file ? filter.with_names && holds_text(file_stem(text), filter) : holds_text(text, filter);
    };
    return element.kind != ElementKind::memo && (holds(element.text) || holds(element.prefix) || holds(element.text2) ||
                                                 holds(element.source) || holds(element.memo));
}

// A file also holds names of pictures, folders and typefaces, and what the catalogue says of it.
static bool shows_text(Document& document, const FileFilter& filter)
{
    const auto holds = [&](const std::string& text) { return holds_text(text, filter); };
    const auto shows = [&](const ElementRecord& element) { return file_shows_text(element, filter); };
    const Description& about = document.description;
    return holds(about.title) || holds(about.author) || holds(about.remark) ||
           std::ranges::any_of(doc_element_lists(document),
                               [&](Elements* elements) { return std::ranges::any_of(*elements, shows); });
}

static std::optional<FileListEntry> examine(FileListEntry entry, const FileFilter& filter)
{
    const std::string path = entry.path();
    const Bytes bytes = read_file(path).value_or(Bytes());
    const bool is_named_so = filter.with_names && holds_text(file_stem(shown_path(path)), filter);
    if (!is_named_so && !holds_text({bytes.begin(), bytes.end()}, filter))  // so most files are not read in detail
        return std::nullopt;
    LabelFile file = doc_parse_label_file(bytes, path, {doc_is_single_label_file(path)});
    const SheetFormat& format = file.document.format;
    entry.category = category_of(file);
    const bool suits = !format.code.empty() && (!filter.format || suits_format(format, *filter.format)) &&
                       (filter.category < 0 || filter.category == entry.category) &&
                       (is_named_so || !file || shows_text(file.document, filter));  // who needs a damaged one names it
    return suits ? std::optional(std::move(entry)) : std::nullopt;
}

std::vector<FileListEntry> file_names_in_folder(const std::string& folder, const std::string& extension)
{
    std::vector<FileListEntry> files;
    for (const FolderEntry& entry : list_folder(folder, "*" + extension))
        if (!entry.is_folder && has_extension(entry.name, extension))  // the pattern also finds longer ones
            files.push_back({entry.name, folder, category_not_read});
    return files;
}

void file_read_details(FileListEntry& file, bool with_bytes)
{
    const LabelFile label = doc_read_label_file(file.path());
    file.category = category_of(label);
    if (with_bytes)
        file.bytes = label ? file_sum_required_space(label.document, CopyScope::sheet, file.path()) : 0;
}

static void add_names_below(const std::string& folder, const std::string& extension, LongWork& work,
                            std::vector<FileListEntry>& names)
{
    for (const FolderEntry& entry : list_folder(folder)) {
        if (!entry.is_folder || entry.name.starts_with('.'))
            continue;
        if (!work.go_on())
            return;
        const std::string below = join_path(folder, entry.name);
        std::ranges::move(file_names_in_folder(below, extension), std::back_inserter(names));
        add_names_below(below, extension, work, names);
    }
}

std::vector<FileListEntry> file_walk_folder(const std::string& folder, const std::string& extension,
                                            const FileFilter& filter)
{
    LongWork work(GetActiveWindow(), txt::suche_in_dateien, txt::suche_abgebrochen);
    std::vector<FileListEntry> files;
    std::vector<FileListEntry> names = file_names_in_folder(folder, extension);
    if (filter.with_subfolders)
        add_names_below(folder, extension, work, names);
    const int total = static_cast<int>(names.size());
    for (int i = 0; i < total && work.go_on(i, total); ++i)
        if (auto file = examine(std::move(names[i]), filter))
            files.push_back(*std::move(file));
    return files;
}

void file_offer_all_kinds(HWND list, std::span<const int> kinds, int LabelFileKind::*title)
{
    ui_add_row(list, ui_string(txt::alle_aufkleber), all_kinds);
    offer_label_file_kinds(list, kinds, title);
}

std::vector<FileListEntry> file_find_in_chosen_kinds(HWND list, std::span<const int> kinds, const FindFiles& find)
{
    LongWork work(GetActiveWindow(), txt::suche_in_dateien, txt::suche_abgebrochen);
    const int chosen = ui_chosen_number(list).value_or(all_kinds);
    std::vector<FileListEntry> files;
    for (const int kind : kinds)
        if ((chosen == all_kinds || chosen == kind) && work.go_on())
            std::ranges::move(find(label_file_kinds[kind].extension), std::back_inserter(files));
    return files;
}
