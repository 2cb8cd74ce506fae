#include "doc/document_operations.h"

#include <gtest/gtest.h>

#include "doc/label_file.h"
#include "formats/product.h"
#include "program.h"
#include "sample_document.h"

static SheetFormat sheet(int columns, int rows)
{
    SheetFormat format = sample_own_format();
    format.columns = columns, format.rows = rows;
    return format;
}

TEST(DocumentOperations, LabelsKeepTheirRowAndColumnOnAnotherSheet)
{
    Document d;
    doc_set_format(d, sheet(3, 2));
    for (int i = 0; i < 6; ++i) {
        d.labels[i].elements.resize(1);
        d.labels[i].elements[0].left = static_cast<int16_t>(i);
    }
    d.current_label = 4;
    doc_set_format(d, sheet(2, 3));
    ASSERT_EQ(d.labels.size(), 6u);
    EXPECT_EQ(d.labels[1].elements[0].left, 1);
    EXPECT_EQ(d.labels[3].elements[0].left, 4);
    EXPECT_EQ(d.current_label, 3);
    EXPECT_TRUE(d.labels[4].elements.empty());

    d.labels[0].elements.resize(100);
    doc_set_format(d, sheet(2, 541));
    EXPECT_EQ(d.labels.size(), 1082u);
    EXPECT_EQ(d.labels[0].elements.size(), 2u);
}

TEST(DocumentOperations, AnOwnSheetDoesNotPrintTheRowsOfARegister)
{
    Document d;
    d.division = {.tabs = 12, .printed = true};
    SheetFormat format = sheet(1, 1);
    format.group = format_group_register;
    doc_set_format(d, format);
    EXPECT_TRUE(doc_is_printed(d, 0));
    format.group = format_group_own;
    doc_set_format(d, format);
    EXPECT_FALSE(doc_is_printed(d, 0));
}

TEST(DocumentOperations, SwitchingLabelsKeepsTheirWorkAreas)
{
    doc_open(sample_document(), "");
    EXPECT_FALSE(doc_switch_label(0));
    EXPECT_FALSE(doc_switch_label(6));
    g_open.selection = {1};
    ASSERT_TRUE(doc_switch_label(4));
    EXPECT_TRUE(g_open.selection.empty());
    ASSERT_TRUE(g_open.document.work_area());
    EXPECT_EQ(g_open.document.work_area()->x, 30);
    ASSERT_TRUE(doc_switch_label(0));
    EXPECT_FALSE(g_open.document.work_area());
    doc_open({}, "");
}

TEST(DocumentOperations, FullLabelIsTold)
{
    Answers answers;
    Document d;
    doc_set_format(d, sheet(2, 541));
    doc_open(d, "");
    EXPECT_TRUE(doc_has_room_for(2));
    EXPECT_FALSE(doc_has_room_for(3));
    EXPECT_EQ(answers.last(), "Maximale Anzahl von Elementen erreicht!");
    doc_open({}, "");
}

TEST(DocumentOperations, PartsAreEditedOnTheirOwn)
{
    Answers answers;
    SheetFormat format = sheet(1, 1);
    format.code = "CN";
    Document d;
    doc_set_format(d, format);
    ASSERT_EQ(d.parts.size(), 2u);
    doc_open(d, "");
    EXPECT_FALSE(g_open.sheet_view) << "a new disc begins as its label";
    EXPECT_FALSE(doc_switch_part(2));
    ASSERT_TRUE(doc_switch_part(1));
    EXPECT_TRUE(doc_has_room_for(max_part_elements));
    EXPECT_FALSE(doc_has_room_for(max_part_elements + 1));
    g_open.document.elements() = {sample_element(ElementKind::text)};
    EXPECT_FALSE(doc_switch_part(1));  // it is shown already
    ASSERT_TRUE(doc_switch_part(-1));
    EXPECT_TRUE(g_open.document.elements().empty());
    EXPECT_EQ(g_open.document.parts[1].size(), 1u);

    doc_switch_part(1);
    doc_set_format(g_open.document, sheet(1, 1));  // has no parts
    EXPECT_EQ(g_open.document.current_part, -1);
    doc_open({}, "");
}
