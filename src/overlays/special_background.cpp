#include "overlays/special_background.h"

#include "kits/imaging/picture_file.h"
#include "support/folders.h"
#include "support/paths.h"

void ovl_load_special_background(Document& document)
{
    const FormatCode& code = document.format.code;
    const std::string path = folders.program + "ppd_m.hl4";
    if ((code != "m1" && code != "m2") || !file_exists(path))
        return;
    document.work_area_picture.file = app_get_file_name(path);
    document.work_area_picture.bitmap = load_picture_file(path).dib;
    if (!document.work_area_picture.bitmap)
        document.work_area_picture.file.clear();
}
