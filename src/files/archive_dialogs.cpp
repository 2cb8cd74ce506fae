#include "files/archive_dialogs.h"

#include "doc/open_document.h"
#include "doc/replace_document.h"
#include "files/archive.h"
#include "files/document_files.h"
#include "kits/table/table.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/controls/exchange.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

constexpr int titles_px = 122;

constexpr DialogLook export_look = {
    .position_key = "TranzferDialog", .help_page = "VariableDialogbox_ALLExport.htm", .movie = "IM0118.SCM"};
constexpr DialogLook import_look = {
    .position_key = "TranzferDialog", .help_page = "VariableDialogbox_ALLImport.htm", .movie = "IM0117.SCM"};

// ---- Export

struct ExportDialog {
    const std::string& label_file;
    std::string archive = {};
};

static void choose_archive(HWND dialog)
{
    auto& [label_file, archive] = dialog_record<ExportDialog>(dialog);
    FileChoice choice;
    choice.title = ui_string(txt::exportdatei_32423);
    choice.filter = "Export Datei (*.zds)|*.zds|";
    choice.folder = app_get_folder(label_file), choice.last_folder = "EXPORT";
    choice.name = file_stem(archive.empty() ? label_file : archive);
    const auto path = ui_choose_save_file(dialog, choice);
    if (!path)
        return;
    archive = *path;
    CKTBLSetText(GetDlgItem(dialog, id_paths), 2, 2, archive);
    ui_focus(dialog, IDOK);
}

static void export_document(HWND dialog)
{
    const auto& [label_file, archive] = dialog_record<ExportDialog>(dialog);
    if (archive.empty())
        choose_archive(dialog);
    if (archive.empty())
        return;
    if (xchg_write_archive(
            dialog, g_open.document,
            {archive, label_file, ui_is_checked(dialog, id_with_fonts), GetDlgItem(dialog, id_progress)}))
        EndDialog(dialog, IDOK);
}

static void set_up_export(HWND dialog)
{
    HWND paths = GetDlgItem(dialog, id_paths);
    CKTBLShowTitles(paths, titles_px, {txt::zu_exportierende_datei, txt::exportdatei_32421});
    CKTBLSetText(paths, 1, 2, dialog_record<ExportDialog>(dialog).label_file);
    ui_focus(dialog, IDOK);
}

static void on_export_command(HWND dialog, int control, int)
{
    switch (control) {
    case id_choose_archive:
        return choose_archive(dialog);
    case IDOK:
        return export_document(dialog);
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

void xchg_show_export_dialog(HWND owner, const std::string& label_file)
{
    ExportDialog record = {label_file};
    run_dialog(owner, "ZipExport", dialog_procedure<export_look, set_up_export, on_export_command>, &record);
}

// ---- Import

struct ImportDialog {
    std::string archive, folder;
};

static void choose_folder(HWND dialog)
{
    auto& state = dialog_record<ImportDialog>(dialog);
    const auto folder = ui_choose_folder(dialog, state.folder.empty() ? folders.data : state.folder);
    if (!folder)
        return;
    state.folder = *folder;
    ini_write("Path", "IMPORTaus", state.folder);
    CKTBLSetText(GetDlgItem(dialog, id_paths), 2, 2, state.folder);
    ui_focus(dialog, IDOK);
}

static void import_archive(HWND dialog)
{
    const auto& state = dialog_record<ImportDialog>(dialog);
    if (state.folder.empty())
        choose_folder(dialog);
    if (state.folder.empty() || !doc_may_be_replaced(""))
        return;
    const auto label = xchg_read_archive(dialog, state.archive, state.folder, GetDlgItem(dialog, id_progress));
    if (label && file_load_document(*label))
        EndDialog(dialog, IDOK);
}

static void set_up_import(HWND dialog)
{
    const auto& [archive, folder] = dialog_record<ImportDialog>(dialog);
    HWND paths = GetDlgItem(dialog, id_paths);
    CKTBLShowTitles(paths, titles_px, {txt::zu_importierende_datei, txt::importverzeichnis});
    CKTBLSetText(paths, 1, 2, archive);
    CKTBLSetText(paths, 2, 2, folder);
    ui_focus(dialog, IDOK);
}

static void on_import_command(HWND dialog, int control, int)
{
    switch (control) {
    case id_archive_choose_folder:
        return choose_folder(dialog);
    case IDOK:
        return import_archive(dialog);
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

void xchg_import_archive(HWND owner, const std::string& archive)
{
    const std::string folder = ini_read("Path", "IMPORTaus");
    ImportDialog state = {archive, folder_exists(folder) ? folder : ""};
    run_dialog(owner, "ZipImport", dialog_procedure<import_look, set_up_import, on_import_command>, &state);
}

void xchg_show_import_dialog(HWND owner)
{
    FileChoice choice;
    choice.title = ui_string(txt::importdatei);
    choice.filter = "Import Datei (*.zds)|*.zds|";
    choice.folder = folders.data, choice.last_folder = "OPENIMPORT";
    if (const auto archive = ui_choose_open_file(owner, choice))
        xchg_import_archive(owner, *archive);
}
