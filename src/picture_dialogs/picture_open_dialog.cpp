#include "picture_dialogs/picture_open_dialog.h"

#include "kits/imaging/picture_file.h"
#include "picture/color_fields.h"
#include "picture/color_sheet.h"
#include "picture/picture_loading.h"
#include "picture/picture_preview.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/controls/picture.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/file_dialog.h"

static std::string picture_filter()
{
    std::string all, kinds;
    for (const PictureFileKind& kind : readable_picture_kinds()) {
        all += (all.empty() ? "" : ";") + std::string(kind.patterns);
        kinds += std::string(kind.name) + "|" + kind.patterns + "|";
    }
    return "Alle Grafiken|" + all + "|" + kinds + "Alle Dateien (*.*)|*.*|";
}

constexpr DialogControl controls[] = {{id_picture_file_color, txt::farbe_auswaehlen_32235, "BT_PALETTE"}};
constexpr DialogLook look = {.position_key = "LoadBildDialog",
                             .help_page = "Grafik_aus_Datei.htm",
                             .movie = "IM040202.SCM",
                             .controls = controls};

struct PictureOpenDialog {
    bool with_preview = true;  // kept for the next time, as is the colour, while the program runs
    COLORREF transparent = RGB(255, 255, 255);
    bool is_transparent = false;  // this picture: the white of a photo after a logo is to stay
};
static PictureOpenDialog settings;

static void show_chosen(HWND page)
{
    const std::string path = ui_marked_file(page);
    const bool is_file = !path.empty();
    HWND preview = GetDlgItem(page, id_preview);
    if (settings.with_preview && is_file)
        pic_preview_file(preview, path);
    else
        pic_show_preview(preview, {});
    ui_enable(page, id_picture_file_info, is_file);
}

static void choose_color(HWND page)
{
    if (const auto color = color_show_color_sheet(GetParent(page), settings.transparent)) {
        settings.transparent = *color;
        settings.is_transparent = true;
        ui_set_checked(page, id_picture_file_transparent, true);
        color_show_swatch(page, id_picture_file_swatch, *color);
    }
}

static void pic_show_file_info(HWND owner, const std::string& path)
{
    const LoadedPicture picture = pic_load_file(path);
    if (picture.error == PictureError::cancelled)
        return;
    if (!picture) {
        ui_message(owner,
                   fill_in("Error %d obtaining information on the file %s",
                           {std::to_string(static_cast<int>(picture.error)), path}),
                   "ERROR");
        return;
    }
    ui_message(owner,
               fill_in(txt::dateiname_breite_hoehe_bitsperpixel_viewperspective,
                       {path, std::to_string(picture.dib.width()), std::to_string(picture.dib.height()),
                        std::to_string(picture.bits_per_pixel), "1", std::to_string(picture.file_size),
                        std::to_string(picture.dib.packed().size()), picture.compression}),
               "Informationen");
}

static void on_click(HWND page, int control)
{
    switch (control) {
    case id_picture_file_with_preview:
        settings.with_preview = ui_is_checked(page, control);
        return show_chosen(page);
    case id_picture_file_info:
        return pic_show_file_info(GetParent(page), ui_marked_file(page));
    case id_picture_file_transparent:
        settings.is_transparent = ui_is_checked(page, control);
        return;
    case id_picture_file_color:
        return choose_color(page);
    }
}

// The name may have been typed, so that no file is marked.
static INT_PTR refuse_other_files(HWND page, const OFNOTIFYW& notice)
{
    const std::string path = take_path(notice.lpOFN->lpstrFile);
    if (!pic_is_never_a_picture(path))
        return FALSE;
    ui_message(GetParent(page), ui_string(txt::fehler_beim_lesen_der_datei) + path);
    SetWindowLongPtrA(page, DWLP_MSGRESULT, TRUE);
    return TRUE;
}

static UINT_PTR CALLBACK picture_page(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (const auto result = dialog_look(page, look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG:
        ui_set_checked(page, id_picture_file_with_preview, settings.with_preview);
        color_show_swatch(page, id_picture_file_swatch, settings.transparent);
        show_chosen(page);
        return TRUE;
    case WM_COMMAND:
        return on_click(page, LOWORD(wparam)), TRUE;
    case WM_NOTIFY:
        switch (reinterpret_cast<NMHDR*>(lparam)->code) {
        case CDN_SELCHANGE:
            return show_chosen(page), TRUE;
        case CDN_FILEOK:
            return refuse_other_files(page, *reinterpret_cast<OFNOTIFYW*>(lparam));
        }
    }
    return FALSE;
}

std::optional<PictureChoice> pic_choose_picture_file(HWND owner, const char* purpose)
{
    settings.is_transparent = false;
    FileChoice choice;
    choice.title = ui_string(txt::bild_grafik_laden_importieren);
    choice.filter = picture_filter();
    choice.folder = folders.pictures, choice.last_folder = purpose;
    choice.filter_index = std::max(ini_read_int("Bild", "Index"), 1);
    choice.dialog = "LOAD_BILD_DLG32";
    choice.procedure = picture_page;
    const auto path = ui_choose_open_file(owner, choice);
    if (!path)
        return std::nullopt;
    ini_write("Bild", "Index", choice.filter_index);
    return PictureChoice{*path, settings.is_transparent ? std::optional(settings.transparent) : std::nullopt};
}
