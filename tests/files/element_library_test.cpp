#include "files/element_library.h"

#include <gtest/gtest.h>

#include "doc/label_file.h"
#include "doc/named_files.h"
#include "doc/open_document.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "label_documents.h"
#include "program.h"
#include "support/files.h"
#include "ui.h"
#include "ui/controls/catalogue.h"

static ElementRecord text(const std::string& words, int left, int top, int group = 0)
{
    ElementRecord e;
    e.kind = ElementKind::text;
    e.text = words;
    e.face_name = "Arial";
    e.font_height = -60;
    e.left = static_cast<int16_t>(left), e.top = static_cast<int16_t>(top);
    e.set_state(state_grouped, group != 0);
    e.group_number = group;
    return e;
}

static Document label(Elements elements, double width_mm, double height_mm)
{
    Document d;
    d.format.columns = d.format.rows = 1;
    d.format.label_width = width_mm, d.format.label_height = height_mm;
    d.labels[0].elements = std::move(elements);
    return d;
}

TEST(ElementLibrary, KeepsGroupsApartAndDeletesWhatWasChosen)
{
    const TestFolder folder;
    const std::string path = cat_library_file();
    const Elements group = {text("Hof", 0, 0, 1), text("Weg 7", 0, 30, 1)};
    ASSERT_TRUE(cat_add_to_library(path, group));
    ASSERT_TRUE(cat_add_to_library(path, group));
    const auto both = cat_read_element_library(path);
    ASSERT_TRUE(both && both->size() == 4);
    EXPECT_EQ((*both)[0].group_number, (*both)[1].group_number);
    EXPECT_NE((*both)[0].group_number, (*both)[2].group_number);

    ASSERT_TRUE(cat_remove_from_library(path, {(*both)[0], (*both)[3]}));
    EXPECT_EQ((Elements{(*both)[1], (*both)[2]}), cat_read_element_library(path));
}

TEST(ElementLibrary, TakesWhatIsMarkedWithTheEnterKey)
{
    const TestFolder folder;
    doc_open(label({text("Hof", 0, 0)}, 60, 40), "");
    g_open.selection = {0};
    {
        const UiScript user({[](HWND) { return post_key(VK_RETURN), true; }, press_button(IDCANCEL)});
        cat_open_element_library(nullptr);
    }
    EXPECT_EQ(cat_read_element_library(cat_library_file()).value_or(Elements()).size(), 1u);
    doc_open({}, "");
}

// Colleagues have the same library, and nothing brings back what is deleted there.
TEST(ElementLibrary, DeletesWhatIsMarkedWhenTheUserAgrees)
{
    const TestFolder folder;
    Answers answers;
    ASSERT_TRUE(cat_add_to_library(cat_library_file(), {text("Hof", 0, 0), text("Weg 7", 0, 30)}));
    const UiScript::Step mark_and_delete = [](HWND dialog) {
        SendDlgItemMessageA(dialog, id_library_list, LB_SETSEL, TRUE, 0);
        SendMessageA(dialog, WM_COMMAND, id_library_delete, 0);
        return true;
    };
    const UiScript user({mark_and_delete, mark_and_delete, press_button(IDCANCEL)});
    answers.questions = {Answer::no, Answer::yes};
    cat_open_element_library(nullptr);
    ASSERT_EQ(answers.told.size(), 2u);
    EXPECT_TRUE(answers.last().ends_with("Hof")) << answers.last();
    EXPECT_EQ(cat_read_element_library(cat_library_file()), Elements{text("Weg 7", 0, 30)});
}

TEST(ElementLibrary, ThatIsDamagedIsNotWritten)
{
    const TestFolder folder;
    const Answers user;
    const std::string path = cat_library_file();
    ASSERT_TRUE(cat_add_to_library(path, {text("A", 0, 0), text("B", 0, 0)}));
    Bytes cut = *read_file(path);
    cut.resize(cut.size() - 40);
    ASSERT_TRUE(write_file(path, cut));
    EXPECT_FALSE(cat_add_to_library(path, {text("C", 0, 0)}));
    EXPECT_EQ(cut, read_file(path));
    EXPECT_NE(user.last().find(path), std::string::npos);
}

// It lies in the folder of the running program, which is emptied at its end.
static ElementRecord add_pasted_picture(const char* contents)
{
    ElementRecord picture;
    picture.kind = ElementKind::picture;
    picture.source = folders.temp + "0#tmpb.000";
    EXPECT_TRUE(write_file(picture.source, contents));
    EXPECT_TRUE(cat_add_to_library(cat_library_file(), {picture}));
    return picture;
}

TEST(ElementLibrary, TakesPastedPicturesAlong)
{
    const TestFolder folder;
    const ElementRecord picture = add_pasted_picture("Bild");
    const std::string kept = cat_read_element_library(cat_library_file())->at(0).source;
    EXPECT_NE(picture.source, kept);
    EXPECT_TRUE(file_exists(kept));
}

// A colleague opens the label beside a library of his own, with another picture of that name.
TEST(ElementLibrary, ItsPicturesGoWithTheLabelsThatShowThem)
{
    const TestFolder folder;
    add_pasted_picture("Wappen");
    Document card = label_document({});
    card.elements() = *cat_read_element_library(cat_library_file());
    const std::string in_library = card.elements()[0].source, path = folder / "Karte.ds1";
    ASSERT_TRUE(doc_write_label_file(card, path));
    ASSERT_TRUE(write_file(in_library, "Hund"));

    const std::string shown = doc_find_file(doc_read_label_file(path).document.elements()[0].source, path);
    EXPECT_EQ(Bytes({'W', 'a', 'p', 'p', 'e', 'n'}), read_file(shown));
}

// What the user sees upright on one label he sees upright on the other, however their work areas are turned.
TEST(ElementLibrary, CarriesElementsToAnyLabel)
{
    const Document from = label({text("Hof", 50, 80), text("Weg 7", 60, 120)}, 90, 60);
    const View view = geo_unit_view(from);
    const Elements taken = cat_take_from_label({from, view}, {0, 1});
    EXPECT_EQ(10, taken[1].left - taken[0].left);
    EXPECT_EQ(40, taken[1].top - taken[0].top);

    const Document to = label({}, 90, 60);
    for (const int orientation : {0, 90, 180, 270}) {
        const View turned = geo_unit_view(to, orientation);
        Document filled = label(cat_fit_on_label({to, turned}, taken), 90, 60);
        EXPECT_EQ(0, geo_add_orientation(turned, filled.elements()[0].angle)) << orientation;
        filled.orientation = orientation;
        const Elements again = cat_take_from_label({filled, turned}, {0, 1});
        EXPECT_NEAR(40, again[1].top - again[0].top, 1) << orientation;
    }
}

TEST(ElementLibrary, MakesElementsSmallerTogether)
{
    const Elements taken = {text("Imkerei Sonnenhof", 0, 0), text("Weg 7", 0, 100)};
    const Document small = label({}, 30, 20);
    const View view = geo_unit_view(small);
    const Document filled = label(cat_fit_on_label({small, view}, taken), 30, 20);
    for (const ElementRecord& element : filled.elements())
        EXPECT_TRUE(geo_lies_on_label({filled, view}, element));
    EXPECT_EQ(filled.elements()[0].font_height, filled.elements()[1].font_height);
    EXPECT_GT(filled.elements()[0].font_height, -60);
}
