#include "media/record_dialog.h"

#include "media/driver_choice.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/controls/media.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/questions.h"

constexpr int highest_rate = 26, most_mb = 999, most_seconds = 99;

constexpr DialogControl controls[] = {{IDOK, txt::video_aufnehmen_tip}};
constexpr DialogLook look = {.position_key = "VideoCapDialog",
                             .title = txt::avi_datei_speichern_32507,
                             .banner = txt::video_1680,
                             .help_page = "AVI_Videodatei_speichern.htm",
                             .movie = "IM040204.SCM",
                             .controls = controls};

// What the user chose last, as long as the program runs
static struct {
    int reserved_mb = 19, seconds = 25;
    bool is_limited = true, with_sound = true;
} chosen;

struct RecordDialog {
    std::string folder;
    std::optional<Camera> camera = {};
    SIZE room = {};  // for the camera's picture
};

static void show_folder(HWND dialog, const std::string& folder)
{
    dialog_record<RecordDialog>(dialog).folder = folder;
    ui_set_text(dialog, id_recording_folder, folder);
}

static void show_picture(HWND dialog)
{
    auto& record = dialog_record<RecordDialog>(dialog);
    record.camera->fit_into(record.room);
    ui_enable(dialog, IDOK, record.camera->driver().has_value());
}

static void set_up(HWND dialog)
{
    auto& record = dialog_record<RecordDialog>(dialog);
    ui_set_text(dialog, id_recording_name, "capture.avi");
    show_folder(dialog, std::string(record.folder));
    ui_set_checked(dialog, id_limited, chosen.is_limited);
    ui_set_checked(dialog, id_with_sound, chosen.with_sound);
    ui_enable(dialog, id_seconds, chosen.is_limited);
    ui_attach_numeric_edit(dialog, id_rate, {.with_arrows = true, .lowest = 1, .highest = highest_rate});  // or 12,5
    ui_set_decimal(dialog, id_rate, 15, 1);
    ui_attach_number(dialog, id_reserved_mb, 1, most_mb, chosen.reserved_mb);
    ui_attach_number(dialog, id_seconds, 1, most_seconds, chosen.seconds);

    HWND frame = GetDlgItem(dialog, id_frame);
    RECT area;
    GetClientRect(frame, &area);
    record.room = {area.right, area.bottom};
    record.camera.emplace(frame);
    if (!vid_connect(dialog, *record.camera, vid_kept_driver()) && vid_find_drivers().size() == 1)
        EndDialog(dialog, IDCANCEL);
    show_picture(dialog);
}

static void browse(HWND dialog)
{
    FileChoice choice = {.title = ui_string(txt::verzeichnis_auswaehlen),
                         .filter = "*.avi|*.avi",
                         .folder = dialog_record<RecordDialog>(dialog).folder,
                         .name = ui_get_text(dialog, id_recording_name),
                         .may_be_new = true};
    if (const auto path = ui_choose_open_file(dialog, choice)) {
        show_folder(dialog, app_get_folder(*path));
        ui_set_text(dialog, id_recording_name, app_get_file_name(*path));
    }
}

// Nothing when the name is none or the user wants to keep the film that has it.
static std::optional<std::string> file_to_record(HWND dialog)
{
    const std::string name = trimmed(ui_get_text(dialog, id_recording_name));
    if (!is_plain_file_name(name)) {
        ui_error(dialog, txt::falsche_eingabe_fuer_dateinamen);
        ui_focus(dialog, id_recording_name);
        return std::nullopt;
    }
    const std::string path = join_path(dialog_record<RecordDialog>(dialog).folder, with_extension(name, ".avi"));
    if (file_exists(path) &&
        !ui_may_be_lost(dialog, txt::den_dateinamen_gibt_es_schon_moechten_32721, txt::avi_datei_speichern_32507))
        return std::nullopt;
    return path;
}

static void record_film(HWND dialog)
{
    auto& record = dialog_record<RecordDialog>(dialog);
    const auto reserved_mb = ui_read_number(dialog, id_reserved_mb, 0, most_mb);
    if (!reserved_mb)
        return;
    chosen.reserved_mb = *reserved_mb;
    if (chosen.is_limited) {
        const auto seconds = ui_read_number(dialog, id_seconds, 1, most_seconds);
        if (!seconds)
            return;
        chosen.seconds = *seconds;
    }
    const auto file = file_to_record(dialog);
    if (!file)
        return;
    ini_write("Path", "VideoAVI", record.folder);
    const Recording recording = {.file = *file,
                                 .frame_usec = vid_fps_to_usec(ui_get_text(dialog, id_rate)),
                                 .reserved_bytes = static_cast<uint32_t>(*reserved_mb) << 20,
                                 .most_seconds = chosen.is_limited ? std::optional(chosen.seconds) : std::nullopt,
                                 .with_sound = chosen.with_sound};
    if (const auto fault = record.camera->record(recording))
        ui_error(dialog, *fault);
}

static void on_command(HWND dialog, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    Camera& camera = *dialog_record<RecordDialog>(dialog).camera;
    switch (control) {
    case IDOK:
        return record_film(dialog);
    case id_recording_stop:
        return camera.stop_recording();
    case id_recording_format:
        camera.choose_format();
        return show_picture(dialog);
    case id_source:
        vid_change_source(dialog, camera);
        return show_picture(dialog);
    case id_driver:
        vid_change_driver(dialog, camera);
        return show_picture(dialog);
    case id_compression:
        return camera.choose_compression();
    case id_recording_browse:
        return browse(dialog);
    case id_limited:
        chosen.is_limited = ui_is_checked(dialog, id_limited);
        return ui_enable(dialog, id_seconds, chosen.is_limited);
    case id_with_sound:
        chosen.with_sound = ui_is_checked(dialog, id_with_sound);
        return;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

static INT_PTR CALLBACK VideoSaveAVIProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_DESTROY) {
        auto& camera = dialog_record<RecordDialog>(dialog).camera;
        vid_keep_driver(*camera);
        camera.reset();
    }
    return dialog_procedure<look, set_up, on_command>(dialog, message, wparam, lparam);
}

void vid_show_record_dialog(HWND owner)
{
    if (!vid_has_drivers(owner))
        return;
    const std::string kept = ini_read("Path", "VideoAVI");
    RecordDialog record = {folder_exists(kept) ? kept : folders.data};
    run_dialog(owner, "VideoSaveAVI", VideoSaveAVIProc, &record);
}
