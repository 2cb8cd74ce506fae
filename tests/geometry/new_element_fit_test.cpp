#include "geometry/new_element_fit.h"

#include <gtest/gtest.h>

#include "doc/open_document.h"
#include "fixed_font.h"
#include "program.h"
#include "sample_label.h"
#include "strings_main.h"

TEST(NewElementFit, TurnedElementMustLieInsideTheLabelAndItsWorkArea)
{
    Answers answers;
    g_open = {};
    g_open.document.format.label_width = 100, g_open.document.format.label_height = 70;  // 378 x 264 units
    geo_apply_label_size(g_open.document, g_open.view);

    ElementRecord picture;
    picture.kind = ElementKind::picture;
    picture.angle = 90;
    picture.size_kept = 1, picture.box_width = 313, picture.box_height = 313;  // 100 units
    picture.left = 270, picture.top = 10;
    EXPECT_TRUE(doc_fit_new_element(picture));
    picture.left = 290;
    EXPECT_FALSE(doc_fit_new_element(picture));
    EXPECT_EQ(answers.last(),
              "Passt nicht komplett auf die Arbeitsfl\xE4"
              "che!");
    picture.set_state(state_may_leave_label, true);
    EXPECT_TRUE(doc_fit_new_element(picture));

    picture.set_state(state_may_leave_label, false);
    picture.left = 20;
    g_open.document.set_work_area({0, 30, 0, 200, 200});
    EXPECT_FALSE(doc_fit_new_element(picture));
    g_open = {};
}

TEST(NewElementFit, TooWideTextsAreMovedAndMadeSmallerWhenTheUserAgrees)
{
    const FixedFont font;
    Answers user;
    user.buttons = {IDYES};
    const OpenDocument before = g_open;
    const SampleLabel label;
    g_open.document = label.document, g_open.view = label.view;
    ElementRecord text = element_at(ElementKind::text, 200, 10);
    text.text = "abcdefghijklmnopqrst";  // 320 units

    ElementRecord fitted = text;
    EXPECT_TRUE(doc_fit_new_element(fitted));
    EXPECT_EQ(fitted.left, 0);
    EXPECT_EQ(fitted.font_height, -92);

    ElementRecord hopeless = text;
    hopeless.text = std::string(500, 'a');
    EXPECT_FALSE(doc_fit_new_element(hopeless));
    EXPECT_EQ(user.last(), fill_in(txt::kleinere_schrift_waehlen, {ui_string(txt::passt_nicht_komplett_auf_die_11500) +
                                                                   "\n\n" + std::string(40, 'a') + " ..."}))
        << "nothing is offered that fails";
    EXPECT_EQ(hopeless, [&] {
        ElementRecord same = text;
        same.text = hopeless.text;
        return same;
    }());
    g_open = before;
}
