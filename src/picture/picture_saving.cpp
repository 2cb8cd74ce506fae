#include "picture/picture_saving.h"

#include <algorithm>
#include <span>

#include "picture/picture_errors.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/file_dialog.h"
#include "ui/wait_cursor.h"

struct SaveType {
    const char *name, *extension;
    PictureKind kind;
    int bits_per_pixel;
};
constexpr SaveType save_types[] = {
    {"JFIF 4:1:1", ".jpg", PictureKind::jpeg_411, 24},
    {"JFIF 4:2:2", ".jpg", PictureKind::jpeg_422, 24},
    {"JFIF 4:4:4", ".jpg", PictureKind::jpeg, 24},
    {"JFIF 8", ".jpg", PictureKind::jpeg, 8},
    {"JTIF 4:1:1", ".jtf", PictureKind::tiff_jpeg_411, 24},
    {"JTIF 4:2:2", ".jtf", PictureKind::tiff_jpeg_422, 24},
    {"JTIF 4:4:4", ".jtf", PictureKind::tiff_jpeg, 24},
    {"JTIF 8", ".jtf", PictureKind::tiff_jpeg, 8},
    {"JPEG 2000", ".j2k", PictureKind::jpeg_2000_codes, 24},
    {"JPEG 2000", ".jp2", PictureKind::jpeg_2000, 24},
    {"CALS 1", ".cal", PictureKind::cals, 1},
    {"CCITT 1", ".tif", PictureKind::tiff_fax_runs, 1},
    {"CCITT G3 1D", ".tif", PictureKind::tiff_fax_3, 1},
    {"CCITT G3 2D", ".tif", PictureKind::tiff_fax_3_2d, 1},
    {"CCITT G4", ".tif", PictureKind::tiff_fax_4, 1},
    {"CompuServe PNG 1", ".png", PictureKind::png, 1},
    {"CompuServe PNG 8", ".png", PictureKind::png, 8},
    {"CompuServe PNG 24", ".png", PictureKind::png, 24},
    {"EPS", ".eps", PictureKind::eps, 8},
    {"GEM Image 1", ".img", PictureKind::gem_image, 1},
    {"Macintosh PICTURE 1", ".pct", PictureKind::pict, 1},
    {"Macintosh PICTURE 4", ".pct", PictureKind::pict, 4},
    {"Macintosh PICTURE 8", ".pct", PictureKind::pict, 8},
    {"Macintosh PICTURE 24", ".pct", PictureKind::pict, 24},
    {"MacPaint 1", ".mac", PictureKind::mac_paint, 1},
    {"Microsoft Paint 1", ".msp", PictureKind::ms_paint, 1},
    {"OS/2 BMP 1", ".bmp", PictureKind::os2_bmp, 1},
    {"OS/2 BMP 4", ".bmp", PictureKind::os2_bmp, 4},
    {"OS/2 BMP 8", ".bmp", PictureKind::os2_bmp, 8},
    {"OS/2 BMP 24", ".bmp", PictureKind::os2_bmp, 24},
    {"PCX 1", ".pcx", PictureKind::pcx, 1},
    {"PCX 4", ".pcx", PictureKind::pcx, 4},
    {"PCX 8", ".pcx", PictureKind::pcx, 8},
    {"PCX 24", ".pcx", PictureKind::pcx, 24},
    {"PhotoShop PSD 1", ".psd", PictureKind::photoshop, 1},
    {"PhotoShop PSD 8", ".psd", PictureKind::photoshop, 8},
    {"PhotoShop PSD 24", ".psd", PictureKind::photoshop, 24},
    {"SUN Raster 1", ".ras", PictureKind::sun_raster, 1},
    {"SUN Raster 4", ".ras", PictureKind::sun_raster, 4},
    {"SUN Raster 8", ".ras", PictureKind::sun_raster, 8},
    {"SUN Raster 24", ".ras", PictureKind::sun_raster, 24},
    {"SUN Raster 32", ".ras", PictureKind::sun_raster, 32},
    {"TGA 8", ".tga", PictureKind::targa, 8},
    {"TGA 16", ".tga", PictureKind::targa, 16},
    {"TGA 24", ".tga", PictureKind::targa, 24},
    {"TGA 32", ".tga", PictureKind::targa, 32},
    {"TIF 1", ".tif", PictureKind::tiff, 1},
    {"TIF 4", ".tif", PictureKind::tiff, 4},
    {"TIF 8", ".tif", PictureKind::tiff, 8},
    {"TIF 24", ".tif", PictureKind::tiff, 24},
    {"Windows BMP 1", ".bmp", PictureKind::bmp, 1},
    {"Windows BMP 4", ".bmp", PictureKind::bmp, 4},
    {"Windows BMP 8", ".bmp", PictureKind::bmp, 8},
    {"Windows BMP 16", ".bmp", PictureKind::bmp, 16},
    {"Windows BMP 24", ".bmp", PictureKind::bmp, 24},
    {"Windows BMP 32", ".bmp", PictureKind::bmp, 32},
    {"WMF 8", ".wmf", PictureKind::wmf, 8},
    {"WMF 24", ".wmf", PictureKind::wmf, 24},
    {"WordPerfect 1", ".wpg", PictureKind::word_perfect, 1},
    {"WordPerfect 4", ".wpg", PictureKind::word_perfect, 4},
    {"WordPerfect 8", ".wpg", PictureKind::word_perfect, 8},
    // Bare codes without a size, which no program can read as a picture: not for those that a label shows
    {"FAX G3 1D", ".fax", PictureKind::fax_3, 1},
    {"FAX G3 2D", ".fax", PictureKind::fax_3_2d, 1},
    {"FAX G4", ".fax", PictureKind::fax_4, 1},
};
constexpr size_t bare_types = 3;

// Some kinds have more than one extension.
static std::string patterns_of(const SaveType& type)
{
    const std::string pattern = std::string("*") + type.extension;
    for (const char* patterns : {"*.jpg;*.jpeg;*.jfif;*.jff", "*.tif;*.tiff", "*.pct;*.pict"})
        if (std::string_view(patterns).starts_with(pattern))
            return patterns;
    return pattern;
}

// A typed extension decides; of its kinds the one with the fewest colours that keeps those of the chosen kind, or the
// one that keeps most of them.
static const SaveType& type_for(const std::string& path, const SaveType& chosen, std::span<const SaveType> types)
{
    if (ui_is_of_kind(path, patterns_of(chosen)))
        return chosen;
    const SaveType* best = nullptr;
    const auto is_better = [&](int bits) {
        const int wanted = chosen.bits_per_pixel, before = best->bits_per_pixel;
        return before < wanted ? bits >= before : bits >= wanted && bits <= before;
    };
    for (const SaveType& type : types)
        if (ui_is_of_kind(path, patterns_of(type)) && (!best || is_better(type.bits_per_pixel)))
            best = &type;
    return best ? *best : chosen;
}

static PictureError write_picture(const std::string& path, const Dib& picture, const SaveType& type, int quality)
{
    const WaitCursor wait;
    return save_picture_file(path, picture, type.kind, type.bits_per_pixel, quality);
}

// The user is asked again until the picture is stored or he cancels: a scanned page is nowhere else.
std::optional<std::string> pic_save_by_dialog(HWND owner, const Dib& picture, PictureSaveDialog& dialog)
{
    FileChoice choice;
    choice.title = ui_string(dialog.title);
    const auto types = std::span(save_types).first(std::size(save_types) - (dialog.for_label ? bare_types : 0));
    for (const SaveType& type : types)
        choice.filter += fill_in("%s (*%s)|%s|", {type.name, type.extension, patterns_of(type)});
    choice.folder = folders.data, choice.last_folder = dialog.folder_setting;
    choice.name = dialog.name;
    choice.filter_index = dialog.type;
    const auto path = ui_show_save_dialog(owner, choice, dialog.look);
    if (!path)
        return std::nullopt;
    dialog.type = std::clamp(choice.filter_index, 1, static_cast<int>(types.size()));

    dialog.name = file_stem(*path);  // another kind brings another extension
    const SaveType& type = type_for(*path, types[dialog.type - 1], types);
    const PictureError error = write_picture(*path, picture, type, dialog.quality);
    if (error == PictureError::none)
        return path;
    pic_show_kit_error(owner, error, txt::fehler, *path);
    return pic_save_by_dialog(owner, picture, dialog);
}

std::optional<std::string> pic_save_as_dialog(HWND owner, const Dib& picture)
{
    static PictureSaveDialog dialog = {txt::datei_speichern_unter, "BildSave", 30, true};
    dialog.name.clear();
    return pic_save_by_dialog(owner, picture, dialog);
}
