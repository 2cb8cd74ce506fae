#include "files/template_export.h"

#include <algorithm>

#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "doc/linked_elements.h"
#include "doc/open_document.h"
#include "files/copy_files.h"
#include "files/file_manager.h"
#include "files/input_fields.h"
#include "files/sibling_programs.h"
#include "kits/table/table.h"
#include "strings_main.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/controls/exchange.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

static std::string template_path(const std::string& program_folder, const std::string& name)
{
    return join_path(join_path(program_folder, "ETool"), name + ".TV1");
}
static std::string folder_of_template(const std::string& program_folder, const std::string& name)
{
    return join_path(join_path(program_folder, "ETool\\SVerz"), name);
}

// Copies the pictures of a document to a folder; the document then names the copies. False: the user was told.
static bool copy_pictures(HWND owner, Document& document, bool as_sheet, const std::string& folder)
{
    const CopyScope scope = as_sheet ? CopyScope::sheet : CopyScope::label;
    const std::vector<std::string> missing = file_copy_referenced_files(document, scope, folder);
    if (!missing.empty())
        ui_error(owner, ui_string(txt::die_vorlage_wurde_nicht_exportiert) + ui_list_names(missing));
    return missing.empty();
}

// ---- Templates of the template program

// The folder of a new template. It is built beside the old one, whose pictures may be those of the new template; that
// then makes room, and comes back unless the new one is kept.
class TemplateFolder {
public:
    explicit TemplateFolder(const std::string& folder) : folder_(folder), old_(folder + "~alt"), new_(folder + "~neu")
    {
        delete_folder(old_);
        delete_folder(new_);
    }
    ~TemplateFolder()
    {
        delete_folder(kept_ ? old_ : new_);
        if (!kept_ && folder_exists(old_))
            MoveFileA(old_.c_str(), folder_.c_str());
    }
    TemplateFolder(const TemplateFolder&) = delete;
    TemplateFolder& operator=(const TemplateFolder&) = delete;

    std::string pictures() const { return join_path(new_, "INHALT"); }
    bool put_in_place()
    {
        if ((folder_exists(folder_) && !MoveFileA(folder_.c_str(), old_.c_str())) ||
            !MoveFileA(new_.c_str(), folder_.c_str()))
            return false;
        new_ = folder_;
        return true;
    }
    void keep() { kept_ = true; }

private:
    std::string folder_, old_, new_;  // where the template belongs, and where the old and the new one are now
    bool kept_ = false;
};

bool fill_write_template(HWND owner, const std::string& program_folder, const std::string& name, bool as_sheet)
{
    const WaitCursor wait;
    if (!is_plain_file_name(name)) {
        ui_message(owner, ui_string(txt::die_datei_kann_nicht_exportiert) + "\n" + name + ".TV1");
        return false;
    }
    const std::string path = template_path(program_folder, name), place = folder_of_template(program_folder, name);
    Document document = g_open.document;
    TemplateFolder folder(place);
    const std::string copies = folder.pictures();
    const bool has_folder = create_folders(copies);
    if (has_folder && !copy_pictures(owner, document, as_sheet, copies))
        return false;
    if (!has_folder || !folder.put_in_place()) {
        ui_error(owner, ui_string(txt::kann_ordner_nicht_erzeugen) + "\n" + place);
        return false;
    }
    for (const NamedFile& picture : doc_named_files(document))
        if (equal_ignoring_case(app_get_folder(*picture.path), copies))
            *picture.path = join_path(folder.pictures(), app_get_file_name(*picture.path));
    if (!doc_write_or_tell(owner, document, path, {!as_sheet}))
        return false;
    folder.keep();
    return true;
}

// ---- The two dialogs

struct TemplateExport {
    bool (*run)(HWND dialog, const TemplateExport& wanted);
    const DialogLook& look;
    std::string file = {};  // the template chosen; it is the open document
    bool as_sheet = false;
};

static void set_up(HWND dialog)
{
    HWND table = GetDlgItem(dialog, id_template);
    CKTBLShowTitles(table, 50, {txt::vorlage});
    CKTBLModifyRectAttr(table, {1, 1, 1, 1}, {.background = RGB(200, 210, 250)});
}

static bool export_to_program(HWND dialog, const TemplateExport& wanted)
{
    const std::string program_folder = xchg_template_folder(), name = file_stem(wanted.file);
    if (program_folder.empty() || !folder_exists(join_path(program_folder, "ETool\\SVerz"))) {
        ui_message(dialog, txt::die_vorlage_kann_nicht_exportiert);
        return false;
    }
    const bool is_there = folder_exists(folder_of_template(program_folder, name));
    if ((is_there && !ui_may_be_lost(dialog, txt::die_datei_wurde_schon_mal, txt::hinweis)) ||
        !fill_write_template(dialog, program_folder, name, wanted.as_sheet))
        return false;
    ini_write("Datei", "Name", name + ".TV1", template_program_ini());
    ini_write("Datei", "Path", template_path(program_folder, name), template_program_ini());
    ini_write("Datei", "Start", "1", template_program_ini());
    return true;
}

static bool export_to_folder(HWND dialog, const TemplateExport& wanted)
{
    const CopyScope scope = wanted.as_sheet ? CopyScope::sheet : CopyScope::label;
    if (!file_confirm_required_space(dialog, g_open.document, scope, wanted.file))
        return false;
    const auto folder = ui_choose_folder(dialog);
    if (!folder)
        return false;
    const std::string path = join_path(*folder, app_get_file_name(wanted.file));
    if (!ui_may_replace(dialog, path, txt::kopiere_datei))
        return false;
    const WaitCursor wait;
    Document document = g_open.document;
    return copy_pictures(dialog, document, wanted.as_sheet, *folder) &&
           doc_write_or_tell(dialog, document, path, {!wanted.as_sheet});
}

static void choose_template(HWND dialog)
{
    auto& wanted = dialog_record<TemplateExport>(dialog);
    const std::string file = file_open_manager(dialog, kind_label_template);
    if (file.empty())
        return;
    wanted.file = file;
    CKTBLSetText(GetDlgItem(dialog, id_template), 1, 2, file);
    ui_set_checked(dialog, id_as_sheet, g_open.sheet_view);
}

static void export_template(HWND dialog)
{
    auto& wanted = dialog_record<TemplateExport>(dialog);
    wanted.as_sheet = ui_is_checked(dialog, id_as_sheet);
    if (!fill_has_input_fields(g_open.document.elements()))
        ui_message(dialog, txt::bitte_waehlen_sie_eine_vorlage_mit);
    else if (wanted.file.empty())
        ui_message(dialog, txt::bitte_waehlen_sie_eine_vorlage_aus);
    else if (wanted.run(dialog, wanted))
        ui_message(dialog, txt::die_vorlage_wurde_erfolgreich);
}

static void on_command(HWND dialog, int control, int)
{
    switch (control) {
    case id_choose:
        return choose_template(dialog);
    case id_export:
        return export_template(dialog);
    case IDOK:
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

static bool is_series(const ElementRecord& element)
{
    return element.is_table_value() || element.is_edit_box() || ser_is_spread(element);
}

static void show_dialog(HWND owner, const char* dialog, TemplateExport wanted)
{
    if (std::ranges::any_of(g_open.document.elements(), is_series))
        ui_message(owner, txt::serien_werden_nicht_unterstuetzt);
    else
        run_dialog(owner, dialog, dialog_procedure<look_in<TemplateExport>, set_up, on_command>, &wanted);
}

void fill_show_export_dialog(HWND owner)
{
    static constexpr DialogLook look = {.title = txt::fuer_mervask_datei_exportieren,
                                        .banner = txt::vorlage_exportieren,
                                        .help_page = "mvx_export.htm",
                                        .movie = "IM1002.SCM"};
    show_dialog(owner, "MVX_EXPORT", {export_to_program, look});
}

void fill_show_export_external_dialog(HWND owner)
{
    static constexpr DialogLook look = {
        .banner = txt::vorlage_extern_speichern, .help_page = "mvx_export_extern.htm", .movie = "IM1006.SCM"};
    show_dialog(owner, "MVX_EXPORT_DISK", {export_to_folder, look});
}
