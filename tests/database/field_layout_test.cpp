#include "database/field_layout.h"

#include <gtest/gtest.h>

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
    ASSERT_TRUE(dbs_free_fields(label, {0, 2}));
    EXPECT_EQ(label.elements(), label_with({"VORNAME", "NAME", "ORT"}).elements());
}
