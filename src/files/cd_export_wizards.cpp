#include "files/cd_export_wizards.h"

#include <vector>

#include "doc/label_file_kinds.h"
#include "doc/open_document.h"
#include "files/catalogue.h"
#include "files/catalogue_fields.h"
#include "files/copy_files.h"
#include "files/file_manager.h"
#include "files/sibling_programs.h"
#include "files/template_export.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/controls/exchange.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/progress_bar.h"
#include "ui/property_sheet.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

struct CdExport;

// What the exports of the two programs do not share
struct CdKind {
    DialogLook look;
    const char* program;
    const char* setup_folder;  // in the program folder: what installs it from the CD
    int nothing_chosen;
    std::string (*choose)(HWND page);                    // empty when the user cancelled
    bool (*may_use_folder)(HWND page, const CdExport&);  // asked before anything is written
    bool (*add_choice)(HWND page, const CdExport&);      // false: the user was told
};

struct CdExport {
    const CdKind& kind;
    std::string program_folder;
    std::string folder;       // for the CD
    std::string choice = {};  // the catalogue or the template
    bool as_sheet = false;

    std::string programs() const { return join_path(folder, "EXE"); }
};

// ---- Copying

// The program comes with all files of its name and with the libraries that it shares with this one.
static std::vector<std::string> program_files(const CdExport& cd)
{
    std::vector<std::string> names;
    for (const std::string& pattern : {file_stem(cd.kind.program) + "*", std::string("*.dll")})
        for (const FolderEntry& entry : list_folder(cd.program_folder, pattern))
            if (!entry.is_folder)
                names.push_back(entry.name);
    return names;
}

// Give what could not be copied, a line for each file.
static std::string copy_program(HWND page, const CdExport& cd)
{
    const std::vector<std::string> names = program_files(cd);
    const HWND progress = GetDlgItem(page, id_progress);
    std::string failed;
    ui_start_progress(progress, names.size());
    for (const std::string& name : names) {
        const std::string source = join_path(cd.program_folder, name);
        if (!file_copy_with_disk_retry(source, join_path(cd.programs(), name)))
            failed += "\n" + source;
        ui_step_progress(progress);
    }
    return failed;
}

static std::string copy_setup(const CdExport& cd)
{
    const std::string setup = join_path(folders.program, cd.kind.setup_folder);
    std::string failed;
    for (const char* name : {"Setup.exe", "Setup.ini", "AUTORUN.INF", "Zor.ICO", "N1.hlp"})
        if (const std::string source = join_path(setup, name);
            !file_copy_with_disk_retry(source, join_path(cd.folder, name)))
            failed += "\n" + source;
    return failed;
}

// The program itself must not be overwritten with what it is copied from.
static bool is_program_folder(const CdExport& cd)
{
    return contains_ignoring_case(with_backslash(cd.program_folder), with_backslash(cd.programs()));
}

static bool write_cd(HWND page)
{
    const auto& cd = dialog_record<CdExport>(page);
    if (is_program_folder(cd)) {
        ui_message(page, txt::in_diesem_ordner_ist_das);
        return false;
    }
    if (!cd.kind.may_use_folder(page, cd))
        return false;
    if (!create_folders(cd.programs())) {
        ui_error(page, ui_string(txt::kann_ordner_nicht_erzeugen) + "\n" + cd.programs());
        return false;
    }
    const WaitCursor wait;
    const std::string failed = copy_program(page, cd) + copy_setup(cd);
    if (!failed.empty())
        ui_error(page, ui_string(txt::kann_datei_nicht_kopieren) + failed);
    return cd.kind.add_choice(page, cd) && failed.empty();
}

// ---- The pages

static INT_PTR CALLBACK choose_page_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto& cd = dialog_record<CdExport>(page);
    if (auto done = dialog_look(page, cd.kind.look, message, wparam, lparam))
        return *done;
    if (message == WM_COMMAND && LOWORD(wparam) == id_choose) {
        if (const std::string choice = cd.kind.choose(page); !choice.empty())
            cd.choice = choice;
        return ui_set_text(page, id_choice, cd.choice), TRUE;
    }
    if (message != WM_NOTIFY)
        return FALSE;
    const auto& notice = *reinterpret_cast<NMHDR*>(lparam);
    if (notice.code == PSN_SETACTIVE) {
        ui_set_text(page, id_choice, cd.choice);
        wizard_offer(page, false, WizardStep::next);
        sheet_focus(page, id_choose);
    } else if (notice.code == PSN_WIZNEXT) {
        if (cd.choice.empty())
            ui_message(page, cd.kind.nothing_chosen);
        return sheet_answer(page, notice, !cd.choice.empty());
    }
    return FALSE;
}

static INT_PTR CALLBACK copy_page_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto& cd = dialog_record<CdExport>(page);
    if (auto done = dialog_look(page, cd.kind.look, message, wparam, lparam))
        return *done;
    if (message == WM_COMMAND && LOWORD(wparam) == id_cd_choose_folder) {
        cd.folder = ui_choose_folder(page, cd.folder).value_or(cd.folder);
        return ui_set_text(page, id_cd_folder, cd.folder), TRUE;
    }
    if (message != WM_NOTIFY)
        return FALSE;
    const auto& notice = *reinterpret_cast<NMHDR*>(lparam);
    if (notice.code == PSN_SETACTIVE) {
        ui_set_text(page, id_cd_folder, cd.folder);
        ui_set_checked(page, id_as_sheet, g_open.sheet_view);
        wizard_offer(page, true, WizardStep::next);
        sheet_focus(page, id_cd_choose_folder);
    } else if (notice.code == PSN_WIZNEXT) {
        cd.as_sheet = ui_is_checked(page, id_as_sheet);
        return sheet_answer(page, notice, write_cd(page));
    }
    return FALSE;
}

static INT_PTR CALLBACK done_page_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto& cd = dialog_record<CdExport>(page);
    if (auto done = dialog_look(page, cd.kind.look, message, wparam, lparam))
        return *done;
    if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lparam)->code == PSN_SETACTIVE) {
        ui_set_text(page, id_cd_folder, cd.folder);
        wizard_offer(page, true, WizardStep::finish);
        wizard_focus_next(page);
    }
    return FALSE;
}

// ---- Catalogue

static bool add_catalogue(HWND page, const CdExport& cd)
{
    const std::string folder = join_path(cd.programs(), "Katalog"),
                      target = join_path(folder, app_get_file_name(cd.choice));
    if (!create_folders(folder) || !file_copy_with_disk_retry(cd.choice, target)) {
        ui_error(page, ui_string(txt::kann_katalog_nicht_kopieren) + "\n" + cd.choice);
        return false;
    }
    ini_write("Katalog", "Name", target, catalogue_program_ini());
    return true;
}

void xchg_run_catalogue_export_wizard(HWND owner, const std::string& program_folder)
{
    static constexpr CdKind kind = {
        .look = {.position_key = "CdExportDialog",
                 .banner = txt::katalog_exportieren,
                 .help_page = "export_katalog.htm",
                 .movie = "IM11003.SCM"},
        .program = catalogue_program,
        .setup_folder = "Vesdrov",
        .nothing_chosen = txt::bitte_waehlen_sie_einen_katalog_aus,
        .choose = [](HWND page) { return cat_choose_catalogue_file(page, CatalogueFile::exists).value_or(""); },
        .may_use_folder = [](HWND, const CdExport&) { return true; },
        .add_choice = add_catalogue,
    };
    constexpr SheetPage pages[] = {{"#2101", txt::katalog_exportieren_32755, choose_page_proc},
                                   {"#2100", txt::katalog_exportieren_32757, copy_page_proc},
                                   {"#2102", txt::katalog_exportieren_32759, done_page_proc}};
    const std::string in_use = cat_catalogue_in_use();
    CdExport cd = {kind, program_folder, "C:\\Katalog", file_exists(in_use) ? in_use : ""};
    run_wizard(owner, txt::katalog_exportieren_32755, pages, 0, &cd);
}

// ---- Template

static std::string choose_template(HWND page) { return file_open_manager(page, kind_label_template); }

// Only what an earlier export has written is deleted.
static bool may_replace_export(HWND page, const CdExport& cd)
{
    if (!folder_exists(join_path(cd.programs(), "ETool")))
        return true;
    if (!ui_may_be_lost(page, txt::die_cd_version_wurde_schon, txt::hinweis))
        return false;
    const bool deleted = delete_folder(cd.programs());
    if (!deleted)
        ui_error(page, ui_string(txt::kann_ordner_nicht_erzeugen) + "\n" + cd.programs());
    return deleted;
}

static bool add_template(HWND page, const CdExport& cd)
{
    return fill_write_template(page, cd.programs(), file_stem(cd.choice), cd.as_sheet);
}

void xchg_run_template_export_wizard(HWND owner, const std::string& program_folder)
{
    static constexpr CdKind kind = {
        .look = {.position_key = "CdExportDialog",
                 .banner = txt::export_vorlage,
                 .help_page = "export_mervask.htm",
                 .movie = "IM1005.SCM"},
        .program = template_program,
        .setup_folder = "Vesmerv",
        .nothing_chosen = txt::bitte_waehlen_sie_eine_vorlage_aus,
        .choose = choose_template,
        .may_use_folder = may_replace_export,
        .add_choice = add_template,
    };
    constexpr SheetPage pages[] = {{"#2038", txt::vorlage_exportieren_32729, choose_page_proc},
                                   {"#2037", txt::vorlage_exportieren_32731, copy_page_proc},
                                   {"#2103", txt::vorlage_exportieren_32731, done_page_proc}};
    CdExport cd = {kind, program_folder, "C:\\Vorlage"};
    run_wizard(owner, txt::vorlage_exportieren_32729, pages, 0, &cd);
}
