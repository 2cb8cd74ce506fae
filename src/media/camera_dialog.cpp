#include "media/camera_dialog.h"

#include <algorithm>

#include "canvas/canvas_state.h"
#include "doc/document_operations.h"
#include "kits/imaging/dib_transform.h"
#include "media/crop_size_dialog.h"
#include "media/driver_choice.h"
#include "paint/sliders.h"
#include "picture/picture_saving.h"
#include "picture_dialogs/picture_insert.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/message.h"
#include "support/settings.h"
#include "ui/controls/media.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/within_reach.h"

constexpr int live_controls[] = {id_live_group, id_camera_preview, id_overlay, id_camera_format, id_source, id_driver};
constexpr int photo_controls[] = {id_photo_group, id_brightness_label, id_brightness,   id_contrast_label,
                                  id_contrast,    id_in_color,         id_camera_copy,  id_camera_size,
                                  id_up,          id_camera_left,      id_camera_right, id_camera_down};

constexpr DialogLook live_look = {.position_key = "VideoCapDialog",
                                  .title = txt::video_11850,
                                  .banner = txt::video_1680,
                                  .help_page = "Grafik_von_der_Kamera.htm",
                                  .movie = "IM040203.SCM"};
constexpr DialogLook photo_look = {.position_key = "VideoCapDialog",
                                   .banner = txt::video_1680,
                                   .help_page = "Videocapture_-_Foto.htm",
                                   .movie = "ID402031.SCM"};

struct CameraDialog {
    PhotoFor use;
    int driver;
    std::optional<Camera> camera = {};

    bool is_photo = false;  // the frozen picture is shown, not what the camera sees
    Dib frozen = {};
    CropView crop = {};  // with the frozen picture as the controls correct it
    HWND crop_window = nullptr;
    std::string photo_text = {};  // of the button that freezes

    std::optional<std::string> saved = {};

    SIZE smallest_window = {};
};

static int contrast = 0;  // stays from one photo to the next

// ---- Size: the picture has all room beside the buttons, as far as it needs it

static void show_size(HWND dialog)
{
    auto& record = dialog_record<CameraDialog>(dialog);
    if (!record.camera || record.is_photo)
        return;
    constexpr int margin_px = 10;
    HWND frame = GetDlgItem(dialog, id_frame);
    const RECT place = ui_place_of(frame);
    RECT window;
    GetClientRect(dialog, &window);
    const SIZE picture = record.camera->picture_size();
    if (!picture.cx)
        return;
    const SIZE shown = {std::clamp<LONG>(window.right - margin_px - place.left, 1, picture.cx),
                        std::clamp<LONG>(window.bottom - margin_px - place.top, 1, picture.cy)};
    SetWindowPos(frame, nullptr, 0, 0, shown.cx, shown.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    record.camera->resize(shown);
}

// As large as the user left it, at first as large as the picture needs.
static void set_first_size(HWND dialog)
{
    auto& record = dialog_record<CameraDialog>(dialog);
    RECT window, frame;
    GetWindowRect(dialog, &window);
    GetWindowRect(GetDlgItem(dialog, id_frame), &frame);
    const RECT room = ui_room_for(dialog);
    const SIZE least = record.smallest_window = {width_of(window), height_of(window)};
    const SIZE picture = record.camera->picture_size();
    const int width = ini_read_int("Video", "XSize", least.cx + picture.cx - width_of(frame)),
              height = ini_read_int("Video", "YSize", least.cy + picture.cy - height_of(frame));
    SetWindowPos(dialog, nullptr, 0, 0, std::max<LONG>(std::min<LONG>(width, width_of(room)), least.cx),
                 std::max<LONG>(std::min<LONG>(height, height_of(room)), least.cy),
                 SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    ui_restore_dialog_pos(dialog, live_look.position_key);
    ui_add_size_grip(dialog);
}

// ---- The camera

static void show_abilities(HWND dialog)
{
    const Camera& camera = *dialog_record<CameraDialog>(dialog).camera;
    ui_enable(dialog, id_overlay, camera.has_overlay());
    CheckRadioButton(dialog, id_camera_preview, id_overlay, camera.has_overlay() ? id_overlay : id_camera_preview);
    ui_enable(dialog, id_photo, camera.driver().has_value());
    show_size(dialog);
}

static void show_photo_controls(HWND dialog, bool is_photo)
{
    for (const int control : photo_controls)
        ui_show(dialog, control, is_photo);
    for (const int control : live_controls)
        ui_show(dialog, control, !is_photo);
}

static void set_up(HWND dialog)
{
    auto& record = dialog_record<CameraDialog>(dialog);
    HWND frame = GetDlgItem(dialog, id_frame);
    record.camera.emplace(frame);
    record.crop_window = vid_create_crop_window(frame, record.crop);
    record.photo_text = ui_get_text(dialog, id_photo);
    show_photo_controls(dialog, false);
    ui_set_checked(dialog, id_in_color, true);
    for (const int slider : {id_brightness, id_contrast})
        set_up_slider(dialog, slider, {-100, 100, 1, 4});
    set_slider(dialog, id_contrast, contrast);

    vid_connect(dialog, *record.camera, record.driver);
    set_first_size(dialog);
    show_abilities(dialog);
}

// ---- The frozen picture

static void correct_picture(HWND dialog)
{
    constexpr int step = 2;  // of a slider, in amounts of the effects
    auto& record = dialog_record<CameraDialog>(dialog);
    contrast = slider_position(dialog, id_contrast);
    Dib picture = pic_brighten_dib(record.frozen, slider_position(dialog, id_brightness) * step);
    picture = pic_contrast_dib(picture, contrast * step);
    record.crop.picture = ui_is_checked(dialog, id_in_color) ? picture : pic_make_grey_dib(picture);
    InvalidateRect(record.crop_window, nullptr, FALSE);
}

static void freeze(HWND dialog)
{
    constexpr RECT first_frame = {60, 10, 240, 210};
    auto& record = dialog_record<CameraDialog>(dialog);
    record.frozen = record.camera->picture();
    if (!record.frozen)
        return;
    record.is_photo = true;
    correct_picture(dialog);
    const SIZE size = record.crop.room();
    record.crop.frame = crop_fitted(IsRectEmpty(&record.crop.frame) ? first_frame : record.crop.frame, size);
    SetWindowPos(record.crop_window, nullptr, 0, 0, size.cx, size.cy, SWP_NOZORDER | SWP_SHOWWINDOW);
    record.camera->set_visible(false);
    ui_set_text(dialog, id_photo, txt::video_32558);
    show_photo_controls(dialog, true);
}

static void go_live(HWND dialog)
{
    auto& record = dialog_record<CameraDialog>(dialog);
    record.is_photo = false;
    record.frozen = record.crop.picture = {};
    ShowWindow(record.crop_window, SW_HIDE);
    record.camera->set_visible(true);
    record.camera->show(record.camera->has_overlay());
    ui_set_text(dialog, id_photo, record.photo_text);
    show_photo_controls(dialog, false);
    show_abilities(dialog);
}

static void nudge_frame(HWND dialog, SIZE way)
{
    auto& record = dialog_record<CameraDialog>(dialog);
    record.crop.frame = crop_dragged(record.crop.frame, {}, way, record.crop.room());
    InvalidateRect(record.crop_window, nullptr, FALSE);
}

static bool fits_on_label(HWND dialog, const RECT& frame)
{
    const View& view = g_open.view;
    SIZE label = {view.label_width(), view.label_height()};
    if (!view.is_upright())
        std::swap(label.cx, label.cy);
    if (width_of(frame) / dots_per_unit <= label.cx && height_of(frame) / dots_per_unit <= label.cy)
        return true;
    ui_error(dialog, txt::bild_passt_nicht_in_das_fenster);
    return false;
}

static void copy(HWND dialog)
{
    auto& record = dialog_record<CameraDialog>(dialog);
    const bool for_label = record.use == PhotoFor::label;
    if (for_label && !(doc_has_room_for() && fits_on_label(dialog, record.crop.frame)))
        return;
    const Dib picture = pic_crop_dib(record.crop.picture, record.crop.frame);
    const auto path = pic_save_as_dialog(dialog, picture);
    if (!path)
        return;
    record.saved = path;
    if (for_label && pic_ask_what_it_replaces(dialog))
        pic_insert_picture(picture, *path);
    if (!for_label || g_canvas.filling_in)
        EndDialog(dialog, IDOK);
}

// ---- The dialog

static void close(HWND dialog)
{
    RECT window;
    GetWindowRect(dialog, &window);
    ini_write("Video", "XSize", width_of(window));
    ini_write("Video", "YSize", height_of(window));
    EndDialog(dialog, IDCANCEL);
}

static void on_command(HWND dialog, int control)
{
    auto& record = dialog_record<CameraDialog>(dialog);
    switch (control) {
    case id_camera_preview:
    case id_overlay:
        CheckRadioButton(dialog, id_camera_preview, id_overlay, control);
        return record.camera->show(control == id_overlay);
    case id_camera_format:
        if (record.camera->choose_format())
            show_size(dialog);
        return;
    case id_source:
        vid_change_source(dialog, *record.camera);
        return show_abilities(dialog);
    case id_driver:
        if (vid_change_driver(dialog, *record.camera))
            show_abilities(dialog);
        return;
    case id_photo:
        return record.is_photo ? go_live(dialog) : freeze(dialog);
    case id_camera_size:
        vid_show_size_dialog(dialog, record.crop);
        InvalidateRect(record.crop_window, nullptr, FALSE);
        return;
    case id_in_color:
        return correct_picture(dialog);
    case id_camera_copy:
        return copy(dialog);
    case id_up:
        return nudge_frame(dialog, {0, -1});
    case id_camera_left:
        return nudge_frame(dialog, {-1, 0});
    case id_camera_right:
        return nudge_frame(dialog, {1, 0});
    case id_camera_down:
        return nudge_frame(dialog, {0, 1});
    case IDCANCEL:
        return close(dialog);
    }
}

static INT_PTR CALLBACK VideoDlgProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto& record = dialog_record<CameraDialog>(dialog);
    if (const auto result = dialog_look(dialog, record.is_photo ? photo_look : live_look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG:
        return set_up(dialog), TRUE;
    case WM_SIZE:
        if (wparam != SIZE_MINIMIZED)
            show_size(dialog);
        return TRUE;
    case WM_GETMINMAXINFO:
        reinterpret_cast<MINMAXINFO*>(lparam)->ptMinTrackSize = {record.smallest_window.cx, record.smallest_window.cy};
        return TRUE;
    case WM_HSCROLL:
        return correct_picture(dialog), TRUE;
    case WM_COMMAND:
        return on_command(dialog, LOWORD(wparam)), TRUE;
    case WM_DESTROY:
        vid_keep_driver(*record.camera);
        record.camera.reset();
        return TRUE;
    }
    return FALSE;
}

std::optional<std::string> vid_show_capture_dialog(HWND owner, PhotoFor use)
{
    if (!vid_has_drivers(owner))
        return std::nullopt;
    const auto driver = vid_show_driver_dialog(owner, vid_kept_driver());
    if (!driver)
        return std::nullopt;
    CameraDialog record = {use, *driver};
    run_dialog(owner, "VideoDlg", VideoDlgProc, &record);
    return record.saved;
}
