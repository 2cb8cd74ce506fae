#include "geometry/special_background.h"

#include "kits/imaging/picture_file.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/text.h"

// Without such a file the picture stays.
static void show(WorkAreaPicture& picture, const std::string& file)
{
    const std::string path = is_absolute_path(file) ? file : folders.program + file;
    if (!file_exists(path))
        return;
    if (Dib bitmap = load_picture_file(path).dib) {
        picture.file = file;
        picture.bitmap = std::move(bitmap);
    }
}

void ovl_load_special_background(Document& document)
{
    const FormatCode& code = document.format.code;
    WorkAreaPicture& picture = document.work_area_picture;
    if (code == "m1" || code == "m2")
        show(picture, "ppd_m.hl4");
    else if (equal_ignoring_case(file_stem(picture.file), "ppd_m"))  // of the sheet before
        picture = {picture.color, "", {}};
}

void ovl_turn_sheet_picture(WorkAreaPicture& picture)
{
    std::string file = picture.file;
    const size_t kind = file.rfind('.') + 1;
    if (kind == 0 || kind == file.size())
        return;
    if (upper(file[kind]) == 'H')
        file[kind] = 'v';
    else if (upper(file[kind]) == 'V')
        file[kind] = 'h';
    else
        return;
    show(picture, file);
}
