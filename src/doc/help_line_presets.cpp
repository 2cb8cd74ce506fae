#include "doc/help_lines.h"
#include "doc/seen_help_line.h"
#include "strings_main.h"
#include "support/file_fields.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/paths.h"
#include "ui/questions.h"

static constexpr const char* preset_extension = ".vgh";
static constexpr size_t preset_row_size = 20;

static std::string preset_folder() { return join_path(folders.user_files, "Hilfslinien"); }
static std::string preset_path(const std::string& name)
{
    return join_path(preset_folder(), with_extension(name, preset_extension));
}

template <class File, class Line>
static void preset_fields(File& file, Line& line)
{
    file.words(line.vertical);
    file.dwords(line.color);
    file.reals(line.position, line.start, line.length);
    file.words(line.printed);
}

// Files measure from the label, documents from the work surface round it.
static void move(HelpLine& line, const SheetFormat& format, int direction)
{
    line.position += static_cast<float>(direction * format.surface_margin_y / 2);
    line.start += static_cast<float>(direction * format.surface_margin_x / 2);
}

std::vector<std::string> view_list_help_line_presets(const SheetFormat& format)
{
    std::vector<std::string> names;
    for (const FolderEntry& entry : list_folder(preset_folder(), std::string("*") + preset_extension)) {
        const std::optional<Bytes> bytes =
            entry.is_folder ? std::nullopt : read_file(join_path(preset_folder(), entry.name));
        if (bytes && ByteReader(*bytes).text(2) == format.code)
            names.push_back(file_stem(entry.name));
    }
    return names;
}

PresetSaved view_write_help_line_preset(HWND owner, const std::string& name, const Document& document)
{
    if (!is_plain_file_name(name) || !create_folders(preset_folder()))
        return PresetSaved::no;
    const std::string path = preset_path(name);
    if (!ui_may_replace(owner, path, txt::hinweis))
        return PresetSaved::refused;

    ByteWriter bytes;
    FieldWriter file(bytes);
    bytes.text(document.format.code);
    file.words(1, document.orientation);
    file.unused(6);
    file.words(document.help_lines.size());
    for (HelpLine line : document.help_lines) {
        move(line, document.format, -1);
        preset_fields(file, line);
    }
    return write_file(path, bytes.result()) ? PresetSaved::yes : PresetSaved::no;
}

bool view_read_help_line_preset(const std::string& name, Document& document)
{
    const std::optional<Bytes> image = read_file(preset_path(name));
    if (!image)
        return false;
    ByteReader bytes(*image);
    FieldReader file(bytes);
    bytes.skip(12);
    std::vector<HelpLine> lines(bytes.checked_count(bytes.u16(), preset_row_size, max_help_lines));
    for (HelpLine& line : lines) {
        preset_fields(file, line);
        move(line, document.format, 1);
        if (!line.is_sound())
            return false;
    }
    if (bytes.failed())
        return false;
    doc_replace_help_lines(document, std::move(lines));
    return true;
}
