#include "media/film_dialog.h"

#include "media/film_view.h"
#include "picture/picture_clipboard.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "ui/choosers.h"
#include "ui/command_numbers.h"
#include "ui/controls/media.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/main_window.h"
#include "ui/wait_cursor.h"

constexpr DialogLook look = {.position_key = "AviVideoDialog",
                             .title = txt::grafik_aus_avi_videodatei_laden,
                             .help_page = "Grafik_aus_Videodatei_laden.htm",
                             .movie = "IM040203.SCM"};

static void show_choices(HWND dialog)
{
    const Film& film = dialog_record<FilmView>(dialog).film;
    ui_enable(dialog, id_play, static_cast<bool>(film));
    ui_enable(dialog, id_film_stop, static_cast<bool>(film));
    ui_enable(dialog, id_film_copy, !film.pictures.empty());
}

// The viewer takes the place of a control.
static void set_up(HWND dialog)
{
    HWND frame = GetDlgItem(dialog, id_frame);
    ShowWindow(frame, SW_HIDE);
    vid_create_film_view(dialog, ui_place_of(frame), dialog_record<FilmView>(dialog));
    show_choices(dialog);
}

static void load(HWND dialog)
{
    FileChoice choice;
    choice.filter = "Video (*.avi)|*.avi";
    const auto path = ui_choose_open_file(dialog, choice);
    if (!path)
        return;
    auto& view = dialog_record<FilmView>(dialog);
    OpenedFilm opened;
    {
        const WaitCursor wait;
        opened = vid_open_film(*path);
    }
    if (opened.film)
        vid_show_film(view, std::move(opened.film));
    show_choices(dialog);
    if (!opened.fault.empty())
        ui_message(dialog, opened.fault, look.title, MB_OK | MB_ICONWARNING);
    SetFocus(view.window);
}

static void copy(HWND dialog)
{
    auto& view = dialog_record<FilmView>(dialog);
    const Dib picture = vid_marked_picture(view);
    if (!picture) {
        ui_message(dialog, txt::bitte_markieren_sie_zuerst_ein);
        return;
    }
    if (!pic_copy_to_clipboard(dialog, picture)) {
        ui_error(dialog, txt::das_bild_konnte_nicht_in);
        return;
    }
    ui_run_command(command_paste_picture);
    vid_show_time(view, view.film.start_ms());
}

static void on_command(HWND dialog, int control, int)
{
    auto& view = dialog_record<FilmView>(dialog);
    switch (control) {
    case id_play:
        return vid_play(view);
    case id_film_stop:
        return vid_stop(view);
    case id_film_copy:
        return copy(dialog);
    case id_film_load:
        return load(dialog);
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

void vid_show_avi_frame_dialog(HWND owner)
{
    FilmView view;
    run_dialog(owner, "AVI_VIDEO", dialog_procedure<look, set_up, on_command>, &view);
}
