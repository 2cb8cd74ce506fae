#include "files/file_manager.h"

#include <commctrl.h>

#include <algorithm>
#include <array>

#include "doc/label_file_kinds.h"
#include "doc/open_document.h"
#include "doc/replace_document.h"
#include "files/document_files.h"
#include "files/folder_tree.h"
#include "files/label_file_dialogs.h"
#include "files/label_folders.h"
#include "files/label_preview.h"
#include "files/result_list.h"
#include "files/save_selection.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "support/settings.h"
#include "support/shown_path.h"
#include "ui/controls/files.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/pictures.h"
#include "ui/property_sheet.h"

constexpr int longest_name = 200;

// Kept as long as the program runs
static HTREEITEM new_folder_place = TVI_SORT;
static bool with_preview = true;

struct FileManager {
    bool saves = false;
    UniqueImageList folder_pictures = ui_load_picture_list("TREEVIEW");
    std::string folder;     // the selected one, as "2025\\Akten"; empty = the data folder itself
    std::string elsewhere;  // the whole path of the one beside them in which the open document lies
    bool is_filling = false;
    std::array<ResultList, managed_kind_count> files;

    // What the sheet was left for
    int page = 0;
    std::string file;        // opened
    bool for_label = false;  // a label of that sheet is to be saved
    bool saved = false;
    bool other_dialog = false;  // the system's own serves instead

    std::string folder_path() const
    {
        return folder.empty() ? folders.data : is_absolute_path(folder) ? folder : join_path(folders.data, folder);
    }
};

static void close_sheet(HWND page) { PropSheet_PressButton(GetParent(page), PSBTN_CANCEL); }

// ---- Folders

static std::vector<FileListEntry> files_of_kind(const FileManager& manager, int kind)
{
    std::vector<const char*> extensions = {label_file_kinds[kind].extension};
    if (kind == kind_sheet && !manager.saves)  // a series of records has its own way to be saved
        extensions.push_back(label_file_kinds[kind_series].extension);
    if (kind == kind_label && !manager.saves)
        extensions.insert(extensions.end(), std::begin(old_label_files), std::end(old_label_files));
    std::vector<FileListEntry> files;
    for (const char* extension : extensions)
        std::ranges::move(file_names_in_folder(manager.folder_path(), extension), std::back_inserter(files));
    return files;
}

// Who looks for a label on one page sees that the folder has others.
static void show_counts(HWND page, const FileManager& manager)
{
    for (int kind = 0; kind < managed_kind_count; ++kind) {
        const size_t count = files_of_kind(manager, kind).size();
        std::string title = ui_string(label_file_kinds[kind].title) + (count ? ": " + std::to_string(count) : "");
        TCITEMA tab = {};
        tab.mask = TCIF_TEXT;
        tab.pszText = title.data();
        SendMessageA(PropSheet_GetTabControl(GetParent(page)), TCM_SETITEMA, kind, reinterpret_cast<LPARAM>(&tab));
    }
}

static void list_files(HWND page, int kind)
{
    auto& manager = dialog_record<FileManager>(page);
    file_show_results(manager.files[kind], files_of_kind(manager, kind));
    ui_set_text(page, id_manager_data_folder, shown_path(manager.folder_path()));
    if (!manager.saves) {
        file_show_preview(GetDlgItem(page, id_manager_preview), "");
        show_counts(page, manager);
    }
}

static void show_folders(HWND page, int kind)
{
    auto& manager = dialog_record<FileManager>(page);
    HWND tree = GetDlgItem(page, id_folders);
    manager.is_filling = true;
    file_fill_folder_tree(tree, manager.folder, manager.elsewhere, new_folder_place);
    manager.is_filling = false;
    manager.folder = file_selected_folder(tree);
    list_files(page, kind);
}

// Nobody needs to know on which page the labels of a folder are.
static int page_with_files(const FileManager& manager, int page)
{
    for (const int kind : {page, kind_label, kind_sheet, kind_label_template, kind_sheet_template})
        if (!files_of_kind(manager, kind).empty())
            return kind;
    return page;
}

static void on_folder_selected(HWND page, int kind)
{
    auto& manager = dialog_record<FileManager>(page);
    HWND tree = GetDlgItem(page, id_folders);
    if (manager.is_filling || !TreeView_GetSelection(tree))
        return;
    manager.folder = file_selected_folder(tree);
    if (!is_absolute_path(manager.folder)) {
        ini_write("Verwaltung", "Ordner", manager.folder);
        file_open_selected_folder(tree, new_folder_place);
    }
    list_files(page, kind);
    if (const int shown = manager.saves ? kind : page_with_files(manager, kind); shown != kind)
        PostMessageA(GetParent(page), PSM_SETCURSEL, shown, 0);  // once the click has ended
}

static void make_folder(HWND page, int kind)
{
    if (auto name = file_show_new_folder_dialog(page)) {
        dialog_record<FileManager>(page).folder = *name;
        ini_write("Verwaltung", "Ordner", *name);
        show_folders(page, kind);
        ui_focus(page, id_manager_name);
    }
}

// ---- Open

static bool file_open_selected(HWND page, int kind, bool for_label)
{
    auto& manager = dialog_record<FileManager>(page);
    const auto entry = file_only_selected(manager.files[kind]);
    if (!entry)
        return false;
    manager.file = entry->path();
    manager.for_label = for_label;
    return true;
}

static void file_preview_selected(HWND page, int kind)
{
    const std::vector<FileListEntry> selected = file_selected_results(dialog_record<FileManager>(page).files[kind]);
    file_show_preview(GetDlgItem(page, id_manager_preview),
                      with_preview && selected.size() == 1 ? selected.front().path() : "");
}

// ---- Save

static bool file_save_to_folder(HWND page, int kind)
{
    auto& manager = dialog_record<FileManager>(page);
    const std::string extension = label_file_kinds[kind].extension;
    const std::string name = file_typed_name(page, id_manager_name, extension);
    if (name.empty())
        return false;
    const std::string path = join_path(manager.folder_path(), name + extension);
    if (!file_may_be_written(page, path))
        return ui_focus(page, id_manager_name), false;  // the next letter begins another name
    manager.saved = file_save_document(path);
    return manager.saved;
}

static void save_labels_of_sheet(HWND page, int kind)
{
    auto& manager = dialog_record<FileManager>(page);
    if (file_save_selection(page, manager.folder_path(), ui_get_text(page, id_manager_name)))
        list_files(page, kind);
}

static void take_name_of_selected(HWND page, int kind)
{
    const std::vector<FileListEntry> selected = file_selected_results(dialog_record<FileManager>(page).files[kind]);
    if (selected.size() == 1)
        ui_set_text(page, id_manager_name, file_stem(selected.front().name));
}

// ---- Pages

static constexpr DialogLook open_look = {
    .position_key = "IODialogs", .help_page = "Datei_öffnen.htm", .movie = "IM0103.SCM"};
static constexpr DialogLook save_look = {
    .position_key = "IODialogs", .help_page = "Datei_speichern.htm", .movie = "IM0104.SCM"};

static void set_up_page(HWND page, int kind)
{
    auto& manager = dialog_record<FileManager>(page);
    const bool is_sheet = label_file_kinds[kind].is_sheet;
    TreeView_SetImageList(GetDlgItem(page, id_folders), manager.folder_pictures.get(), TVSIL_NORMAL);
    file_init_result_list(manager.files[kind], GetDlgItem(page, id_manager_files));
    if (manager.saves) {
        SendDlgItemMessageA(page, id_manager_name, EM_LIMITTEXT, longest_name, 0);
        ui_set_text(page, id_manager_name, file_stem(g_open.path));
        ui_show(page, id_save_selection, is_sheet);
        ui_enable(page, id_save_selection, g_open.sheet_view);
    } else {
        ui_show(page, id_open_for_label, is_sheet);
        ui_set_checked(page, id_manager_with_preview, with_preview);
        file_show_preview(GetDlgItem(page, id_manager_preview), "");
    }
}

static void activate_page(HWND page, int kind)
{
    auto& manager = dialog_record<FileManager>(page);
    manager.page = kind;
    show_folders(page, kind);
    file_select_result(manager.files[kind], app_get_file_name(g_open.path));
    sheet_focus(page, manager.saves ? id_manager_name : id_manager_files);  // the name can be typed at once
}

static void on_click(HWND page, int kind, int control)
{
    auto& manager = dialog_record<FileManager>(page);
    switch (control) {
    case id_manager_first:
    case id_manager_last:
    case id_sorted:
        new_folder_place = control == id_manager_first ? TVI_FIRST : control == id_manager_last ? TVI_LAST : TVI_SORT;
        return show_folders(page, kind);
    case id_new_folder:
        return make_folder(page, kind);
    case id_delete_folder:
        if (file_delete_selected_folder(page, manager.folder))
            show_folders(page, kind);
        return;
    case id_delete_file:
        if (const auto entry = file_only_selected(manager.files[kind]))
            if (file_delete_selected(page, *entry))
                list_files(page, kind);
        return;
    case id_manager_open:
    case id_open_for_label:
        if (file_open_selected(page, kind, control == id_open_for_label))
            close_sheet(page);
        return;
    case id_manager_with_preview:
        with_preview = ui_is_checked(page, id_manager_with_preview);
        return file_preview_selected(page, kind);
    case id_manager_save:
        if (file_save_to_folder(page, kind))
            close_sheet(page);
        return;
    case id_save_selection:
        return save_labels_of_sheet(page, kind);
    case id_other_dialog:
    case id_other_save_dialog:
        manager.other_dialog = true;
        return close_sheet(page);
    }
}

static void on_file_notice(HWND page, int kind, const NMHDR& notice)
{
    auto& manager = dialog_record<FileManager>(page);
    if (notice.code == LVN_COLUMNCLICK) {
        file_sort_results(manager.files[kind], reinterpret_cast<const NMLISTVIEW&>(notice).iSubItem);
    } else if (notice.code == LVN_ITEMCHANGED) {
        const auto& change = reinterpret_cast<const NMLISTVIEW&>(notice);
        if (!(change.uNewState & ~change.uOldState & LVIS_SELECTED))
            return;
        if (manager.saves)
            take_name_of_selected(page, kind);
        else
            file_preview_selected(page, kind);
    } else if (notice.code == NM_DBLCLK && !manager.saves) {
        on_click(page, kind, id_manager_open);
    }
}

// Enter ends the sheet as its main button does. All pages that were seen hear of it.
static INT_PTR on_enter(HWND page, int kind, const NMHDR& notice)
{
    auto& manager = dialog_record<FileManager>(page);
    const bool done = manager.page != kind ||
                      (manager.saves ? file_save_to_folder(page, kind) : file_open_selected(page, kind, false));
    return sheet_answer(page, notice, done);
}

static INT_PTR on_notice(HWND page, int kind, const NMHDR& notice)
{
    if (notice.code == PSN_SETACTIVE)
        activate_page(page, kind);
    else if (notice.code == PSN_APPLY)
        return on_enter(page, kind, notice);
    else if (notice.idFrom == id_folders && (notice.code == TVN_SELCHANGEDA || notice.code == TVN_SELCHANGEDW))
        on_folder_selected(page, kind);
    else if (notice.idFrom == id_manager_files)
        on_file_notice(page, kind, notice);
    return FALSE;
}

static INT_PTR VerwaltungPageProc(HWND page, int kind, UINT message, WPARAM wparam, LPARAM lparam)
{
    const bool saves = dialog_record<FileManager>(page).saves;
    if (auto done = dialog_look(page, saves ? save_look : open_look, message, wparam, lparam))
        return *done;
    switch (message) {
    case WM_INITDIALOG:
        set_up_page(page, kind);
        return TRUE;
    case WM_COMMAND:
        if (HIWORD(wparam) == BN_CLICKED)
            on_click(page, kind, LOWORD(wparam));
        return TRUE;
    case WM_NOTIFY:
        return on_notice(page, kind, *reinterpret_cast<NMHDR*>(lparam));
    }
    return FALSE;
}

template <int kind>
static INT_PTR CALLBACK page_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    return VerwaltungPageProc(page, kind, message, wparam, lparam);
}

static constexpr std::array<DLGPROC, managed_kind_count> page_procs = {page_proc<0>, page_proc<1>, page_proc<2>,
                                                                       page_proc<3>};

static int page_of(int kind)
{
    const bool has_page = kind < managed_kind_count;
    return has_page ? kind : label_file_kinds[kind].is_sheet ? kind_sheet : kind_label;
}

static void run_pages(HWND owner, FileManager& manager)
{
    std::array<SheetPage, managed_kind_count> pages;
    for (size_t kind = 0; kind < pages.size(); ++kind)
        pages[kind] = {manager.saves ? "VerwaltungSave" : "VerwaltungLoad", label_file_kinds[kind].title,
                       page_procs[kind]};
    run_sheet(owner, manager.saves ? txt::verwaltung_speichern : txt::verwaltung_oeffnen, pages, manager.page, false,
              &manager);
}

// ---- The data folder

static bool has_lasting_drive(const std::string& path)
{
    const UINT type = path.substr(1, 1) == ":" ? drive_type(path.substr(0, 2) + "\\") : DRIVE_UNKNOWN;
    return type != DRIVE_REMOVABLE && type != DRIVE_CDROM && type != DRIVE_RAMDISK;
}

// False: the system's own dialog has to serve.
static bool file_prepare_data_folder(HWND owner)
{
    if (!has_lasting_drive(folders.data) || !file_look_for_data_folder(owner))
        return false;
    create_folders(join_path(folders.data, ui_string(txt::aktenordner_2846)));
    return true;
}

// New designs begin in the folder that belongs to their kind of sheet, others where the user was last.
static std::string first_folder()
{
    const std::string last = ini_read("Verwaltung", "Ordner");
    const std::string group = std::to_string(g_open.document.format.group + 1);
    return g_open.path.empty() ? ini_read("Ordnernamen", group, last, "Ordnernamen.ini") : last;
}

// What was opened from anywhere goes back there, and not to a second file of its name; also when it was deleted since.
static void begin_where_document_lies(FileManager& manager)
{
    const std::string folder = file_home_of_document(), data = with_backslash(folders.data);
    if (folder.empty())
        return;
    if (lies_in(folder, data))
        manager.folder = app_get_folder(folder.substr(data.size()));
    else
        manager.folder = manager.elsewhere = folder;
}

std::string file_open_manager(HWND owner, int first_page)
{
    if (!file_prepare_data_folder(owner))
        return file_open_by_dialog(owner, true);
    FileManager manager;
    manager.folder = first_folder();
    manager.page = page_with_files(manager, page_of(first_page));
    do {
        manager.file.clear();
        run_pages(owner, manager);
        if (manager.other_dialog)
            return file_open_by_dialog(owner, true);
        if (manager.file.empty() || !doc_may_be_replaced(""))
            return "";
    } while (!file_load_document(manager.file));
    if (manager.for_label)
        file_save_manager(owner, kind_label);
    return manager.file;
}

bool file_save_manager(HWND owner, int first_page)
{
    const bool has_page = first_page < managed_kind_count;
    if (!has_page || !file_prepare_data_folder(owner))
        return file_save_by_dialog(owner, first_page);
    FileManager manager;
    manager.saves = true;
    manager.page = first_page;
    manager.folder = first_folder();
    begin_where_document_lies(manager);
    run_pages(owner, manager);
    return manager.other_dialog ? file_save_by_dialog(owner, manager.page) : manager.saved;
}
