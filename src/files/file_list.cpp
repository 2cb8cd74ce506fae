#include "files/file_list.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <optional>

#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/label_file_fields.h"
#include "doc/label_file_kinds.h"
#include "doc/named_files.h"
#include "files/copy_files.h"
#include "formats/format_lookup.h"
#include "formats/own_formats.h"
#include "strings_main.h"
#include "support/bytes.h"
#include "support/files.h"
#include "support/shown_path.h"
#include "support/text.h"
#include "ui/list_rows.h"
#include "ui/long_work.h"

struct FileHead {
    int doc_kind = 0;
    SheetFormat format;   // its code and margins, and of an own one its name and measures
    size_t contents = 0;  // where the labels begin
};

static std::optional<FileHead> read_head(ByteReader bytes)
{
    FieldReader file(bytes);
    LabelFileHead head;
    Document document;
    file.unused(2);
    head_fields(file, head, document);
    SheetFormat& format = document.format;
    format_fields(file, format);
    if (format.is_own())
        measure_fields(file, format);
    return bytes.failed() ? std::nullopt : std::optional(FileHead{document.doc_kind, format, bytes.position()});
}

static int category_of(const FileHead& head)
{
    if (head.format.surface_margin_x != 0 || head.format.surface_margin_y != 0)
        return category_label;
    if (head.format.is_banner())
        return category_banner;
    if (!head.format.name.empty())
        return category_own;
    const auto format = fmt_find_by_code(head.format.code, head.doc_kind);
    return format && format->category < category_count ? format->category : category_unknown;
}

static bool suits_format(const FileHead& head, const FileFilter& filter)
{
    const SheetFormat& format = *filter.format;
    const std::string& name = head.format.name;
    if (!format.is_own())
        return head.format.code == format.code;
    return (!name.empty() && name.starts_with(format.name)) || fmt_was_own_format(head.format, format);
}

static bool holds_text(std::span<const uint8_t> contents, const FileFilter& filter)
{
    static const std::array<uint8_t, 256> capitals = [] {
        std::array<uint8_t, 256> table;
        for (int letter = 0; letter < 256; ++letter)
            table[letter] = static_cast<uint8_t>(upper(static_cast<char>(letter)));
        return table;
    }();
    const auto same = [=](uint8_t a, char b) {
        const auto letter = static_cast<uint8_t>(b);
        return a == letter || (!filter.match_case && capitals[a] == capitals[letter]);
    };
    return std::ranges::search(contents, filter.text, same).begin() != contents.end();
}

static bool holds_text(const std::string& text, const FileFilter& filter)
{
    return holds_text({reinterpret_cast<const uint8_t*>(text.data()), text.size()}, filter);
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
static bool shows_text(const std::string& path, const FileFilter& filter)
{
    LabelFile label = doc_read_label_file(path);
    if (!label)
        return true;  // whoever needs it names it as damaged
    const auto holds = [&](const std::string& text) { return holds_text(text, filter); };
    const auto shows = [&](const ElementRecord& element) { return file_shows_text(element, filter); };
    const Description& about = label.document.description;
    return holds(about.title) || holds(about.author) || holds(about.remark) ||
           std::ranges::any_of(doc_element_lists(label.document),
                               [&](Elements* elements) { return std::ranges::any_of(*elements, shows); });
}

static std::optional<FileListEntry> examine(const std::string& folder, const std::string& name,
                                            const FileFilter& filter)
{
    const std::optional<Bytes> bytes = read_file(join_path(folder, name));
    const std::optional<FileHead> head = bytes ? read_head(ByteReader(*bytes)) : std::nullopt;
    if (!head || (filter.format && !suits_format(*head, filter)))
        return std::nullopt;
    const bool is_named_so = filter.with_names && holds_text(file_stem(shown_path(join_path(folder, name))), filter);
    if (!filter.text.empty() && !is_named_so &&
        (!holds_text(std::span(*bytes).subspan(head->contents), filter) ||
         !shows_text(join_path(folder, name), filter)))
        return std::nullopt;
    const int category = category_of(*head);
    if (filter.category >= 0 && filter.category != category)
        return std::nullopt;
    return FileListEntry{name, folder, category};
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
    const auto found = examine(file.folder, file.name, {});
    file.category = found ? found->category : category_unknown;
    if (!with_bytes)
        return;
    const LabelFile label = doc_read_label_file(file.path());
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
        if (auto file = examine(names[i].folder, names[i].name, filter))
            files.push_back(*std::move(file));
    return files;
}

std::vector<FileListEntry> file_find_in_any_kind(HWND kinds, const FindFiles& find)
{
    LongWork work(GetActiveWindow(), txt::suche_in_dateien, txt::suche_abgebrochen);
    std::vector<FileListEntry> files = find(chosen_extension(kinds));
    const LRESULT chosen = ui_chosen_row(kinds), count = SendMessageA(kinds, CB_GETCOUNT, 0, 0);
    for (LRESULT kind = 0; kind < count && files.empty() && work.go_on(); ++kind)
        if (kind != chosen) {
            ui_choose_row(kinds, kind);
            files = find(chosen_extension(kinds));
        }
    if (files.empty())
        ui_choose_row(kinds, chosen);
    return files;
}
