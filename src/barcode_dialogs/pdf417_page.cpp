#include "barcode_dialogs/barcode_maker.h"
#include "barcode_dialogs/barcode_page.h"
#include "canvas/selected_elements.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/controls/barcode.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"

static constexpr int least_rows = 3, most_rows = 90, most_columns = 30;

static constexpr DialogLook look = {
    .banner = txt::pdf417, .banner_control = id_barcode_banner, .help_page = "PDF_417.htm", .movie = "ID040801.SCM"};

static void fill_numbers(HWND page, int control, int first, int last, int chosen)
{
    const HWND list = GetDlgItem(page, control);
    ui_add_row(list, "Auto");
    for (int number = first; number <= last; ++number)
        ui_add_row(list, std::to_string(number));
    ui_choose_row(list, chosen == 0 ? 0 : chosen - first + 1);
}

static std::optional<int> selected_symbol()
{
    return canvas_selected_alone([](const ElementRecord& element) { return element.kind == ElementKind::pdf417; });
}

// The texts of the selected elements, one a line; those that do not fit any more are left out.
static std::string selected_texts()
{
    std::string all;
    for (const int index : g_open.selection) {
        const ElementRecord& element = g_open.document.elements()[index];
        if (element.kind == ElementKind::text && all.size() + element.text.size() + 2 < max_pdf417_length)
            all += element.text + "\r\n";
    }
    return all;
}

static void choose_source(HWND page, bool is_file)
{
    ui_set_checked(page, id_from_text, !is_file);
    ui_set_checked(page, id_pdf417_from_file, is_file);
    ui_enable(page, id_text, !is_file);
    ui_enable(page, id_file, is_file);
    ui_enable(page, id_pdf417_browse, is_file);
}

static void set_up(HWND page)
{
    Pdf417Request request = {.text = selected_texts()};
    if (const auto selected = selected_symbol())
        request = bc_pdf417_request_of(g_open.document.elements()[*selected]);
    SendDlgItemMessageA(page, id_text, EM_LIMITTEXT, max_pdf417_length - 1, 0);
    SendDlgItemMessageA(page, id_file, EM_LIMITTEXT, MAX_PATH - 1, 0);
    ui_set_text(page, request.is_file ? id_file : id_text, request.text);
    ui_set_checked(page, id_binary, request.binary);
    fill_numbers(page, id_rows, least_rows, most_rows, request.rows);
    fill_numbers(page, id_columns, 1, most_columns, request.columns);
    choose_source(page, request.is_file);
}

static void browse(HWND page)
{
    const std::string current = ui_get_text(page, id_file);
    FileChoice choice;
    choice.filter = "All Files (*.*)|*.*|";
    if (folder_exists(current)) {
        choice.folder = current;
    } else if (file_exists(current)) {
        choice.folder = app_get_folder(current);
        choice.name = app_get_file_name(current);
    }
    if (const auto path = ui_choose_open_file(page, choice))
        ui_set_text(page, id_file, *path);
}

static void make_symbol(HWND page)
{
    auto chosen = [=](int control) { return atoi(ui_get_text(page, control).c_str()); };  // "Auto" is 0
    const bool is_file = ui_is_checked(page, id_pdf417_from_file);
    const Pdf417Request request = {.text = ui_get_text(page, is_file ? id_file : id_text),
                                   .is_file = is_file,
                                   .rows = chosen(id_rows),
                                   .columns = chosen(id_columns),
                                   .binary = ui_is_checked(page, id_binary)};
    if (bc_make_pdf417_element(page, request, selected_symbol()))
        bc_end_picker(page, PickerResult::made);
}

static void on_command(HWND page, int control, int)
{
    switch (control) {
    case id_from_text:
    case id_pdf417_from_file:
        return choose_source(page, control == id_pdf417_from_file);
    case id_pdf417_browse:
        return browse(page);
    case IDOK:
        return make_symbol(page);
    case IDCANCEL:
        bc_end_picker(page, PickerResult::closed);
    }
}

INT_PTR CALLBACK Pdf417PageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    return dialog_procedure<look, set_up, on_command>(page, message, wparam, lparam);
}
