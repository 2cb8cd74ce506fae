#include "doc/designs.h"

#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/controls/formats.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/tree_items.h"

std::string doc_name_after_template(const std::string& path, const char* extension)
{
    const std::string name = app_set_extension(path, extension);
    if (file_exists(name))
        return "";
    doc_note_file(name, {});  // a colleague may have begun with the same template
    return name;
}

static bool open_as_new(const std::string& path)
{
    if (!doc_load_file(path))
        return false;
    g_open.path = doc_name_after_template(path, ".ds");
    g_open.document.doc_kind = 1;
    doc_show_again();
    return true;
}

namespace {
struct Design {
    const char* name;
    const char* file;  // nullptr = the heading of those that follow
};

struct DesignDialog {
    const KeptDocument before;
    UniqueImageList tree_images;
    bool previewed = false, opened = false;
};
}  // namespace

static constexpr Design designs[] = {{"Schecks", nullptr},
                                     {"Scheck", "LW0103.dsx"},
                                     {"Orderscheck", "LW0104.dsx"},
                                     {"Scheckeinreichung", "LW0105.dsx"},
                                     {"Überweisungsauftrag", "LW0101.dsx"},
                                     {"Belege", nullptr},
                                     {"Quittung", "quittung.dsx"},
                                     {"Reisekostenabrechnung", "reisekos.dsx"},
                                     {"Buchungsbeleg", "buchungs.dsx"},
                                     {"Einnahmebeleg", "einnahme.dsx"},
                                     {"Ausgabebeleg", "ausgabeb.dsx"},
                                     {"Formulare", nullptr},
                                     {"Kurzmitteilung", "kurzmitt.dsx"},
                                     {"Bewirtungskosten", "bewirtun.dsx"}};

static constexpr DialogLook look = {.position_key = "DesignDialog",
                                    .title = txt::design_auswaehlen,
                                    .banner = txt::design,
                                    .help_page = "Vorhandenes_Design_wählen.htm",
                                    .movie = "IM010104.SCM"};

// The data of an item is its row in the table; headings and the root have none.
static void fill_tree(HWND tree)
{
    const HTREEITEM root = doc_add_tree_item(tree, nullptr, txt::formate, TreeImage::closed_folder, -1);
    HTREEITEM heading = root;
    for (int i = 0; i < static_cast<int>(std::size(designs)); ++i)
        if (designs[i].file)
            doc_add_tree_item(tree, heading, designs[i].name, TreeImage::page, i);
        else  // the last heading comes first
            heading = doc_add_tree_item(tree, root, designs[i].name, TreeImage::closed_folder, -1, TVI_FIRST);
    TreeView_Expand(tree, root, TVE_EXPAND);
}

static const Design* selected_design(HWND dialog)
{
    HWND tree = GetDlgItem(dialog, id_design_tree);
    const HTREEITEM item = TreeView_GetSelection(tree);
    const LPARAM row = item ? ui_tree_data(tree, item) : -1;
    return row >= 0 ? &designs[row] : nullptr;
}

static std::string path_of(const Design& design) { return join_path(folders.templates, design.file); }

static void preview(HWND dialog)
{
    if (!ui_is_checked(dialog, id_design_preview))
        return;
    const Document& open = g_open.document;
    Document shown = doc_new_on_format(open.format, open.doc_kind);  // nothing for a heading
    if (const Design* design = selected_design(dialog)) {
        const std::string path = path_of(*design);
        if (LabelFile file = doc_read_label_file(path, {.most_labels = 1})) {
            doc_complete_file(file, path);
            shown = std::move(file.document);
        }
    }
    doc_show(std::move(shown), "", false);
    dialog_record<DesignDialog>(dialog).previewed = true;
    SetFocus(GetDlgItem(dialog, id_design_tree));
}

static void open_selected(HWND dialog)
{
    const Design* design = selected_design(dialog);
    if (!design) {
        ui_message(dialog, txt::bitte_markieren_sie_eine_datei);
        return;
    }
    const std::string path = path_of(*design);
    if (!file_exists(path)) {
        ui_error(dialog, fill_in(txt::die_datei_prozent_s_ist_nicht, {path}));
        return;
    }
    if (open_as_new(path)) {
        dialog_record<DesignDialog>(dialog).opened = true;
        EndDialog(dialog, IDOK);
    }
}

static bool on_notice(HWND dialog, NMHDR& notice)
{
    if (notice.code == TVN_ITEMEXPANDEDA)
        ui_show_folder_state(reinterpret_cast<const NMTREEVIEWA&>(notice));
    else if (notice.code == TVN_SELCHANGEDA)
        preview(dialog);
    if (notice.code != NM_DBLCLK)
        return false;
    if (selected_design(dialog))
        PostMessageA(dialog, WM_COMMAND, id_design_open, 0);
    SetWindowLongPtrA(dialog, DWLP_MSGRESULT, TRUE);  // the first click has opened a heading, and it stays open
    return true;
}

static void set_up(HWND dialog)
{
    HWND tree = GetDlgItem(dialog, id_design_tree);
    dialog_record<DesignDialog>(dialog).tree_images = doc_make_tree_images(tree);
    fill_tree(tree);
}

static void on_command(HWND dialog, int control, int)
{
    switch (control) {
    case IDOK:  // the Enter key
    case id_design_open:
        return open_selected(dialog);
    case id_design_preview:
        return preview(dialog);
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

bool doc_show_design_dialog(HWND owner)
{
    DesignDialog record;
    run_dialog(owner, "VORLAGEAUSW", dialog_procedure<look, set_up, on_command, on_notice>, &record);
    if (record.previewed && !record.opened)
        doc_put_back(record.before);
    return record.opened;
}
