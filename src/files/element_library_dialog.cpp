#include <algorithm>

#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "files/element_library.h"
#include "files/label_preview.h"
#include "geometry/element_sets.h"
#include "geometry/orientation.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "ui/controls/catalogue.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/list_rows.h"
#include "ui/long_work.h"
#include "ui/questions.h"

constexpr int text_column = 45;  // of the list, in dialog units

constexpr DialogLook look = {.position_key = "ULibraryDialog",
                             .banner = txt::bibliothek,
                             .help_page = "Text_in_die_Bibliothek_kopieren.htm",
                             .movie = "IM041003.SCM"};

static bool with_preview = true;  // as long as the program runs

struct LibraryDialog {
    Elements stored = {};  // as the file has them, in the order of the list
    Elements drawn = {};   // the same with their pictures
    bool readable = false;
};

// ---- The list

static std::string line_of(const ElementRecord& element)
{
    const std::string name = ui_string(doc_kind_row(element.kind).name),
                      summary = element.has_picture() ? doc_content(element) : doc_summary(element);
    return summary == name ? name : name + ": \t" + summary;
}

// Each lies on a label of its own, so that the user can cancel between them.
static bool load_pictures(HWND dialog, Elements& elements)
{
    LongWork work(dialog, txt::bibliothek, txt::bibliothek_abgebrochen);
    Document document;
    document.labels.resize(std::max<size_t>(elements.size(), 1));
    for (size_t i = 0; i < elements.size(); ++i)
        document.labels[i].elements = {elements[i]};
    const Completion completion =
        complete_elements(document, cat_library_file(), [&](int done, int total) { return work.go_on(done, total); });
    for (size_t i = 0; i < elements.size(); ++i)
        elements[i] = document.labels[i].elements.at(0);
    return !completion.cancelled;
}

static void show_selected(HWND dialog);

// The path of a picture is longer than the list is wide.
static void fill_list(HWND dialog, const Elements& elements)
{
    HWND list = GetDlgItem(dialog, id_library_list);
    RECT column = {0, 0, text_column, 0};
    MapDialogRect(dialog, &column);
    const int tab = column.right, margin = 4;
    const WindowDc dc(list);
    const Selected font(dc, reinterpret_cast<HFONT>(SendMessageA(list, WM_GETFONT, 0, 0)));

    int widest = 0;
    ui_clear_rows(list);
    for (const ElementRecord& element : elements) {
        const std::string line = line_of(element);
        ui_add_row(list, line);
        const DWORD size = GetTabbedTextExtentA(dc, line.c_str(), static_cast<int>(line.size()), 1, &tab);
        widest = std::max<int>(widest, LOWORD(size) + margin);
    }
    SendMessageA(list, LB_SETHORIZONTALEXTENT, widest, 0);
}

static void show_library(HWND dialog)
{
    auto& state = dialog_record<LibraryDialog>(dialog);
    const std::optional<Elements> read = cat_read_element_library(cat_library_file());
    if (!read)
        ui_tell_load_error(dialog, cat_library_file());
    state.stored = state.drawn = read.value_or(Elements());
    state.readable = read && load_pictures(dialog, state.drawn);
    if (!state.readable)
        state.stored.clear(), state.drawn.clear();

    fill_list(dialog, state.stored);
    ui_focus(dialog, id_library_list);
    show_selected(dialog);
}

static Selection selected_rows(HWND dialog) { return ui_selected_rows(GetDlgItem(dialog, id_library_list)); }

static void select_whole_groups(HWND dialog)
{
    const Elements& elements = dialog_record<LibraryDialog>(dialog).stored;
    for (const int row : selected_rows(dialog))
        for (int other = 0; other < static_cast<int>(elements.size()); ++other)
            if (elements[row].has_state(state_grouped) && elements[other].has_state(state_grouped) &&
                elements[other].group_number == elements[row].group_number)
                SendDlgItemMessageA(dialog, id_library_list, LB_SETSEL, TRUE, other);
}

// ---- The preview is a label as large as its control.

static void show_selected(HWND dialog)
{
    const auto& state = dialog_record<LibraryDialog>(dialog);
    const Selection rows = selected_rows(dialog);
    ui_enable(dialog, id_library_add, state.readable && !g_open.selection.empty());
    ui_enable(dialog, id_library_delete, !rows.empty());
    ui_enable(dialog, id_library_take, !rows.empty());

    HWND control = GetDlgItem(dialog, id_library_preview);
    if (!with_preview || rows.empty())
        return file_show_preview(control, PreviewedFile());
    RECT area;
    GetClientRect(control, &area);
    Document label;
    label.format.columns = label.format.rows = 1;
    label.format.label_width = units_to_mm(width_of(area));
    label.format.label_height = units_to_mm(height_of(area));
    const View view = geo_unit_view(label);
    label.labels[0].elements = cat_fit_on_label({label, view}, geo_copy_elements(state.drawn, rows));
    file_show_preview(control, std::make_shared<const Document>(std::move(label)), 0);
}

// ---- The commands

static void add_selection(HWND dialog)
{
    const Elements added = cat_take_from_label(g_open.scene(), g_open.selection);
    canvas_select({});
    cat_add_to_library(cat_library_file(), added);
    show_library(dialog);
}

static void delete_selected(HWND dialog)
{
    const Elements& stored = dialog_record<LibraryDialog>(dialog).stored;
    Elements removed;
    std::vector<std::string> names;
    for (const int row : selected_rows(dialog)) {
        removed.push_back(stored[row]);
        names.push_back(doc_summary(stored[row]));
    }
    const std::string question = ui_string(txt::moechten_sie_wirklich_loeschen_11010) + "\n" + ui_list_names(names);
    if (!ui_may_be_lost(dialog, question, txt::bibliothek))  // colleagues have the same library
        return;
    cat_remove_from_library(cat_library_file(), removed);
    show_library(dialog);
}

static void put_on_label(HWND dialog)
{
    const Elements chosen = geo_copy_elements(dialog_record<LibraryDialog>(dialog).drawn, selected_rows(dialog));
    if (!doc_has_room_for(static_cast<int>(chosen.size())))
        return;
    const Elements fitted = cat_fit_on_label(g_open.scene(), chosen);
    canvas_insert_copies(fitted);
    ui_enable(dialog, id_library_add, dialog_record<LibraryDialog>(dialog).readable);
}

static void on_command(HWND dialog, int control, int notice)
{
    switch (control) {
    case id_library_list:
        if (notice != LBN_SELCHANGE)
            return;
        select_whole_groups(dialog);
        return show_selected(dialog);
    case id_library_with_preview:
        with_preview = ui_is_checked(dialog, id_library_with_preview);
        return show_selected(dialog);
    case id_library_add:
        return add_selection(dialog);
    case id_library_delete:
        return delete_selected(dialog);
    case id_library_take:
        return put_on_label(dialog);
    case IDOK:
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

static void set_up(HWND dialog)
{
    SendDlgItemMessageA(dialog, id_library_list, LB_SETTABSTOPS, 1, reinterpret_cast<LPARAM>(&text_column));
    ui_set_checked(dialog, id_library_with_preview, with_preview);
    show_library(dialog);
    if (IsWindowEnabled(GetDlgItem(dialog, id_library_add)))
        ui_focus(dialog, id_library_add);
}

void cat_open_element_library(HWND owner)
{
    LibraryDialog state;
    run_dialog(owner, "Library", dialog_procedure<look, set_up, on_command>, &state);
}
