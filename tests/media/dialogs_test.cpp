#include "media/camera_dialog.h"
#include "media/capture_stand_in.h"
#include "media/crop_size_dialog.h"
#include "media/film_dialog.h"
#include "media/record_dialog.h"
#include "media/test_film.h"
#include "open_label.h"
#include "picture_dialogs/picture_insert.h"
#include "strings_main.h"
#include "support/settings.h"
#include "support/text.h"
#include "ui/dialog_parts.h"
#include "ui/main_window.h"

constexpr int id_photo = 105, id_copy = 200, id_size = 123;

class CameraDialogs : public OpenLabel {
protected:
    CameraDialogs()
    {
        char program[MAX_PATH];
        GetModuleFileNameA(nullptr, program, sizeof program);
        SetDllDirectoryA((app_get_folder(program) + "\\stand_ins").c_str());
        static const HMODULE library = LoadLibraryA("avicap32.dll");
        camera_ = reinterpret_cast<GetCaptureStandIn>(GetProcAddress(library, "capture_stand_in"))();
        *camera_ = {};
    }
    ~CameraDialogs()
    {
        SetDllDirectoryA(nullptr);
        EXPECT_EQ(camera_->connected, -1);
    }
    static UiScript::Step click_on(int control)
    {
        return [=](HWND dialog) { return click(dialog, control), true; };
    }

    CaptureStandIn* camera_;
};

TEST_F(CameraDialogs, PhotosComeOnTheLabelOneAfterTheOther)
{
    user.files = {folder / "one.png", folder / "two.png"};
    user.questions = {Answer::no};
    UiScript script({click_on(IDOK), click_on(id_photo), click_on(id_copy), click_on(id_copy), click_on(IDCANCEL)});
    EXPECT_EQ(vid_show_capture_dialog(nullptr, PhotoFor::label), folder / "two.png");
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[0].source, folder / "one.png");
    const Dib photo = elements()[0].bitmap;
    ASSERT_EQ(photo.width(), 180);  // the frame at first: 60 to 240, 10 to 210
    ASSERT_EQ(photo.height(), 200);
    EXPECT_EQ(photo.color(0, 0), RGB(255, 0, 0));
    EXPECT_EQ(photo.color(99, 109), RGB(255, 0, 0));
    EXPECT_EQ(photo.color(100, 110), RGB(255, 255, 255));
    EXPECT_EQ(photo.color(179, 0), RGB(0, 255, 0));
}

TEST_F(CameraDialogs, PhotoTakesThePlaceOfTheSelectedPicture)
{
    pic_insert_file(picture_file("old.png", 50, 50));
    ASSERT_EQ(g_open.selection.size(), 1u);
    const int height = elements()[0].box_height;
    user.files = {folder / "new.png"};
    user.questions = {Answer::yes};
    UiScript script({click_on(IDOK), click_on(id_photo), click_on(id_copy), click_on(IDCANCEL)});
    vid_show_capture_dialog(nullptr, PhotoFor::label);
    EXPECT_EQ(user.last(), ui_string(txt::markiertes_bild_ersetzen));
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].source, folder / "new.png");
    EXPECT_EQ(elements()[0].box_height, height);  // higher than wide, it fills the old frame in this direction
}

TEST_F(CameraDialogs, PhotoForAFileEndsTheDialogAndLeavesTheLabel)
{
    camera_->has_overlay = true;
    user.files = {"", folder / "photo.bmp"};
    user.files.pop_front();
    const auto in_grey_and_whole = [](HWND dialog) {
        click(dialog, 201);
        PostMessageA(dialog, WM_COMMAND, id_size, 0);
        return true;
    };
    UiScript script(
        {click_on(IDOK), click_on(id_photo), in_grey_and_whole, click_on(123 /* whole picture */), click_on(id_copy)});
    EXPECT_EQ(vid_show_capture_dialog(nullptr, PhotoFor::file), folder / "photo.bmp");
    EXPECT_TRUE(elements().empty());
    EXPECT_NE(camera_->calls.find("overlay preview grab"), std::string::npos) << camera_->calls;
    const Dib photo = load_picture_file(folder / "photo.bmp").dib;
    ASSERT_EQ(photo.width(), 320);
    EXPECT_EQ(photo.height(), 240);
    const COLORREF red = photo.color(0, 0);
    EXPECT_EQ(GetRValue(red), GetBValue(red));
}

TEST_F(CameraDialogs, SizeIsThatOnTheLabel)
{
    CropView view = {.picture = DibDraft(600, 400, 24).finish(), .frame = {0, 0, 300, 150}};  // an inch wide
    UiScript script({[](HWND dialog) {
        SendDlgItemMessageA(dialog, 401, BM_CLICK, 0, 0);  // millimetres
        EXPECT_EQ(ui_get_text(dialog, 200), "25,5");       // what one would type for that place
        SetDlgItemTextA(dialog, 200, "50,8");
        press(dialog, IDOK);
        return true;
    }});
    vid_show_size_dialog(nullptr, view);
    EXPECT_NEAR(view.frame.right, 600, 1);
}

TEST_F(CameraDialogs, UnsavedPhotoIsNotPlaced)
{
    UiScript script({click_on(IDOK), click_on(id_photo), click_on(id_copy), click_on(IDCANCEL)});
    EXPECT_FALSE(vid_show_capture_dialog(nullptr, PhotoFor::label));
    EXPECT_TRUE(elements().empty());
}

TEST_F(CameraDialogs, MissingAndBusyCamerasAreTold)
{
    camera_->drivers = 0;
    EXPECT_FALSE(vid_show_capture_dialog(nullptr, PhotoFor::file));
    EXPECT_EQ(user.last(), "Kein Videotreiber vorhanden!");
    vid_show_record_dialog(nullptr);
    EXPECT_EQ(user.told.size(), 2u);

    camera_->drivers = 1;
    camera_->busy_driver = 0;
    UiScript alone({click_on(IDOK), click_on(IDCANCEL)});
    vid_show_capture_dialog(nullptr, PhotoFor::file);
    EXPECT_EQ(user.last(), "Das Gerät wird bereits verwendet, oder sein Treiber fehlt!");

    user.told.clear();
    camera_->drivers = 2;
    UiScript other({click_on(IDOK), click_on(IDCANCEL)});
    vid_show_capture_dialog(nullptr, PhotoFor::file);
    EXPECT_TRUE(user.told.empty());
    EXPECT_EQ(ini_read_int("VideoTreiber", "default"), 1);
}

TEST_F(CameraDialogs, FilmIsRecordedAsTold)
{
    ini_write("Path", "VideoAVI", folder / "bilder");
    const auto record = [](HWND dialog) {
        SetDlgItemTextA(dialog, 1000, "12.5");
        SetDlgItemTextA(dialog, 1002, "7");
        SetDlgItemTextA(dialog, 1003, "Mein Film 1.5");
        click(dialog, IDOK);
        return true;
    };
    const auto without_limit = [](HWND dialog) {
        click(dialog, 301);
        EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, 1002)));
        SetDlgItemTextA(dialog, 1000, "0");
        click(dialog, IDOK);
        return true;
    };
    CAPTUREPARMS first;
    const auto remember = [&](HWND) { return first = camera_->parameters, true; };
    UiScript script({record, remember, without_limit, click_on(IDCANCEL)});
    vid_show_record_dialog(nullptr);
    EXPECT_EQ(first.dwRequestMicroSecPerFrame, 80000u);
    EXPECT_TRUE(first.fLimitEnabled);
    EXPECT_EQ(first.wTimeLimit, 7u);
    EXPECT_TRUE(file_exists(folder / "bilder\\Mein Film 1.5.avi"));
    EXPECT_EQ(camera_->parameters.dwRequestMicroSecPerFrame, 66666u);
    EXPECT_FALSE(camera_->parameters.fLimitEnabled);
    ASSERT_EQ(user.told.size(), 1u);  // the second one replaces the first
    EXPECT_NE(user.last().find("überschreiben"), std::string::npos);
}

TEST_F(CameraDialogs, FilmThatIsNotMadeIsTold)
{
    camera_->writes_files = false;
    UiScript script({click_on(IDOK), click_on(IDCANCEL)});
    vid_show_record_dialog(nullptr);
    EXPECT_EQ(user.last(), "Kein Platz auf dem Datenträger.");
    EXPECT_EQ(camera_->calls.find("record"), std::string::npos);
}

// ---- Films

class FilmDialog : public OpenLabel {
protected:
    FilmDialog()
    {
        g_hwnd_main = CreateWindowExA(0, "STATIC", "", WS_POPUP, 0, 0, 10, 10, nullptr, nullptr, nullptr, nullptr);
        SetWindowLongPtrA(g_hwnd_main, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(main_procedure));
    }
    ~FilmDialog()
    {
        DestroyWindow(g_hwnd_main);
        g_hwnd_main = nullptr;
    }
    static LRESULT CALLBACK main_procedure(HWND window, UINT message, WPARAM wparam, LPARAM lparam)
    {
        if (message == WM_COMMAND && wparam == 411)
            pic_paste_clipboard_picture(window);
        return DefWindowProcA(window, message, wparam, lparam);
    }
    static HWND viewer(HWND dialog) { return FindWindowExA(dialog, nullptr, "CaptureAVI:Child", nullptr); }
};

constexpr int id_play = 100, id_copy_picture = 102, id_load = 200;

TEST_F(FilmDialog, MarkedPictureComesOnTheLabel)
{
    write_film(folder / "film.avi", {.pictures = 10});
    user.files = {folder / "film.avi"};
    const auto load = [](HWND dialog) {
        EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, id_copy_picture)));
        return click(dialog, id_load), true;
    };
    const auto copy_without_mark = [](HWND dialog) { return click(dialog, id_copy_picture), true; };
    const auto copy_third = [](HWND dialog) {
        HWND view = viewer(dialog);
        for (int i = 0; i < 2; ++i)
            SendMessageA(view, WM_KEYDOWN, VK_RIGHT, 0);
        RECT area;
        GetClientRect(view, &area);
        SendMessageA(view, WM_LBUTTONDOWN, 0, MAKELPARAM(area.right / 2, 50));
        click(dialog, id_copy_picture);
        return true;
    };
    const auto close = [](HWND dialog) { return click(dialog, IDCANCEL), true; };
    UiScript script({load, copy_without_mark, copy_third, close});
    vid_show_avi_frame_dialog(nullptr);
    EXPECT_EQ(user.told.size(), 1u);  // what is not marked
    ASSERT_EQ(elements().size(), 1u);
    const BYTE grey = grey_of_picture(2);
    EXPECT_EQ(elements()[0].bitmap.color(3, 3), RGB(grey, grey, grey));
}

TEST_F(FilmDialog, FilmPlaysToItsEnd)
{
    write_film(folder / "film.avi", {.pictures = 4, .sound_ms = 300});
    user.files = {folder / "film.avi"};
    const auto load_and_play = [](HWND dialog) {
        click(dialog, id_load);
        click(dialog, id_play);
        return true;
    };
    const auto close_at_end = [](HWND dialog) {
        if (GetScrollPos(viewer(dialog), SB_HORZ) < 10000)
            return false;
        return click(dialog, IDCANCEL), true;
    };
    UiScript script({load_and_play, close_at_end});
    vid_show_avi_frame_dialog(nullptr);
    EXPECT_TRUE(script.finished());
}
