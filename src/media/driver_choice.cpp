#include "media/driver_choice.h"

#include "strings_main.h"
#include "support/message.h"
#include "support/settings.h"
#include "ui/controls/media.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"

constexpr DialogLook look = {.title = txt::treiber_2681,
                             .banner = txt::video_1680,
                             .help_page = "Videocapture_-Treiber.htm",
                             .movie = "ID402032.SCM"};

int vid_kept_driver() { return ini_read_int("VideoTreiber", "default"); }

void vid_keep_driver(const Camera& camera)
{
    if (camera.driver())
        ini_write("VideoTreiber", "default", *camera.driver());
}

static void set_up(HWND dialog)
{
    const int chosen = dialog_record<int>(dialog);
    HWND list = GetDlgItem(dialog, id_drivers);
    for (const CameraDriver& driver : vid_find_drivers()) {
        const int row = ui_add_row(list, driver.name, driver.index);
        if (row == 0 || driver.index == chosen)
            ui_choose_row(list, row);
    }
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDOK)
        dialog_record<int>(dialog) = ui_chosen_number(GetDlgItem(dialog, id_drivers)).value_or(-1);
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

std::optional<int> vid_show_driver_dialog(HWND owner, int chosen_first)
{
    int driver = chosen_first;
    const bool is_chosen =
        run_dialog(owner, "VideoTreiber", dialog_procedure<look, set_up, on_command>, &driver) == IDOK;
    return is_chosen ? std::optional(driver) : std::nullopt;
}

bool vid_has_drivers(HWND owner)
{
    if (!vid_find_drivers().empty())
        return true;
    ui_message(owner, txt::kein_video_treiber_vorhanden, txt::video_11850);
    return false;
}

bool vid_connect(HWND dialog, Camera& camera, int driver)
{
    if (camera.connect(driver))
        return true;
    for (const CameraDriver& other : vid_find_drivers())
        if (other.index != driver && camera.connect(other.index))
            return true;
    ui_message(dialog, txt::das_geraet_wird_bereits_verwendet, txt::video_11850);
    return false;
}

static bool connect_only(HWND dialog, Camera& camera, int driver)
{
    const bool is_connected = camera.connect(driver);
    if (!is_connected)
        ui_message(dialog, txt::das_geraet_wird_bereits_verwendet, txt::aufnahme);
    return is_connected;
}

bool vid_change_driver(HWND dialog, Camera& camera)
{
    const auto before = camera.driver();
    const auto driver = vid_show_driver_dialog(dialog, before.value_or(vid_kept_driver()));
    if (!driver || driver == before)
        return false;
    if (!connect_only(dialog, camera, *driver) && before)
        camera.connect(*before);
    return true;
}

void vid_change_source(HWND dialog, Camera& camera)
{
    if (camera.choose_source())
        connect_only(dialog, camera, *camera.driver());  // drivers take it over only so
}
