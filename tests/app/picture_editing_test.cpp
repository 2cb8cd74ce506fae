// A picture of the label goes into the picture editor and comes back.
#include <gtest/gtest.h>

#include <utility>

#include "app/commands.h"
#include "canvas/canvas_state.h"
#include "database/picture_field_dialog.h"
#include "doc/complete_elements.h"
#include "doc/named_files.h"
#include "doc/undo.h"
#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/dib_transform.h"
#include "kits/imaging/picture_file.h"
#include "main_window.h"
#include "paint/command_numbers.h"
#include "paint/paint_tools.h"
#include "paint/picture_editor.h"
#include "picture/cutouts.h"
#include "picture/picture_element.h"
#include "picture/shapes.h"
#include "render/element_drawer.h"
#include "support/files.h"
#include "support/measure.h"
#include "support/paths.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

constexpr int edit = 341, undo = 870;

class PictureEditing : public MainWindow {
protected:
    PictureEditing()
    {
        DibDraft draft(60, 40, 24);
        for (int y = 0; y < 40; y++)
            std::fill_n(draft.row(y), 60 * 3, uint8_t{255});
        original = draft.finish();
        save_picture_file(folder / "bild.png", original, PictureKind::png, 24);
        ElementRecord element = pic_make_element(original, folder / "bild.png", {100, 100});
        element.set_state(state_may_leave_label, true);
        g_open.document.elements().push_back(element);
        g_open.selection = {0};
    }

    static const ElementRecord& element() { return g_open.document.elements()[0]; }
    static void command(int number) { SendMessageA(g_hwnd_paint_frame, WM_COMMAND, number, 0); }
    static bool is_open() { return IsWindowVisible(g_hwnd_paint_frame) && !IsWindowVisible(g_hwnd_main); }

    static void draw_line(POINT from, POINT to)
    {
        command(paint_line);
        drag(from, to);
    }
    static void drag(POINT from, POINT to)
    {
        HWND client = FindWindowExA(g_hwnd_paint_frame, nullptr, "MDICLIENT", nullptr);
        HWND picture = FindWindowExA(client, nullptr, "CHILD", nullptr);
        ASSERT_TRUE(picture);
        SendMessageA(picture, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(from.x, from.y));
        SendMessageA(picture, WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(to.x, to.y));
        SendMessageA(picture, WM_LBUTTONUP, 0, MAKELPARAM(to.x, to.y));
    }

    Dib original;
};

TEST_F(PictureEditing, BringsThePictureBack)
{
    ui_run_command(edit);
    ASSERT_TRUE(is_open());
    draw_line({5, 10}, {50, 10});
    draw_line({5, 20}, {50, 20});
    command(paint_step_back);
    command(paint_take_over);
    EXPECT_FALSE(is_open());

    EXPECT_EQ(RGB(0, 0, 0), element().bitmap.color(30, 10));
    EXPECT_EQ(RGB(255, 255, 255), element().bitmap.color(30, 20));
    EXPECT_TRUE(element().has_state(state_may_leave_label)) << "only its pixels are others";
    const LoadedPicture stored = load_picture_file(element().source);
    ASSERT_TRUE(stored);
    EXPECT_EQ(RGB(0, 0, 0), stored.dib.color(30, 10));
    EXPECT_EQ(RGB(255, 255, 255), load_picture_file(folder / "bild.png").dib.color(30, 10));

    ui_run_command(undo);
    EXPECT_EQ(folder / "bild.png", element().source);
}

TEST_F(PictureEditing, NeedsNoFileOfAPictureThatIsSeen)
{
    ASSERT_TRUE(DeleteFileA((folder / "bild.png").c_str()));  // or its stick was pulled out
    ui_run_command(edit);
    ASSERT_TRUE(is_open());
    command(paint_take_over);
    EXPECT_TRUE(element().bitmap);
}

TEST_F(PictureEditing, CutPictureIsNotDistorted)
{
    const int width = element().box_width, height = element().box_height;
    ui_run_command(edit);
    command(paint_invert);  // white borders would be cut off
    command(paint_take_over);
    EXPECT_EQ(width, element().box_width) << "other colours alone change no size";

    ui_run_command(edit);
    command(paint_select_rectangle);
    drag({0, 0}, {29, 39});
    command(paint_cut_to_selection);
    command(paint_take_over);
    EXPECT_EQ(30, element().bitmap.width());
    EXPECT_NEAR(width / 2, element().box_width, 1);
    EXPECT_EQ(height, element().box_height);
}

TEST_F(PictureEditing, WhatStandsOnACroppedPictureCanBeCutOut)
{
    ElementRecord frame;
    frame.set_shape_code(form_rectangle);
    frame.set_ends({element().left, element().top}, {element().left + 10, element().top + 10});
    ASSERT_TRUE(shape_crop_picture(g_open.view, g_open.document.elements()[0], frame));
    ui_run_command(command_cut_out_picture);
    EXPECT_EQ(ToolMode::polygon_by_clicks, g_canvas.tool.mode);
}

TEST_F(PictureEditing, LeavesPhotosAsSmallAsTheyWere)
{
    const std::string photo = folder / "foto.jpg";
    save_picture_file(photo, original, PictureKind::jpeg, 24);
    g_open.document.elements()[0].source = photo;
    ui_run_command(edit);
    command(paint_invert);
    command(paint_take_over);
    EXPECT_NE(photo, element().source);
    EXPECT_TRUE(has_extension(element().source, ".jpg"));
    EXPECT_TRUE(load_picture_file(element().source));
}

// Cut in another program: 60 x 40 pixels became 20 x 40.
TEST_F(PictureEditing, FetchesWhatAnotherProgramHasSavedWithoutDistortion)
{
    g_open.document.elements()[0].left = 20;
    const ElementRecord before = element();
    ui_run_command(command_refresh);
    EXPECT_EQ(0, undo_step_count());
    save_picture_file(folder / "bild.png", DibDraft(20, 40, 24).finish(), PictureKind::png, 24);
    ui_run_command(command_refresh);
    EXPECT_EQ(20, element().bitmap.width());
    EXPECT_EQ(before.box_height, element().box_height);
    EXPECT_NEAR(element().box_width, element().box_height / 2, 1);
    EXPECT_NEAR(element().left, before.left + (before.box_width - element().box_width) / dots_per_unit / 2, 1);

    // The same while the label was closed
    LabelFile file = {.document = g_open.document};
    file.document.elements() = {before};
    doc_complete_file(file, folder / "Karte.ds");
    EXPECT_EQ(element().box_width, file.document.elements()[0].box_width);
}

TEST_F(PictureEditing, WhatShoneThroughStillDoesInOtherColours)
{
    constexpr COLORREF white = RGB(255, 255, 255), black = RGB(0, 0, 0);
    ElementRecord& logo = g_open.document.elements()[0];
    logo.set_style(style_transparent, true), logo.color2 = white;
    for (const auto& [change, transparent] : {std::pair(paint_line, white), {paint_invert, black}}) {
        ui_run_command(edit);
        command(change);
        drag({5, 10}, {50, 10});
        command(paint_take_over);
        EXPECT_EQ(element().color2, transparent);
    }
}

// What a pale watermark is made of comes near to white.
TEST_F(PictureEditing, PaleColoursOfDrawingsWithHolesAreStillSeen)
{
    constexpr COLORREF pale = RGB(255, 235, 225), white = RGB(255, 255, 255), ground = RGB(0, 0, 200);
    DibDraft logo(60, 40, 32);  // the left half is white paint, nothing is on the right one
    for (int y = 0; y < 40; y++)
        for (int x = 0; x < 60; x++)
            logo.set(x, y, 0xFFFFFF), logo.row(y)[4 * x + 3] = x < 30 ? 255 : 0;
    save_picture_file(folder / "bild.png", logo.finish(), PictureKind::png, 32);
    g_open.document.elements()[0].bitmap = load_picture_file(folder / "bild.png").dib;
    ui_run_command(edit);
    const COLORREF before = std::exchange(g_paint_tools.color, pale);
    draw_line({5, 10}, {50, 10});
    g_paint_tools.color = before;
    command(paint_take_over);

    for (const Dib& picture : {element().bitmap, load_picture_file(element().source).dib}) {
        PixelBitmap pixels(60, 40);
        const MemoryDc dc(nullptr, pixels.bitmap.get());
        fill_area(dc, {0, 0, 60, 40}, ground);
        draw_picture(dc, picture, {0, 0, 60, 40});
        EXPECT_EQ(GetPixel(dc, 20, 10), pale);
        EXPECT_EQ(GetPixel(dc, 40, 10), pale);
        EXPECT_EQ(GetPixel(dc, 20, 30), white);
        EXPECT_EQ(GetPixel(dc, 40, 30), ground);
    }
}

TEST_F(PictureEditing, MirroredDrawingsDoNotKeepTheirOldOutline)
{
    DibDraft logo(60, 40, 32);
    for (int y = 0; y < 40; y++)
        for (int x = 0; x < 60; x++) {  // one soft column at the edge of a pale area
            const bool is_ground = x < 5 || x > 35;
            logo.set(x, y, is_ground ? 0xFFFFFF : x < 35 ? 0xFFEBE1 : 0xFFF5F0);
            logo.row(y)[4 * x + 3] = is_ground ? 0 : x < 35 ? 255 : 128;
        }
    save_picture_file(folder / "bild.png", logo.finish(), PictureKind::png, 32);
    g_open.document.elements()[0].bitmap = load_picture_file(folder / "bild.png").dib;
    ui_run_command(edit);
    command(paint_mirror);
    command(paint_take_over);
    const auto cover = [](int x) { return element().bitmap.row(10)[4 * x + 3]; };
    ASSERT_EQ(element().bitmap.bits_per_pixel(), 32);
    EXPECT_EQ(cover(10), 0);
    EXPECT_EQ(cover(35), 255);
}

TEST_F(PictureEditing, PhotosOnTransparentWhiteAreStillSeenWhenTheyBecomePale)
{
    constexpr COLORREF white = RGB(255, 255, 255);
    const auto fish = [](uint32_t color) {
        DibDraft draft(60, 40, 24);
        for (int y = 0; y < 40; y++)
            for (int x = 0; x < 60; x++)
                draft.set(x, y, x < 40 ? color : 0xFFFFFF);
        return draft.finish();
    };
    ElementRecord& photo = g_open.document.elements()[0];
    photo.source = folder / "fisch.jpg", photo.bitmap = fish(0xF07814);
    save_picture_file(photo.source, photo.bitmap, PictureKind::jpeg, 24);
    photo.set_style(style_transparent, true), photo.set_transparent_color(white);
    ui_run_command(edit);
    const COLORREF before = std::exchange(g_paint_tools.color, RGB(255, 235, 225));
    for (int y = 0; y < 40; y++)
        draw_line({0, y}, {39, y});
    g_paint_tools.color = before;
    command(paint_take_over);
    EXPECT_FALSE(element().has_style(style_transparent));
    const Dib stored = load_picture_file(element().source).dib;
    EXPECT_EQ(stored.color(20, 20), RGB(255, 235, 225));
    EXPECT_EQ(stored.bits_per_pixel(), 32) << "the ground still shines through its white";
}

// A scanned stamp on a coloured label gets a red line.
TEST_F(PictureEditing, BlackAndWhiteDrawingsThatGetAColourStillShowTheirGround)
{
    DibDraft stamp(60, 40, 1);
    for (int x = 0; x < 60; x++)
        for (int y = 0; y < 40; y++)
            stamp.set(x, y, x > 0);
    save_picture_file(folder / "bild.png", stamp.finish(), PictureKind::png, 1);
    g_open.document.elements()[0].bitmap = load_picture_file(folder / "bild.png").dib;
    const auto colour_of_ground = [] {
        PixelBitmap pixels(60, 40);
        const MemoryDc dc(nullptr, pixels.bitmap.get());
        fill_area(dc, {0, 0, 60, 40}, RGB(0, 0, 200));
        ElementRecord seen = element();
        seen.left = seen.top = 0;
        draw_element(dc, g_open.scene(), g_open.document.elements(), seen);
        return GetPixel(dc, 16, 10);
    };
    ASSERT_EQ(colour_of_ground(), RGB(0, 0, 200));
    ui_run_command(edit);
    const COLORREF before = std::exchange(g_paint_tools.color, RGB(255, 0, 0));
    draw_line({5, 35}, {30, 35});
    g_paint_tools.color = before;
    command(paint_take_over);
    EXPECT_EQ(RGB(255, 0, 0), element().bitmap.color(20, 35));
    EXPECT_EQ(colour_of_ground(), RGB(0, 0, 200));

    // The same stamp as a negative: its black ground is to be seen.
    g_open.document.elements()[0] =
        pic_make_element(load_picture_file(folder / "bild.png").dib, folder / "bild.png", {100, 100});
    ui_run_command(edit);
    g_paint_tools.color = RGB(255, 0, 0);
    draw_line({5, 35}, {30, 35});
    g_paint_tools.color = before;
    command(paint_invert);
    command(paint_take_over);
    EXPECT_EQ(RGB(0, 0, 0), element().bitmap.color(16, 10));
    EXPECT_EQ(colour_of_ground(), RGB(0, 0, 0));

    // Turned back later, its ink is there again.
    ui_run_command(edit);
    command(paint_invert);
    command(paint_take_over);
    EXPECT_EQ(RGB(0, 0, 0), element().bitmap.color(0, 10));
    EXPECT_FALSE(element().has_style(style_transparent) && element().color2 == RGB(0, 0, 0));
}

TEST_F(PictureEditing, MirroredPicturesKeepTheirTransparentColour)
{
    DibDraft draft(original);  // a red ribbon with a white end
    for (int y = 0; y < 40; y++)
        for (int x = 0; x < 45; x++)
            draft.set(x, y, 0xC00000);
    save_picture_file(folder / "bild.png", draft.finish(), PictureKind::png, 24);
    ElementRecord& ribbon = g_open.document.elements()[0];
    ribbon.bitmap = load_picture_file(folder / "bild.png").dib;
    ribbon.set_style(style_transparent, true), ribbon.color2 = RGB(255, 255, 255);
    ui_run_command(edit);
    command(paint_mirror);
    command(paint_take_over);
    EXPECT_EQ(RGB(255, 255, 255), element().color2);
}

TEST_F(PictureEditing, LeavesTheLabelAloneWhenGivenUp)
{
    for (const bool by_its_box : {false, true}) {
        ui_run_command(edit);
        draw_line({5, 10}, {50, 10});
        answers.questions = {Answer::no};  // the close box asks whether to keep the changes
        by_its_box ? SendMessageA(g_hwnd_paint_frame, WM_CLOSE, 0, 0) : (command(paint_give_up), 0);
        EXPECT_FALSE(is_open());
        EXPECT_EQ(original, element().bitmap);
    }
}

// Two customers, a folder with labels and a logo for each: one label shows the other's.
TEST_F(PictureEditing, TakesThePictureThatIsShownNotOneOfItsNameBesideTheLabel)
{
    ASSERT_TRUE(write_file(folder / "Karte.ds", std::string_view("ein Aufkleber")));
    create_folders(folder / "Schulz");
    save_picture_file(folder / "Schulz\\bild.png", pic_invert_dib(original), PictureKind::png, 24);
    g_open.path = folder / "Schulz\\Karte.ds";
    ui_run_command(edit);
    command(paint_invert);
    command(paint_take_over);
    EXPECT_EQ(RGB(0, 0, 0), element().bitmap.color(30, 10));
}

TEST_F(PictureEditing, StaysOpenWhenThePictureCannotBeStored)
{
    ui_run_command(edit);
    draw_line({5, 10}, {50, 10});
    const auto before = std::exchange(file_write, [](HANDLE, const void*, size_t) { return false; });
    command(paint_take_over);
    file_write = before;
    EXPECT_TRUE(is_open());
    EXPECT_EQ(1u, answers.told.size());
    EXPECT_EQ(original, element().bitmap);
    command(paint_take_over);
    EXPECT_EQ(RGB(0, 0, 0), element().bitmap.color(30, 10));
}

TEST_F(PictureEditing, ServesTheDialogOfAPictureField)
{
    constexpr int id_edit = 104;
    answers.files = {folder / "neu.bmp"};
    UiScript script({[](HWND dialog) {
                         SendDlgItemMessageA(dialog, id_edit, BM_CLICK, 0, 0);
                         return is_open();
                     },
                     [](HWND dialog) {
                         draw_line({5, 10}, {50, 10});
                         command(paint_take_over);
                         EXPECT_EQ(dialog, GetActiveWindow());
                         press(dialog, IDOK);
                         return true;
                     }});
    EXPECT_EQ(folder / "neu.bmp", dbs_show_picture_dialog(g_hwnd_main, "bild.png", folder / "weine.dbf"));
    EXPECT_TRUE(file_exists(folder / "neu.bmp"));
    EXPECT_TRUE(IsWindowVisible(g_hwnd_main));
    EXPECT_EQ(original, element().bitmap);
}

// A label that came with its table and pictures lies beside the new picture.
TEST_F(PictureEditing, ShowsTheChosenPictureThoughAnotherOfItsNameLiesBesideTheTable)
{
    const std::string chosen = folder / "Hund.bmp", table = folder / "Tiere_ds\\Tiere.dbf";
    create_folders(folder / "Tiere_ds");
    ASSERT_TRUE(write_file(folder / "Tiere.ds", std::string_view("Aufkleber")) &&
                write_file(folder / "Tiere_ds\\Hund.bmp", std::string_view("alt")) &&
                write_file(chosen, std::string_view("neu")));
    const auto press_ok = [](HWND dialog) { return press(dialog, IDOK), true; };
    const auto choose = [](HWND dialog) { return press(dialog, 100), true; };
    answers.files = {chosen};
    UiScript script({choose, press_ok, press_ok});
    const auto name = dbs_show_picture_dialog(g_hwnd_main, "", table);
    ASSERT_TRUE(name);
    EXPECT_EQ(chosen, doc_find_file(*name, table));
    EXPECT_EQ(chosen, dbs_show_picture_dialog(g_hwnd_main, chosen, table)) << "nothing was chosen";
}

TEST_F(PictureEditing, RefusesWhatIsNoPicture)
{
    add_text("Honig");
    for (const std::vector<int>& selection : {std::vector<int>{}, {1}, {0, 1}}) {
        g_open.selection = selection;
        ui_run_command(edit);
        EXPECT_FALSE(is_open());
    }
    EXPECT_EQ(3u, answers.told.size());
}

TEST_F(PictureEditing, ShowsTheSamePartOfAPictureOfAnotherSize)
{
    ElementRecord cropped = element();
    cropped.set_style(style_cropped, true);
    cropped.crop = {30, 10, 20, 30};
    pic_change_pixels(cropped, DibDraft(120, 20, 24).finish(), "neu.png");
    EXPECT_EQ(cropped.crop, (std::array<int, 4>{60, 5, 40, 15}));
}
