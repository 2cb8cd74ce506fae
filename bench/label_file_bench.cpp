#include <gtest/gtest.h>

#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "geometry/orientation.h"
#include "kits/imaging/picture_file.h"
#include "program.h"
#include "render/element_engines.h"
#include "render/label_painter.h"
#include "support/gdi.h"
#include "timing.h"

// The largest sheet there is: 1082 labels with a text and a barcode, or a text and a picture
static Document full_sheet(const std::string& picture)
{
    SheetFormat format;
    format.code = own_format_code;
    format.name = "Bogen";
    format.sheet_width = 210, format.sheet_height = 297;
    format.columns = 2, format.rows = 541;
    format.label_width = format.pitch_x = 60, format.label_height = format.pitch_y = 30;
    Document document = doc_new_on_format(format, 1);
    int number = 0;
    for (LabelPosition& label : document.labels) {
        ElementRecord text;
        text.kind = ElementKind::text;
        text.left = 10, text.top = 10;
        text.font_height = -42;
        text.face_name = "Arial";
        text.text = "Artikel Nummer " + std::to_string(++number);

        ElementRecord other;
        other.left = 20, other.top = 40;
        if (number % 4) {
            other.kind = ElementKind::barcode;
            other.text = "EAN 8", other.source = "96385074";
        } else {
            other.kind = ElementKind::picture;
            other.source = picture;
        }
        label.elements = {text, other};
    }
    return document;
}

// Every label once, as on the canvas
static void paint(Document& document)
{
    View view;
    geo_apply_label_size(document, view);
    const WindowDc screen(nullptr);
    MemoryDc canvas(screen, view.label_width_px, view.label_height_px);
    for (document.current_label = 0; document.current_label < max_label_positions; ++document.current_label)
        draw_label(canvas, {document, view});
    document.current_label = 0;
}

TEST(LabelFile, FullSheetSavesAndLoadsQuickly)
{
    const TestFolder folder;
    start_element_engines();
    const std::string picture = folder / "Bild.bmp", path = folder / "Bogen.ds";
    save_picture_file(picture, DibDraft(200, 100, 24).finish(), PictureKind::bmp, 24);
    Document document = full_sheet(picture);
    complete_elements(document, path);

    const double painting = fastest_ms("paint 1082 labels", 5, [&] { paint(document); });
    const double saving = fastest_ms("save them", 5, [&] { EXPECT_TRUE(doc_write_label_file(document, path)); });
    const double loading = fastest_ms("load them with their pictures", 5, [&] {
        LabelFile file = doc_read_label_file(path);
        complete_elements(file.document, path);
        EXPECT_TRUE(file.whole);
    });
    EXPECT_LT(saving, painting);
    EXPECT_LT(loading, 2 * painting);
}
