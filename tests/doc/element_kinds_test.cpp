#include "doc/element_kinds.h"

#include <gtest/gtest.h>

#include "doc/element_file.h"

TEST(ElementKinds, ListsTellElementsApart)
{
    struct {
        ElementKind kind;
        const char* summary;
    } cases[] = {{ElementKind::text, "Text"},
                 {ElementKind::barcode, "Quelle"},
                 {ElementKind::picture, "Quelle"},
                 {ElementKind::db_edit_box, "Quelle"},
                 {ElementKind::shape, "Linie/Kreis/Rechteck"},
                 {ElementKind::pdf417, "PDF 417"},
                 {ElementKind::text_box, "Quelle"},
                 {ElementKind::memo, ""}};
    for (const auto& row : cases) {
        ElementRecord element;
        element.kind = row.kind;
        element.text = "Text", element.source = "Quelle", element.memo = "Notiz";
        EXPECT_EQ(doc_summary(element), row.summary);
    }
    ElementRecord element;
    element.kind = ElementKind::text;
    element.text = "Wir liefern frei Haus in der ganzen Stadt und weit darüber hinaus";
    EXPECT_EQ(doc_summary(element), "Wir liefern frei Haus in der ganzen Stad ...");
    element.kind = ElementKind::text_box;
    element.source = "\r\nZutaten:\r\nMehl, Zucker, Butter, Eier, Vanille und Salz";
    EXPECT_EQ(doc_summary(element), "Zutaten: Mehl, Zucker, Butter, Eier, Van ...");
    element.source = " \r\n";
    EXPECT_EQ(doc_summary(element), "Textbox");
    element.kind = ElementKind::picture;
    element.source = "C:\\Eigene Dateien\\Etiketten\\Bilder\\Sommer\\Erdbeere.bmp";
    EXPECT_EQ(doc_summary(element), "Erdbeere.bmp");
}

TEST(ElementKinds, FilesHoldNoOthers)
{
    for (const int kind : {-1, 6, 11, 29, 30, 300}) {
        ElementRecord element;
        element.kind = static_cast<ElementKind>(kind);
        ByteWriter out;
        doc_write_element(out, element);
        out.zeros(100);
        ByteReader in(out.result());
        EXPECT_FALSE(doc_parse_element(in)) << kind;
    }
}
