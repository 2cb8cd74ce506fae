#include "format_dialogs/format_selection_dialog.h"

#include <algorithm>

#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "doc/undo.h"
#include "format_dialogs/banner_dialog.h"
#include "format_dialogs/format_chooser.h"
#include "format_dialogs/format_search_dialog.h"
#include "format_dialogs/own_formats_dialog.h"
#include "strings_main.h"
#include "ui/controls/formats.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/main_window.h"
#include "ui/tree_items.h"

static constexpr int id_open = 1001, id_find_file = 1002, id_print = 1003, id_own = 1004, id_new_banner = 1005,
                     id_find_format = 999;

static constexpr ToolbarButton buttons[] = {
    {chooser_id::take, 0, 0},
    {},
    {id_open, 1, 1},
    {id_find_file, 2, 2},
    {},
    {id_print, 3, 3},
    {},
    {id_own, 4, 4},
    {id_new_banner, 5, 5},
    {},
    {id_find_format, 7, 6},
    {help_button, 6, 7},
    {movie_button, 6, 8},
};
static constexpr ToolbarButton buttons_for_sheet_only[] = {
    {chooser_id::take, 0, 0},
    {},
    {id_own, 4, 4},
    {id_new_banner, 5, 5},
    {},
    {id_find_format, 7, 6},
    {help_button, 6, 7},
    {movie_button, 6, 8},
};

static constexpr DialogLook look = {
    .title = txt::auswahl_formate_260, .help_page = "Formatauswahl.htm", .movie = "IM010101.SCM"};

namespace {
struct TreeChoice {
    FormatFilter filter;
    bool is_empty;
};

struct SelectionDialog {
    FormatChooser chooser;
    std::vector<TreeChoice> choices;  // the data of a tree item is its index
    int chosen_category = 0;
    UniqueImageList tree_images;
    int command_afterwards = 0;  // of the main menu
};

// ---- The tree of brands and types

HTREEITEM add_choice(SelectionDialog& record, HTREEITEM parent, const UiText& text, const FormatFilter& filter,
                     TreeImage image = TreeImage::page)
{
    const std::vector<FormatListItem>& items = record.chooser.list.items;
    record.choices.push_back({filter, std::none_of(items.begin(), items.end(), filter)});
    return doc_add_tree_item(GetDlgItem(record.chooser.dialog, id_format_tree), parent, text, image,
                             static_cast<LPARAM>(record.choices.size() - 1));
}

HTREEITEM add_folder(SelectionDialog& record, HTREEITEM parent, const UiText& text, const FormatFilter& filter)
{
    return add_choice(record, parent, text, filter, TreeImage::closed_folder);
}

HTREEITEM add_brands(SelectionDialog& record)
{
    static constexpr struct {
        char first, last;
        const char* text;
    } letters[] = {{'A', 'B', "A - B"}, {'C', 'F', "C - F"}, {'G', 'J', "G - J"},
                   {'K', 'N', "K - N"}, {'O', 'R', "O - R"}, {'S', 'Z', "S - Z"}};
    const auto all = [](const FormatListItem&) { return true; };
    const HTREEITEM root = add_folder(record, nullptr, txt::marken, all);
    for (const auto& range : letters) {
        const auto holds = [range](const std::string& brand) {
            return !brand.empty() && upper(brand[0]) >= range.first && upper(brand[0]) <= range.last;
        };
        const HTREEITEM folder = add_folder(record, root, range.text,
                                            [holds](const FormatListItem& item) { return holds(item.record.brand); });
        for (const char* brand : format_brands())
            if (holds(brand))
                add_choice(record, folder, brand, fmt_brand_filter(brand));
    }
    const HTREEITEM folder = add_folder(record, root, txt::alle_marken, all);
    for (const char* brand : format_brands())
        add_choice(record, folder, brand, fmt_brand_filter(brand));
    return root;
}

void add_type(SelectionDialog& record, HTREEITEM parent, const FormatType& type)
{
    const std::string name = trimmed(ui_string(type.text));  // typing its first letters in the tree leads there
    add_choice(record, parent, name, [&type](const FormatListItem& item) { return type.holds(item.record); });
}

void fill_tree(SelectionDialog& record)
{
    HWND tree = GetDlgItem(record.chooser.dialog, id_format_tree);
    record.tree_images = doc_make_tree_images(tree);
    const HTREEITEM brands = add_brands(record);
    const HTREEITEM all_types =
        add_folder(record, nullptr, txt::alle_typen, [](const FormatListItem&) { return true; });
    for (const FormatType& type : format_types())
        add_type(record, all_types, type);
    for (const FormatType& type : special_format_types())
        add_type(record, nullptr, type);
    add_choice(record, nullptr, txt::verlauf_4930, fmt_recent_filter());
    TreeView_Expand(tree, brands, TVE_EXPAND);
    TreeView_SelectItem(tree, brands);
}

// Brands of which there is no format are greyed.
LRESULT paint_tree_item(const SelectionDialog& record, NMTVCUSTOMDRAW& item)
{
    if (item.nmcd.dwDrawStage == CDDS_PREPAINT)
        return CDRF_NOTIFYITEMDRAW;
    const auto choice = static_cast<size_t>(item.nmcd.lItemlParam);
    const bool selected = item.nmcd.uItemState & CDIS_SELECTED;
    if (item.nmcd.dwDrawStage == CDDS_ITEMPREPAINT && !selected && choice < record.choices.size() &&
        record.choices[choice].is_empty)
        item.clrText = GetSysColor(COLOR_GRAYTEXT);
    return CDRF_DODEFAULT;
}

INT_PTR on_tree_notice(SelectionDialog& record, NMHDR& notice)
{
    switch (notice.code) {
    case TVN_ITEMEXPANDEDA:
        ui_show_folder_state(reinterpret_cast<const NMTREEVIEWA&>(notice));
        break;
    case TVN_SELCHANGEDA:
        record.chosen_category = static_cast<int>(reinterpret_cast<const NMTREEVIEWA&>(notice).itemNew.lParam);
        fmt_fill_format_list(record.chooser.list, record.choices[record.chosen_category].filter);
        fmt_preview_list_item(record.chooser, nullptr);
        break;
    case NM_CUSTOMDRAW:
        SetWindowLongPtrA(record.chooser.dialog, DWLP_MSGRESULT,
                          paint_tree_item(record, reinterpret_cast<NMTVCUSTOMDRAW&>(notice)));
        break;
    }
    return TRUE;
}

// ---- Messages

void set_up(SelectionDialog& record, HWND dialog)
{
    FormatChooser& chooser = record.chooser;
    chooser.toolbar =
        ui_add_toolbar(dialog, MAKEINTRESOURCEA(405),
                       chooser.sheet_only ? txt::uebernehmen_neu_oeffnen : txt::neu_oeffnen_suchen_drucken_eigene,
                       chooser.sheet_only ? std::span<const ToolbarButton>(buttons_for_sheet_only) : buttons);
    fmt_set_up_chooser(chooser, dialog);
    fill_tree(record);
    fmt_sort_list_as_before(chooser.list);
    fmt_select_in_list(chooser.list, g_open.document.format);
    SetFocus(chooser.list.window);
}

void end_and_run(SelectionDialog& record, int command)
{
    record.command_afterwards = command;
    EndDialog(record.chooser.dialog, IDOK);
}

// Dialogs above this one end it when something was chosen there.
void end_if(FormatChooser& chooser, bool chosen)
{
    if (!chosen)
        return;
    chooser.chosen = true;
    EndDialog(chooser.dialog, IDOK);
}

void list_formats_again(SelectionDialog& record)  // own ones may have been added or changed
{
    FormatListView& list = record.chooser.list;
    list.items = fmt_list_all_formats();
    fmt_fill_format_list(list, record.choices[record.chosen_category].filter);
    fmt_preview_list_item(record.chooser, nullptr);
    fmt_select_in_list(list, g_open.document.format);
}

INT_PTR on_command(SelectionDialog& record, int command)
{
    constexpr int open_file = 289, find_file = 161, print_stored = 258;
    FormatChooser& chooser = record.chooser;
    switch (command) {
    case IDOK:
        return fmt_take_marked(chooser) || fmt_take_candidate(chooser);
    case id_open:
        end_and_run(record, open_file);
        return TRUE;
    case id_find_file:
    case id_print:  // of labels on the chosen sheet
        if (fmt_take_candidate(chooser))
            end_and_run(record, command == id_print ? print_stored : find_file);
        return TRUE;
    case id_own:
        if (fmt_show_own_formats_dialog(chooser.dialog))
            end_if(chooser, true);
        else
            list_formats_again(record);
        return TRUE;
    case id_new_banner:
        end_if(chooser, fmt_show_banner_dialog(chooser.dialog));
        return TRUE;
    case id_find_format:
    case chooser_id::search:
        end_if(chooser, fmt_show_search_dialog(chooser.dialog, record.choices[record.chosen_category].filter,
                                               chooser.sheet_only));
        return TRUE;
    }
    return FALSE;
}

INT_PTR CALLBACK FormatSelectionProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    auto& record = dialog_record<SelectionDialog>(dialog);
    if (message == WM_INITDIALOG)
        return set_up(record, dialog), FALSE;
    if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lparam)->idFrom == id_format_tree)
        return on_tree_notice(record, *reinterpret_cast<NMHDR*>(lparam));
    if (auto done = fmt_chooser_message(record.chooser, message, wparam, lparam))
        return *done;
    return message == WM_COMMAND ? on_command(record, LOWORD(wparam)) : FALSE;
}
}  // namespace

static bool run(HWND owner, bool sheet_only)
{
    SelectionDialog record;
    record.chooser.sheet_only = sheet_only;
    const bool chosen = fmt_run_chooser(owner, "AUSW_AUFKLEBER", FormatSelectionProc, record.chooser, &record);
    if (record.command_afterwards)
        PostMessageA(g_hwnd_main, WM_COMMAND, record.command_afterwards, 0);
    return chosen;
}

bool fmt_show_selection_dialog(HWND owner) { return run(owner, false); }

std::optional<Document> fmt_choose_sheet(HWND owner)
{
    const UndoPause pause;
    const KeptDocument before;
    if (!run(owner, true))
        return std::nullopt;
    Document sheet = g_open.document;
    for (Elements* elements : doc_element_lists(sheet))  // of a template
        elements->clear();
    doc_put_back(before);
    return sheet;
}
