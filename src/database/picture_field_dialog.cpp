#include "database/picture_field_dialog.h"

#include "doc/named_files.h"
#include "media/camera_dialog.h"
#include "paint/picture_editor.h"
#include "picture/picture_saving.h"
#include "picture_dialogs/picture_open_dialog.h"
#include "picture_dialogs/scan_dialog.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/controls/database.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr DialogLook look = {.position_key = "GetBildDialog",
                             .banner = txt::bild_aus_datenbank_einfuegen,
                             .help_page = "Datenbank_GetBild.htm",
                             .movie = "IM080402.SCM"};

struct PictureField {
    std::string path, table;  // beside which the picture may lie

    std::string file() const { return doc_find_file(path, table); }
};

static void show_path(HWND dialog, const std::string& path)
{
    auto& field = dialog_record<PictureField>(dialog);
    field.path = path;
    ui_set_text(dialog, id_picture_field_path, path);
    ui_enable(dialog, id_picture_field_edit, !field.file().empty());
}

static void choose_file(HWND dialog)
{
    if (const auto chosen = pic_choose_picture_file(dialog, "GetDBBild")) {
        show_path(dialog, chosen->path);
        ui_focus(dialog, IDOK);
    }
}

// The edited picture gets a file of its own: others may use the old one.
static void edit_picture(HWND dialog)
{
    app_open_picture_editor(dialog_record<PictureField>(dialog).file(), [dialog](const Dib& picture) {
        const auto path = pic_save_as_dialog(GetActiveWindow(), picture);
        if (path && IsWindow(dialog))
            show_path(dialog, *path);
        return path.has_value();
    });
}

static void set_up(HWND dialog) { show_path(dialog, std::string(dialog_record<PictureField>(dialog).path)); }

static void on_command(HWND dialog, int control, int)
{
    switch (control) {
    case id_picture_field_load:
        return choose_file(dialog);
    case id_video:
        if (const auto photo = vid_show_capture_dialog(dialog, PhotoFor::file))
            show_path(dialog, *photo);
        return;
    case id_picture_field_scan:
        if (const auto scanned = twain_show_scan_dialog(dialog, ScanFor::file))
            show_path(dialog, *scanned);
        return;
    case id_picture_field_edit:
        return edit_picture(dialog);
    case IDOK:
    case IDCANCEL:
        EndDialog(dialog, control);
    }
}

std::optional<std::string> dbs_show_picture_dialog(HWND owner, const std::string& path, const std::string& table)
{
    PictureField field = {path, table};
    const INT_PTR result = run_dialog(owner, "DB_GET_BILD", dialog_procedure<look, set_up, on_command>, &field);
    if (result != IDOK || field.path.empty())
        return std::nullopt;
    // Another one of its name can lie beside the table, as when that came with a label from elsewhere.
    return field.path == path ? path : doc_name_to_store(field.path, table);
}
