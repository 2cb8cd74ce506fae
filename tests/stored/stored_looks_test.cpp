#include <gtest/gtest.h>

#include "doc/label_file.h"
#include "element_engines.h"
#include "geometry/every_kind.h"
#include "geometry/orientation.h"
#include "geometry/small_picture.h"
#include "program.h"
#include "render/element_drawer.h"
#include "render/element_engines.h"
#include "render/label_painter.h"
#include "samples.h"

// Many fields mean something else for each kind of element, such as the end of a line, the pen of a shape or the check
// digit of a barcode. Whoever gives one another name or place must still show the labels that users have.

static Document read_label(const std::string& name)
{
    const TestFolder folder;
    LabelFile stored = doc_parse_label_file(sample(name), name, {true});
    EXPECT_TRUE(stored && stored.whole);
    return stored.document;
}

static void expect_picture(const Document& document, const std::string& name)
{
    View view;
    geo_apply_label_size(document, view);
    const SmallPicture painted = SmallPicture::paint(view.shown_width_px(), view.shown_height_px(), [&](HDC dc) {
        draw_label(dc, {document, view});
    });
    constexpr int tolerance = 40;  // of 255
    EXPECT_LE(painted.difference(SmallPicture::load(file_beside(__FILE__, name))), tolerance) << name;
}

TEST(StoredLooks, EveryKind)
{
    Document label = read_label("every-kind.ds1");
    const EveryKind made;
    label.database.fields = made.document.database.fields;
    ASSERT_EQ(label.elements().size(), made.document.elements().size());
    for (size_t i = 0; i < label.elements().size(); ++i) {  // files hold neither pictures nor what stands in tables
        ElementRecord& element = label.elements()[i];
        element.bitmap = made.document.elements()[i].bitmap;
        if (element.kind == ElementKind::db_edit_box)
            element.text = made.document.elements()[i].text;
    }
    expect_picture(label, "..\\render\\pictures\\0-100.png");
}

TEST(StoredLooks, Barcodes)
{
    const KeptEngines kept;
    start_element_engines();  // files hold their boxes with more white
    expect_picture(read_label("barcodes.ds1"), "barcodes.png");
}
