#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "file_dialog.h"
#include "geometry/element_box.h"
#include "geometry/label_shape.h"
#include "geometry/turning.h"
#include "open_label.h"
#include "picture/cutouts.h"
#include "picture/picture_element.h"
#include "picture/picture_loading.h"
#include "picture_dialogs/picture_insert.h"
#include "picture_dialogs/picture_open_dialog.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/handles.h"
#include "support/measure.h"
#include "text/new_text.h"
#include "text/text_metrics.h"

class InsertPicture : public OpenLabel {};

TEST(PictureElement, IsMadeSmallerUntilItLiesOnTheLabel)
{
    const auto box = [](int width, int height) {
        DibDraft draft(width, height, 1);
        const ElementRecord element = pic_make_element(draft.finish(), "a.png", {199, 99});
        return std::pair(element.box_width, element.box_height);
    };
    EXPECT_EQ(box(300, 200), std::pair(300, 200));
    const auto [width, height] = box(2000, 1000);
    EXPECT_EQ(height, 308 - 8);
    EXPECT_EQ(width, 616 - 8);
}

TEST_F(InsertPicture, JoinsTheLabelOrReplacesTheSelectedOne)
{
    ASSERT_TRUE(pic_insert_file(picture_file("first.png", 100, 50), RGB(255, 0, 0)));
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(g_open.selection, std::vector<int>{0});
    EXPECT_EQ(elements()[0].kind, ElementKind::picture);
    EXPECT_TRUE(elements()[0].has_style(style_transparent));

    elements()[0].left = 77;
    elements()[0].box_height = 80;  // stretched by the user
    elements()[0].set_style(style_mirrored, true);
    ASSERT_TRUE(pic_insert_file(picture_file("second.png", 400, 400)));
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].source, folder / "second.png");
    EXPECT_EQ(elements()[0].box_width, 80);  // a square in the middle of 100 x 80 dots
    EXPECT_EQ(elements()[0].box_height, 80);
    EXPECT_EQ(elements()[0].left, 77 + 3);
    EXPECT_EQ(elements()[0].style_flags, 0);
}

TEST_F(InsertPicture, TheUserSaysWhetherTheNextOneReplacesTheLast)
{
    const std::string logo = picture_file("logo.png", 100, 50), seal = picture_file("seal.png", 40, 40);
    user.files = {logo, seal, seal};
    user.questions = {Answer::no, Answer::yes};
    for (const size_t count : {1, 2, 2}) {
        ASSERT_TRUE(pic_open_picture_file(nullptr));
        EXPECT_EQ(elements().size(), count);
    }
    EXPECT_EQ(user.last(), ui_string(txt::markiertes_bild_ersetzen));
    EXPECT_EQ(elements()[0].source, logo);
}

TEST_F(InsertPicture, ALogoJoinsTheBarcodeThatIsStillMarked)
{
    elements().emplace_back().kind = ElementKind::pdf417;
    g_open.selection = {0};
    user.files = {picture_file("logo.png", 100, 50)};
    ASSERT_TRUE(pic_open_picture_file(nullptr));
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[0].kind, ElementKind::pdf417);
}

TEST_F(InsertPicture, APhotoThatCoversTheLabelReachesBeyondItOnAllSides)
{
    g_open.document.format.surface_margin_x = g_open.document.format.surface_margin_y = 4;
    geo_apply_label_size(g_open.document, g_open.view);
    const View units = geo_unit_view(g_open.document, 0);
    const RECT label = geo_get_room_for_new(g_open.document, units);
    ASSERT_TRUE(pic_insert_file(picture_file("photo.png", 1600, 1000)));
    const RECT photo = geo_get_element_view_box({g_open.document, units}, elements()[0]);
    EXPECT_LT(photo.left, label.left);
    EXPECT_NEAR(label.left - photo.left, photo.right - label.right, 1);
    EXPECT_NEAR(label.top - photo.top, photo.bottom - label.bottom, 1);
}

TEST_F(InsertPicture, ALargePhotoBecomesSmallerWhereOnlyThatHasRoomBesideWhatIsThere)
{
    const struct {
        const char* what;
        ElementKind kind;
        RECT there;  // label units, the label has 378 x 226
        SIZE photo;
        int width, height;  // at least, dots; 0: it has no room and covers the label
    } rows[] = {{"words on the right", ElementKind::text_box, {170, 100, 250, 140}, {900, 1200}, 480, 640},
                {"words below", ElementKind::text_box, {10, 130, 370, 220}, {1600, 800}, 760, 380},
                {"the first photo", ElementKind::picture, {1, 1, 190, 225}, {1200, 1200}, 560, 560},
                {"a logo keeps its size", ElementKind::text_box, {10, 10, 370, 40}, {300, 200}, 300, 200},
                {"words everywhere", ElementKind::text_box, {10, 10, 370, 220}, {900, 1200}, 0, 0}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        elements().clear();
        g_open.selection.clear();
        ElementRecord there;
        there.kind = row.kind;
        const double unit = there.has_picture() ? dots_per_unit : 1;
        there.box_width = std::lround(width_of(row.there) * unit);
        there.box_height = std::lround(height_of(row.there) * unit);
        there.move_to({row.there.left, row.there.top});
        elements().push_back(there);
        ASSERT_TRUE(pic_insert_file(picture_file("photo.png", row.photo.cx, row.photo.cy)));
        const ElementRecord& photo = elements()[1];
        const RECT box = geo_get_exact_box(g_open.scene(), photo);
        RECT common;
        EXPECT_EQ(IntersectRect(&common, &box, &row.there) != 0, row.width == 0);
        EXPECT_GE(photo.box_width, row.width);
        EXPECT_GE(photo.box_height, row.height ? row.height : 600);
    }
}

TEST_F(InsertPicture, TheNextPhotoShowsTheSamePartInTheSameFrame)
{
    user.files = {picture_file("anna.png", 120, 160), picture_file("ben.png", 240, 320),
                  picture_file("cem.png", 60, 60)};
    user.questions = {Answer::yes, Answer::yes};
    ASSERT_TRUE(pic_open_picture_file(nullptr));
    ElementRecord frame;
    frame.kind = ElementKind::shape;
    frame.set_ends({8, 16}, {32, 48});
    ASSERT_TRUE(shape_crop_picture({}, elements()[0], frame));
    const auto frame_and_whole = [] {
        const ElementRecord& photo = elements()[0];
        return std::array{photo.left,       photo.top,        photo.box_width,
                          photo.box_height, photo.orig_width, photo.orig_height};
    };
    for (const auto& [whole_width, whole_height] :
         {std::pair(120, 160), {100, 100}}) {  // a square one as far as it goes
        ASSERT_TRUE(pic_open_picture_file(nullptr));
        EXPECT_EQ(frame_and_whole(), (std::array{8, 16, 24, 32, whole_width, whole_height}));
    }
    EXPECT_EQ(elements()[0].source, folder / "cem.png");
}

TEST_F(InsertPicture, PhotosLoadedLabelByLabelLieAtOnePlaceWhereItIsFree)
{
    g_text_font.lfHeight = -80;
    const auto load = [&](int label, const char* name, LabelPoint at, SIZE photo) {
        g_open.document.current_label = label;
        g_open.selection.clear();
        elements() = {text_new_element(name)};
        elements()[0].move_to(at);
        EXPECT_TRUE(pic_insert_file(picture_file(std::string(name) + ".png", photo.cx, photo.cy)));
        const RECT text = geo_get_exact_box(g_open.scene(), elements()[0]);
        const RECT box = geo_get_exact_box(g_open.scene(), elements()[1]);
        RECT common;
        EXPECT_FALSE(IntersectRect(&common, &text, &box)) << name;
        return box;
    };
    load(0, "Rex", {10, 10}, {900, 1200});
    geo_set_picture_size(elements()[1], {300, 400});
    elements()[1].move_to({250, 20});  // where the user has dragged it
    const RECT place = geo_get_exact_box(g_open.scene(), elements()[1]);
    const RECT longer = load(1, "Krokodil", {10, 10}, {600, 800});
    EXPECT_TRUE(EqualRect(&longer, &place));
    const RECT level = load(2, "Seppel", {10, 10}, {800, 600});
    EXPECT_EQ(width_of(level), width_of(place)) << "as large as it can be within the same frame";
    EXPECT_EQ(level.left, place.left);
    EXPECT_NEAR(level.top + level.bottom, place.top + place.bottom, 2);
    const RECT elsewhere = load(3, "Kasper", {240, 80}, {600, 800});
    EXPECT_NE(elsewhere.left, place.left);
}

TEST_F(InsertPicture, PhotosThatReplaceEachOtherKeepTheirFrame)
{
    const std::string level = picture_file("level.png", 120, 90), upright = picture_file("upright.png", 90, 120);
    const auto place = [] {
        const ElementRecord& photo = elements()[0];
        return std::array{photo.left, photo.top, photo.box_width, photo.box_height};
    };
    ASSERT_TRUE(pic_insert_file(level));
    const auto first = place();
    for (const std::string& file : {upright, picture_file("square.png", 50, 50), upright})
        ASSERT_TRUE(pic_insert_file(file));
    EXPECT_EQ(elements()[0].box_height, 90);
    ASSERT_TRUE(pic_insert_file(level));
    EXPECT_EQ(place(), first);

    ASSERT_TRUE(pic_insert_file(upright));
    geo_set_picture_size(elements()[0], {60, 80});  // made smaller by the user
    ASSERT_TRUE(pic_insert_file(level));
    EXPECT_EQ(elements()[0].box_width, 60);
}

TEST_F(InsertPicture, OneThatReplacesATurnedPictureKeepsItsSizeInEveryDirection)
{
    const std::string file = picture_file("wide.png", 300, 100);
    for (const int angle : {90, 180, 30}) {
        elements().clear();
        g_open.selection.clear();
        ASSERT_TRUE(pic_insert_file(file));
        ASSERT_TRUE(geo_turn_element(g_open.scene(), elements()[0], angle, Pivot::middle));
        ASSERT_TRUE(pic_insert_file(file));
        ASSERT_TRUE(geo_turn_element(g_open.scene(), elements()[0], 0, Pivot::middle));
        EXPECT_EQ(elements()[0].box_width, 300) << angle;
        EXPECT_EQ(elements()[0].box_height, 100) << angle;
    }
}

TEST_F(InsertPicture, ClipboardPictureGetsAFileOfItsOwn)
{
    const Dib dib = load_picture_file(picture_file("red.png", 30, 20)).dib;
    ASSERT_TRUE(OpenClipboard(nullptr));
    EmptyClipboard();
    SetClipboardData(CF_DIB, global_copy(dib.packed()).release());
    CloseClipboard();
    user.questions = {Answer::no, Answer::yes};
    for (const size_t count : {1, 2, 2}) {
        ASSERT_TRUE(pic_paste_clipboard_picture(nullptr));
        EXPECT_EQ(elements().size(), count);
    }
    EXPECT_NE(elements()[0].source, elements()[1].source);
    EXPECT_EQ(load_picture_file(elements()[1].source).dib.width(), 30);
}

TEST_F(InsertPicture, EuroSymbolNeedsNoFile)
{
    ASSERT_TRUE(pic_insert_euro_symbol());
    EXPECT_EQ(elements()[0].kind, ElementKind::symbol);
    EXPECT_EQ(elements()[0].source, "Euro");
    EXPECT_TRUE(elements()[0].bitmap);
    for (const int number : {1, 2}) {
        ASSERT_TRUE(pic_insert_euro_symbol());
        EXPECT_GE(elements()[number].top, elements()[number - 1].top + 8) << "below the one before";
    }
}

TEST(PictureOpenDialog, TakesPicturesButNoLabels)
{
    constexpr int transparent = 9100;
    const TestFolder folder;
    AnswersBesideFileDialog user;
    for (const char* name : {"Rot.png", "Etikett.ds1"})
        write_file(join_path(folders.pictures, name), std::string_view("x"));
    const UiScript script({[](HWND dialog) { return type_file(dialog, join_path(folders.pictures, "Etikett.ds1")); },
                           [&](HWND dialog) {
                               if (user.told.empty())
                                   return false;
                               click(dialog, transparent);
                               return type_file(dialog, "Rot.png");
                           }});
    const auto choice = pic_choose_picture_file(nullptr);
    ASSERT_TRUE(choice);
    EXPECT_EQ(choice->path, join_path(folders.pictures, "Rot.png"));
    EXPECT_EQ(choice->transparent, RGB(255, 255, 255));

    const UiScript next({[](HWND dialog) { return type_file(dialog, "Rot.png"); }});
    const auto photo = pic_choose_picture_file(nullptr);
    ASSERT_TRUE(photo);
    EXPECT_FALSE(photo->transparent) << "only who ticks it for this picture, too, sees through its white";
}
