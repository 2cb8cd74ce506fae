#include "files/file_name_tool.h"

#include <algorithm>
#include <iterator>

#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/selecting.h"
#include "database/drag_list.h"
#include "doc/document_operations.h"
#include "geometry/element_size.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "picture/builtin_symbols.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/foreign_text.h"
#include "support/handles.h"
#include "support/paths.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "ui/choosers.h"
#include "ui/controls/files.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/list_rows.h"
#include "ui/main_window.h"
#include "ui/opening_list.h"

// ---- The column of names on the label

static const char* symbol_of(TreeImage image)
{
    return image == TreeImage::closed_folder ? "MappeZu" : image == TreeImage::open_folder ? "MappeAuf" : "Datei";
}

NameColumn file_make_name_column(const Scene& scene, const std::vector<ListedName>& names, bool with_pictures)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const Scene label = {scene.document, units};
    const RECT room = geo_get_room_for_new(scene.document, units);
    NameColumn column;
    int top = room.top + 1;
    const auto place = [&](ElementRecord& element, int left, int height) {
        element.left = room.left + left, element.top = top;
        element.bottom = top + height;
        geo_place_rotated(label, element);
    };
    for (auto next = names.begin(); next != names.end(); ++next) {
        const ListedName& name = *next;
        const bool is_folder = name.image != TreeImage::page;
        ElementRecord text = text_new_element(name.text.substr(0, max_text_length - 1));
        if (is_folder)
            text.set_font_weight(std::min(text.font_weight() + 400, 900));
        const int height = geo_get_element_size(label, text).cy;
        const int left = (with_pictures ? height : 1) + (is_folder ? 9 : 18);
        place(text, left, height);
        const Overhang out = geo_get_overhang(label, text);
        if (out.bottom > 0 || out.right > 0) {
            std::transform(next, names.end(), std::back_inserter(column.left_out),
                           [](const auto& n) { return n.text; });
            break;
        }
        column.elements.push_back(std::move(text));
        if (auto symbol = with_pictures ? pic_make_symbol(symbol_of(name.image), {}, height) : std::nullopt) {
            place(*symbol, is_folder ? 1 : 11, height);
            column.elements.push_back(*std::move(symbol));
        }
        top += height;
    }
    geo_leave_cut_corner(scene, column.elements);
    return column;
}

static void put_on_label(HWND dialog, const std::vector<ListedName>& names, bool with_pictures)
{
    NameColumn column = file_make_name_column(g_open.scene(), names, with_pictures);
    if (!column.elements.empty() && doc_has_room_for(static_cast<int>(column.elements.size()))) {
        g_document_events.leave_tool_mode();
        LabelChange change;
        Elements& elements = g_open.document.elements();
        Selection added;
        for (ElementRecord& element : column.elements) {
            added.push_back(static_cast<int>(elements.size()));
            elements.push_back(std::move(element));
        }
        const LOGFONTA font = g_text_font;  // not the bold one of a folder
        canvas_select(added);
        g_text_font = font;
        change.keep();
    }
    if (!column.left_out.empty())
        ui_error(dialog, ui_string(txt::diese_namen_haben_keinen_platz) + ui_list_names(column.left_out));
}

// ---- The window

constexpr DialogLook look = {
    .banner = txt::dateinamen_holen, .help_page = "Dateinamen_holen.htm", .movie = "IM040901.SCM"};

// What the user last looked at is shown again when he comes back.
static std::string folder, pattern = "*.*";
static UniqueImageList tree_images;

static std::string drive_entry(char letter) { return std::string("[-") + lower(letter) + "-]"; }

static bool names_folder(const std::string& row) { return row.starts_with('[') && row.ends_with(']'); }
static std::string without_brackets(const std::string& row) { return row.substr(1, row.size() - 2); }

// Files whose names have letters of other languages are listed by their short ones.
static std::string name_for_label(const std::string& listed, const std::string& path)
{
    WIN32_FIND_DATAW found = {};
    if (listed.find('~') != std::string::npos)
        UniqueFind(FindFirstFileW(wide_path(path).c_str(), &found));
    return *found.cFileName ? take_text(found.cFileName) : listed;
}

static ElementRecord element_of_row(int row)
{
    const std::string text = ui_row_text(GetDlgItem(g_modeless_dialog, id_name_tool_files), row),
                      name = names_folder(text) ? without_brackets(text) : text;
    return text_new_element(name_for_label(name, join_path(folder, name)));
}

// The drive of a folder, or what a server shares
static std::string root_of(const std::string& path)
{
    size_t end = path.find('\\');
    if (path.starts_with("\\\\"))
        end = path.find('\\', path.find('\\', 2) + 1);
    return with_backslash(path.substr(0, end));
}

static std::string folder_above()  // the root itself when there is none
{
    const std::string root = root_of(folder), above = app_get_folder(app_get_folder(with_backslash(folder)));
    return above.size() < root.size() ? root : above;
}

static void fill_name_list(HWND dialog)
{
    HWND list = GetDlgItem(dialog, id_name_tool_files);
    ui_clear_rows(list);
    for (const FolderEntry& entry : list_folder(folder, pattern))
        if (!entry.is_folder)
            ui_add_row(list, entry.name);
    if (folder_above() != with_backslash(folder))
        ui_add_row(list, "[..]");
    for (const FolderEntry& entry : list_folder(folder))
        if (entry.is_folder)
            ui_add_row(list, "[" + entry.name + "]");
    ui_set_text(dialog, id_name_tool_path, folder);
}

static void show_tree(HWND dialog)
{
    HWND tree = GetDlgItem(dialog, id_name_tool_tree);
    TreeView_DeleteAllItems(tree);
    doc_add_tree_item(tree, doc_add_tree_item(tree, nullptr, root_of(folder), TreeImage::closed_folder), "",
                      TreeImage::page);
}

static void select_drive(HWND dialog)
{
    ui_choose_row(GetDlgItem(dialog, id_drives), -1);  // on a server there is none
    SendDlgItemMessageA(dialog, id_drives, LB_SELECTSTRING, static_cast<WPARAM>(-1),
                        reinterpret_cast<LPARAM>(drive_entry(folder.front()).c_str()));
}

static void show_folder(HWND dialog, const std::string& shown)
{
    const bool has_other_root = !equal_ignoring_case(root_of(shown), root_of(folder));
    folder = shown;
    fill_name_list(dialog);
    select_drive(dialog);
    if (has_other_root)
        show_tree(dialog);
}

static void open_row(HWND dialog)
{
    HWND list = GetDlgItem(dialog, id_name_tool_files);
    const std::string text = ui_row_text(list, static_cast<int>(SendMessageA(list, LB_GETCARETINDEX, 0, 0)));
    if (text == "[..]")
        show_folder(dialog, folder_above());
    else if (names_folder(text) && !file_exists(join_path(folder, text)))
        show_folder(dialog, join_path(folder, without_brackets(text)));
    else
        ui_set_text(dialog, id_name_tool_path, join_path(folder, text));
}

static void change_drive(HWND dialog)
{
    const std::string drive = std::string(1, upper(ui_chosen_text(GetDlgItem(dialog, id_drives)).at(2))) + ":\\";
    if (folder_exists(drive))
        show_folder(dialog, drive);
    else
        select_drive(dialog);
}

// ---- The tree. Folders are read when they are opened; until then they have an empty child.

static std::string path_of_item(HWND tree, HTREEITEM item)
{
    const HTREEITEM parent = TreeView_GetParent(tree, item);
    return parent ? join_path(path_of_item(tree, parent), ui_tree_text(tree, item)) : ui_tree_text(tree, item);
}

static void fill_tree_folder(HWND tree, HTREEITEM item)
{
    while (const HTREEITEM child = TreeView_GetChild(tree, item))
        TreeView_DeleteItem(tree, child);
    const std::vector<FolderEntry> entries = list_folder(path_of_item(tree, item));
    for (const FolderEntry& entry : entries)
        if (entry.is_folder)
            doc_add_tree_item(tree, doc_add_tree_item(tree, item, entry.name, TreeImage::closed_folder), "",
                              TreeImage::page);
    for (const FolderEntry& entry : entries)
        if (!entry.is_folder)
            doc_add_tree_item(tree, item, entry.name, TreeImage::page);
}

static std::vector<ListedName> names_in_tree(HWND tree, bool only_checked)
{
    const TextIntake intake(tree);
    std::vector<ListedName> names;
    for (HTREEITEM item = TreeView_GetRoot(tree); item; item = TreeView_GetNextVisible(tree, item)) {
        TVITEMA asked = {};
        asked.mask = TVIF_HANDLE | TVIF_IMAGE;
        asked.hItem = item;
        SendMessageA(tree, TVM_GETITEMA, 0, reinterpret_cast<LPARAM>(&asked));
        if (!only_checked || TreeView_GetCheckState(tree, item) == 1)
            names.push_back({name_for_label(ui_tree_text(tree, item), path_of_item(tree, item)),
                             static_cast<TreeImage>(asked.iImage)});
    }
    return names;
}

// ---- The dialog

static void set_up(HWND dialog)
{
    HWND tree = GetDlgItem(dialog, id_name_tool_tree);
    SetWindowLongPtrA(tree, GWL_STYLE, GetWindowLongPtrA(tree, GWL_STYLE) | TVS_CHECKBOXES);
    tree_images = doc_make_tree_images(tree);
    SendDlgItemMessageA(dialog, id_pattern, EM_LIMITTEXT, 13, 0);
    for (int drive = 0; drive < 26; ++drive)
        if (GetLogicalDrives() & 1u << drive)
            ui_add_row(GetDlgItem(dialog, id_drives), drive_entry(static_cast<char>('A' + drive)));
    if (!folder_exists(folder))
        folder = folders.data;
    ui_set_text(dialog, id_pattern, pattern);
    fill_name_list(dialog);
    select_drive(dialog);
    show_tree(dialog);
    dbs_let_drag(GetDlgItem(dialog, id_name_tool_files), element_of_row);
    ui_let_enter_open(GetDlgItem(dialog, id_name_tool_files));
}

static void on_command(HWND dialog, int control, int notice)
{
    switch (control) {
    case id_name_tool_files:
        if (notice == LBN_DBLCLK)
            open_row(dialog);
        return;
    case id_drives:
        if (notice == LBN_SELCHANGE)
            change_drive(dialog);
        return;
    case id_pattern:
        if (notice == EN_CHANGE && GetWindowTextLengthA(GetDlgItem(dialog, id_pattern)) > 0) {
            pattern = ui_get_text(dialog, id_pattern);
            fill_name_list(dialog);
        }
        return;
    case id_name_tool_up:
        return show_folder(dialog, folder_above());
    case id_name_tool_choose_folder:
        if (const auto chosen = ui_choose_folder(dialog, folder))
            show_folder(dialog, *chosen);
        return;
    case id_put_checked:
    case id_put_all:
        return put_on_label(dialog, names_in_tree(GetDlgItem(dialog, id_name_tool_tree), control == id_put_checked),
                            ui_is_checked(dialog, id_with_pictures));
    case IDCANCEL:
        DestroyWindow(dialog);
    }
}

static bool on_notice(HWND, NMHDR& notice)
{
    const auto& tree = reinterpret_cast<const NMTREEVIEWA&>(notice);
    if (notice.code == TVN_ITEMEXPANDINGA && tree.action == TVE_EXPAND)
        fill_tree_folder(notice.hwndFrom, tree.itemNew.hItem);
    else if (notice.code == TVN_ITEMEXPANDEDA)
        ui_show_folder_state(tree);
    return false;
}

static INT_PTR CALLBACK FileNameDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_DESTROY)
        SetFocus(g_canvas.canvas);
    return dialog_procedure<look, set_up, on_command, on_notice>(dialog, message, wparam, lparam);
}

void file_show_file_name_tool(HWND owner)
{
    ui_open_modeless_dialog(owner, "GETFILENAME", FileNameDialogProc, "FileNameDialog");
}
