// Draws what a label file holds, for the manual.
#include <cstdio>
#include <string>

#include "files/label_preview.h"
#include "formats/format_record.h"
#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/picture_file.h"
#include "render/element_engines.h"
#include "support/gdi.h"
#include "support/measure.h"

int main(int count, char** arguments)
{
    if (count != 5 || !fmt_load_database(arguments[1]))
        return puts("draw_label FORMAT_DATABASE LABEL_FILE label|sheet PNG_FILE"), 1;
    start_element_engines();
    const PreviewedFile file = file_read_preview(arguments[2]);
    if (!file)
        return printf("draw_label: %s cannot be read\n", arguments[2]), 1;
    const bool whole = arguments[3] == std::string("sheet");
    const SheetFormat& format = file->format;
    const double px_per_mm = whole ? 5 : 12;
    const PixelBitmap paper(rounded((whole ? format.sheet_width : format.label_width) * px_per_mm),
                            rounded((whole ? format.sheet_height : format.label_height) * px_per_mm));
    {
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, paper.bitmap.get());
        PatBlt(dc, 0, 0, paper.width, paper.height, WHITENESS);
        file_draw_preview(dc, *file, whole ? whole_sheet : 0, {0, 0, paper.width, paper.height});
    }
    const Dib picture = dib_from_bitmap(paper.bitmap.get());
    return save_picture_file(arguments[4], picture, PictureKind::png, 24) == PictureError::none ? 0 : 1;
}
