#include "database/field_layout.h"

#include <gtest/gtest.h>

#include "database/fill_label.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/widest_appearance.h"
#include "program_folder.h"
#include "support/gdi.h"

static Document label_with(std::initializer_list<const char*> fields)
{
    Document label;
    for (const char* name : fields) {
        ElementRecord element;
        element.kind = ElementKind::db_field;
        element.db_table = static_cast<int16_t>(label.database.fields.size());
        element.text = std::string("|") + name;
        element.ref_a = field_left;
        label.elements().push_back(element);
        label.database.fields.push_back({name});
    }
    return label;
}

TEST(FieldLayout, ShowsTheAlignmentInTheTextOfTheDesign)
{
    Document label = label_with({"NAME", "BILD"});
    const struct {
        FieldAlign align;
        const char* text;
        bool centred;
    } cases[] = {{field_right, "NAME|", false}, {field_centred, "|NAME|", true}, {field_left, "|NAME", false}};
    for (const auto& [align, text, centred] : cases) {
        EXPECT_TRUE(dbs_align(label, {0}, align));
        EXPECT_EQ(label.elements()[0].text, text);
        EXPECT_EQ(label.elements()[0].has_state(state_centred), centred);
    }
    EXPECT_FALSE(dbs_align(label, {1}, field_right));  // a picture has its own place
    EXPECT_TRUE(dbs_align(label, {1}, field_left));
    label.elements()[0].angle = 45;
    EXPECT_FALSE(dbs_align(label, {0}, field_centred));
}

TEST(FieldLayout, JoinsTwoFieldsAndFreesThemAgain)
{
    Document label = label_with({"VORNAME", "NAME", "ORT"});
    EXPECT_FALSE(dbs_pair_fields(label, {0}));
    EXPECT_FALSE(dbs_pair_fields(label, {0, 1, 2}));
    ASSERT_TRUE(dbs_pair_fields(label, {2, 0}));
    EXPECT_EQ(label.elements()[2].pair_index, 1);
    EXPECT_EQ(label.elements()[2].partner, 0);
    EXPECT_EQ(label.elements()[0].pair_index, 2);
    EXPECT_EQ(label.elements()[0].partner, 2);
    const auto expect_freed = [&](const char* how) {
        for (ElementRecord& element : label.elements())
            element.set_state(state_stands_alone, false);
        EXPECT_EQ(label.elements(), label_with({"VORNAME", "NAME", "ORT"}).elements()) << how;
    };
    ASSERT_TRUE(dbs_free_fields(label, {0, 2}));
    expect_freed("both");
    ASSERT_TRUE(dbs_pair_fields(label, {0, 1}));
    ASSERT_TRUE(dbs_free_fields(label, {1, 2}));
    expect_freed("one of a pair with a third");
    label = label_with({"NAME", "BILD"});
    EXPECT_FALSE(dbs_pair_fields(label, {0, 1})) << "a picture follows no text";
}

// Long names were printed off the middle, half of them off the label.
TEST(FieldLayout, ValuesStandWhereTheLastCommandHasPutTheirField)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    Document label = doc_new_on_format(fmt_select_by_code("iv", 1).value().format, 1);
    ElementRecord& field = label.elements().emplace_back();
    field.kind = ElementKind::db_field, field.text = "|NAME";
    field.face_name = "Arial", field.set_letter_height(-50);
    field.move_to({150, 20});
    const auto box_of_long_name = [](Document filled) {
        dbs_show_text(filled.elements()[0], "Weingut Morgentau");
        geo_settle_elements(filled, filled.elements());
        const View units = geo_unit_view(filled);
        return geo_get_exact_box({filled, units},
                                 geo_get_printed_appearance(filled, filled.elements(), filled.elements()[0]));
    };
    const View units = geo_unit_view(label);
    const auto expect_in_middle = [&](const Document& centred, const char* how) {
        const RECT box = box_of_long_name(centred);
        EXPECT_NEAR(box.left + box.right, units.label_width_px, 3) << how;
    };
    ASSERT_TRUE(dbs_align(label, {0}, field_right));
    Document stored = label;
    stored.elements()[0].set_state(state_centred, true);  // as older programs left it
    expect_in_middle(doc_parse_label_file(doc_build_label_file(stored, {}), "", {}).document, "stored");
    geo_keep_centred({label, units}, label.elements()[0], true);
    expect_in_middle(label, "kept in the middle");

    ASSERT_TRUE(dbs_align(label, {0}, field_right));
    const int right_end = geo_get_exact_box({label, units}, label.elements()[0]).right;
    EXPECT_NEAR(box_of_long_name(label).right, right_end, 2);
}
