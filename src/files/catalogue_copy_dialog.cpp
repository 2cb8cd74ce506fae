#include "files/catalogue_copy_dialog.h"

#include "files/catalogue_fields.h"
#include "files/copy_files.h"
#include "kits/table/table.h"
#include "strings_main.h"
#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/controls/catalogue.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/questions.h"

constexpr DialogLook look = {
    .position_key = "KatalogExportDialog", .help_page = "katalog_export_extern.htm", .movie = "IM1002.SCM"};

static void set_up(HWND dialog)
{
    HWND table = GetDlgItem(dialog, id_catalogue);
    CKTBLShowTitles(table, 50, {ui_string(txt::katalog) + ":"});
    CKTBLModifyRectAttr(table, {1, 1, 1, 1}, {.background = RGB(200, 210, 250)});
}

static void copy_catalogue(HWND dialog, const std::string& path)
{
    if (path.empty()) {
        ui_message(dialog, txt::bitte_waehlen_sie_einen_katalog_aus);
        return;
    }
    const auto folder = ui_choose_folder(dialog);
    if (!folder)
        return;
    const std::string target = join_path(*folder, app_get_file_name(path));
    if (!ui_may_replace(dialog, target, txt::kopiere_datei))
        return;
    ui_message(dialog, file_copy_with_disk_retry(path, target)
                           ? ui_string(txt::katalog_wurde_kopiert_nach) + "\n" + target
                           : ui_string(txt::kann_katalog_nicht_kopieren) + "\n" + path);
}

static void on_command(HWND dialog, int control, int)
{
    auto& path = dialog_record<std::string>(dialog);
    switch (control) {
    case id_choose:
        path = cat_choose_catalogue_file(dialog, CatalogueFile::exists).value_or(path);
        return CKTBLSetText(GetDlgItem(dialog, id_catalogue), 1, 2, path);
    case id_copy_catalogue:
        return copy_catalogue(dialog, path);
    case IDOK:
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

void cat_show_copy_catalogue_dialog(HWND owner)
{
    std::string path;
    run_dialog(owner, "KATALOG_EXPORT_DISK", dialog_procedure<look, set_up, on_command>, &path);
}
