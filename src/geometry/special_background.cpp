#include "geometry/special_background.h"

#include <algorithm>

#include "formats/product.h"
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

static bool belongs_to_a_sheet(const WorkAreaPicture& picture)
{
    return std::ranges::any_of(fmt_products(), [&](const Product& product) {
        return !product.picture.empty() && equal_ignoring_case(file_stem(picture.file), file_stem(product.picture));
    });
}

void ovl_load_special_background(Document& document)
{
    const std::string_view file = fmt_product(document.format.code).picture;
    WorkAreaPicture& picture = document.work_area_picture;
    if (!file.empty())
        show(picture, std::string(file));
    else if (belongs_to_a_sheet(picture))  // to the one before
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
