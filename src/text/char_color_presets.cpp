#include "text/char_color_presets.h"

#include "support/files.h"
#include "support/folders.h"
#include "support/paths.h"

bool text_has_char_colors(const ElementRecord& element)
{
    return element.has_trait(trait_char_colors) && element.has_state(state_char_colors) && element.char_colors;
}

CharColors text_char_colors(const ElementRecord& element)
{
    if (text_has_char_colors(element))
        return *element.char_colors;
    CharColors colors;
    colors.fill(element.color);
    return colors;
}

static constexpr const char* extension = ".@ol";

static std::string preset_folder() { return join_path(folders.user_files, "char_col"); }
std::string text_char_color_file(const std::string& name)
{
    return join_path(preset_folder(), with_extension(name, extension));
}

bool text_save_char_colors(const std::string& name, const CharColors& colors)
{
    ByteWriter bytes;
    for (const COLORREF color : colors)
        bytes.u32(color);
    return is_plain_file_name(name) && create_folders(preset_folder()) &&
           write_file(text_char_color_file(name), bytes.result());
}

std::vector<std::string> text_list_char_colors()
{
    std::vector<std::string> names;
    for (const FolderEntry& entry : list_folder(preset_folder(), std::string("*") + extension))
        if (!entry.is_folder)
            names.push_back(file_stem(entry.name));
    return names;
}

std::optional<CharColors> text_load_char_colors(const std::string& name)
{
    constexpr size_t largest_file = 1u << 16;
    const auto file = read_file(text_char_color_file(name), largest_file);
    if (!file)
        return std::nullopt;
    ByteReader bytes(*file);
    CharColors colors;
    for (COLORREF& color : colors)
        color = bytes.u32() & 0xFFFFFF;  // plain RGB only: others would index a palette
    return bytes.failed() ? std::nullopt : std::optional(colors);
}
