#include "database/convert_table.h"

#include <gtest/gtest.h>

#include "database/document_link.h"
#include "doc/open_document.h"
#include "geometry/field_place.h"
#include "program.h"

using Texts = std::vector<std::string>;

TEST(ConvertedTable, HoldsEveryTextUnderNamesThatDBaseKnows)
{
    const TestFolder folder;
    const std::string long_text(300, 'x');
    const TableRows table = {{"Telefonnummer privat", "Telefonnummer dienstlich", "", "Zutaten"},
                             {{"0221 1", "0221 2", "Köln", "Tee"}, {"", "", "", long_text}}};
    EXPECT_EQ(dbs_write_as_dbase(table, folder / "a.dbf"), Texts{"Datensatz 2 der Tabelle: Zutaten"});
    const auto copy = dbf_get_rows(folder / "a.dbf");
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->fields, (Texts{"TELEFONNUM", "TELEFONNU2", "FELD", "ZUTATEN"}));
    EXPECT_EQ(copy->records,
              (std::vector<Texts>{{"0221 1", "0221 2", "Köln", "Tee"}, {"", "", "", std::string(254, 'x')}}));
    EXPECT_FALSE(dbs_write_as_dbase(table, folder / "none\\a.dbf"));
}

TEST(ConvertedTable, HasRoomForOtherPicturesAndLongerTexts)
{
    const TestFolder folder;
    ASSERT_TRUE(dbs_write_as_dbase({{"Name", "Bild"}, {{"Ida", "ida.jpg"}}}, folder / "a.dbf"));
    EXPECT_EQ(dbf_get_fields(folder / "a.dbf").at(1).length, 250);
    EXPECT_TRUE(dbf_put_field(folder / "a.dbf", 1, 0, "Alexandra Müller-Lüdenscheidt"));
}

TEST(ConvertedTable, TakesThePlaceOfTheOldOneInTheLabel)
{
    const TestFolder folder;
    Answers user;
    const DbFieldEntry fields[] = {{"ORT", 'C', 20}};
    ASSERT_TRUE(dbf_createDB(folder / "old.dbf", fields));
    ASSERT_TRUE(dbf_put_record(folder / "old.dbf", 1, Texts{"Köln"}));
    g_open = {};
    g_open.document.database.path = folder / "old.dbf";
    g_open.document.database.source_kind = 1;
    ElementRecord field;
    field.kind = ElementKind::db_field;
    g_open.document.elements().push_back(field);

    EXPECT_FALSE(dbs_convert_database(nullptr)) << "cancelled";
    EXPECT_EQ(g_open.document.database.path, folder / "old.dbf");
    user.files = {folder / "new.dbf"};
    EXPECT_TRUE(dbs_convert_database(nullptr));
    EXPECT_EQ(g_open.document.database.path, folder / "new.dbf");
    EXPECT_EQ(dbf_get_field(folder / "new.dbf", 1, 0), "Köln");
    g_open = {};
}

TEST(ConvertedTable, ShowsPicturesInFieldsThatWereTexts)
{
    const TestFolder folder;
    Answers user;
    const DbFieldEntry fields[] = {{"ORT", 'C', 20}, {"BILD", 'C', 250}};
    ASSERT_TRUE(dbf_createDB(folder / "old.dbf", fields));
    ASSERT_TRUE(dbf_put_record(folder / "old.dbf", 1, Texts{"Köln", "Dom.jpg"}));
    g_open = {};
    g_open.document.database.path = folder / "old.dbf";
    g_open.document.database.source_kind = 1;
    const auto add_field = [](int16_t column, int16_t width) {
        ElementRecord field;
        field.kind = ElementKind::db_field, field.db_table = column, field.box_width = field.box_height = width;
        g_open.document.elements().push_back(field);
    };
    add_field(0, 0), add_field(1, 0), add_field(1, 500);

    user.files = {folder / "new.dbf"};
    ASSERT_TRUE(dbs_convert_database(nullptr));
    const Elements& elements = g_open.document.elements();
    EXPECT_EQ(elements[0].box_width, 0) << "a text";
    EXPECT_GT(elements[1].box_width, 0) << "a picture, whose size can be changed";
    EXPECT_EQ(elements[2].box_width, 500) << "as the user made it";
    g_open = {};
}

TEST(ConvertedTable, ShowsBarcodesOrSaysHowTheirColumnsAreCalled)
{
    const TestFolder folder;
    Answers user;
    ASSERT_TRUE(
        dbs_write_as_dbase({{"Barcode", "EAN13", "Ort"}, {{"4711", "4006381333931", "Ulm"}}}, folder / "a.dbf"));
    g_open = {};
    g_open.document.format.label_width = 100, g_open.document.format.label_height = 60;
    g_open.document.database.path = folder / "a.dbf";
    g_open.document.database.source_kind = 1;
    ElementRecord field;
    field.kind = ElementKind::db_field, field.db_table = 1;
    g_open.document.elements().push_back(field);

    user.files = {folder / "new.dbf"};
    ASSERT_TRUE(dbs_convert_database(nullptr));
    EXPECT_GT(g_open.document.elements()[0].box_width, 0);
    EXPECT_TRUE(user.last().starts_with("Diese Spalten erscheinen als Text:\nBARCODE\n\n")) << user.last();
    EXPECT_NE(user.last().find("\nCODE128\n"), std::string::npos);
    g_open = {};
}

TEST(ConvertedTable, LeavesValuesWhereTheyWereAligned)
{
    Document label;
    label.format.label_width = 70, label.format.label_height = 36;
    const auto add_field = [&](const char* text, int16_t align, int16_t top) -> ElementRecord& {
        ElementRecord field;
        field.kind = ElementKind::db_field, field.text = text, field.ref_a = align;
        field.db_table = static_cast<int16_t>(label.elements().size());
        field.font_height = -40, field.face_name = "Arial", field.left = 100, field.top = top;
        return label.elements().emplace_back(field);
    };
    add_field("Mitgliedsnummer|", 2, 10);
    add_field("|Ort", 1, 40);
    add_field("Beitrag|", 2, 70).pair_index = 1;
    add_field("Art|", 2, 70).pair_index = 2;
    label.elements()[2].partner = 3, label.elements()[3].partner = 2;

    const auto places_of_values = [&] {
        Elements filled = label.elements();
        for (ElementRecord& field : filled)
            field.prefix = std::exchange(field.text, "12,50");
        std::vector<LabelPoint> places;
        for (const ElementRecord& field : filled)
            places.push_back(geo_get_field_place(label, filled, field));
        return places;
    };
    const auto before = places_of_values();
    dbs_rename_fields(label, {"MITGLIEDSN", "ORT", "BEITRAG", "ART"});
    EXPECT_EQ(label.elements()[0].text, "MITGLIEDSN|");
    const auto after = places_of_values();
    for (size_t i = 0; i < before.size(); ++i) {
        EXPECT_NEAR(after[i].x, before[i].x, 1) << i;
        EXPECT_EQ(after[i].y, before[i].y) << i;
    }
}
