#include "picture/picture_saving.h"

#include <algorithm>

#include "picture/picture_errors.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

struct SaveType {
    const char *name, *extension;
    PictureKind kind;
    int bits_per_pixel, quality = 0;
};
constexpr int usual_quality = 30;
constexpr SaveType save_types[] = {
    {"EPS (*.eps)", ".eps", PictureKind::eps, 8},
    {"JFIF 4:4:4  (*.jpg)", ".jpg", PictureKind::jpeg, 24, usual_quality},
    {"OS/2 BMP 1 (*.bmp)", ".bmp", PictureKind::os2_bmp, 1},
    {"OS/2 BMP 4 (*.bmp)", ".bmp", PictureKind::os2_bmp, 4},
    {"OS/2 BMP 8 (*.bmp)", ".bmp", PictureKind::os2_bmp, 8},
    {"OS/2 BMP 24 (*.bmp)", ".bmp", PictureKind::os2_bmp, 24},
    {"PCX 1 (*.pcx)", ".pcx", PictureKind::pcx, 1},
    {"PCX 4 (*.pcx)", ".pcx", PictureKind::pcx, 4},
    {"PCX 8 (*.pcx)", ".pcx", PictureKind::pcx, 8},
    {"PCX 24 (*.pcx)", ".pcx", PictureKind::pcx, 24},
    {"SUN Raster 1 (*.ras)", ".ras", PictureKind::sun_raster, 1},
    {"SUN Raster 8 (*.ras)", ".ras", PictureKind::sun_raster, 8},
    {"SUN Raster 24 (*.ras)", ".ras", PictureKind::sun_raster, 24},
    {"SUN Raster 32 (*.ras)", ".ras", PictureKind::sun_raster, 32},
    {"TGA 8 (*.tga)", ".tga", PictureKind::targa, 8},
    {"TGA 16 (*.tga)", ".tga", PictureKind::targa, 16},
    {"TGA 24 (*.tga)", ".tga", PictureKind::targa, 24},
    {"TGA 32 (*.tga)", ".tga", PictureKind::targa, 32},
    {"TIF 1 (*.tif)", ".tif", PictureKind::tiff, 1},
    {"TIF 4 (*.tif)", ".tif", PictureKind::tiff, 4},
    {"TIF 8 (*.tif)", ".tif", PictureKind::tiff, 8},
    {"TIF 24 (*.tif)", ".tif", PictureKind::tiff, 24},
    {"Windows BMP 1 (*.bmp)", ".bmp", PictureKind::bmp, 1},
    {"Windows BMP 4 (*.bmp)", ".bmp", PictureKind::bmp, 4},
    {"Windows BMP 8 (*.bmp)", ".bmp", PictureKind::bmp, 8},
    {"Windows BMP 16 (*.bmp)", ".bmp", PictureKind::bmp, 16},
    {"Windows BMP 24 (*.bmp)", ".bmp", PictureKind::bmp, 24},
    {"Windows BMP 32 (*.bmp)", ".bmp", PictureKind::bmp, 32},
    {"WMF 8 (*.wmf)", ".wmf", PictureKind::wmf, 8},
    {"WMF 24 (*.wmf)", ".wmf", PictureKind::wmf, 24},
};

static std::string save_filter()
{
    std::string filter;
    for (const SaveType& type : save_types)
        filter += std::string(type.name) + "|*" + type.extension + "|";
    return filter;
}

std::optional<std::string> pic_save_as_dialog(HWND owner, const Dib& picture)
{
    static int last_type = 2;  // from 1; kept as long as the program runs
    const std::string kept_folder = ini_read("Path", "BildSave");
    FileChoice choice;
    choice.title = ui_string(txt::datei_speichern_unter);
    choice.filter = save_filter();
    choice.folder = folder_exists(kept_folder) ? kept_folder : folders.data;
    choice.filter_index = last_type;
    auto path = ui_choose_save_file(owner, choice);
    if (!path)
        return std::nullopt;
    last_type = std::clamp(choice.filter_index, 1, static_cast<int>(std::size(save_types)));
    ini_write("Path", "BildSave", app_get_folder(*path));

    const SaveType& type = save_types[last_type - 1];
    if (file_extension(*path).empty()) {
        *path += type.extension;
        if (file_exists(*path) &&
            !ui_ask_yes_no(owner, txt::den_dateinamen_gibt_es_schon_moechten_32721, txt::datei_speichern_unter))
            return std::nullopt;
    }
    const WaitCursor wait;
    const PictureError error = save_picture_file(*path, picture, type.kind, type.bits_per_pixel, type.quality);
    if (error == PictureError::none)
        return path;
    pic_show_kit_error(owner, error, txt::fehler, *path);
    return std::nullopt;
}
