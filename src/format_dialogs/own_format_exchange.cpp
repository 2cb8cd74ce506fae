#include "format_dialogs/own_format_exchange.h"

#include <algorithm>

#include "format_dialogs/format_list_view.h"
#include "formats/own_formats.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/controls/own_formats.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/file_errors.h"
#include "ui/list_rows.h"
#include "ui/questions.h"

static constexpr DialogLook export_look = {.position_key = "EigeneFormateDialog",
                                           .title = txt::export_formate,
                                           .banner = txt::eigene_formate_32440,
                                           .banner_control = id_exchange_banner,
                                           .help_page = "Eigenes_Format_exportieren.htm",
                                           .movie = "IDB01010310.SCM"};
static constexpr DialogLook import_look = {.position_key = "EigeneFormateDialog",
                                           .title = txt::import_formate,
                                           .banner = txt::eigene_formate_32440,
                                           .banner_control = id_exchange_banner,
                                           .help_page = "Eigene_Formate_importieren.htm",
                                           .movie = "IDB01010311.SCM"};

namespace {
struct ExchangeDialog {
    const DialogLook& look;
    bool (*save)(HWND dialog, ExchangeDialog& record, const OwnFormats& gathered);  // false: not done
    FormatListView offered, gathered;  // rows of the same formats, whose numbers count from 0
    std::vector<bool> is_gathered;
    int first_offered = 0;  // those before come from files that were open earlier
    bool is_saved = true;
};

void show_gathered(ExchangeDialog& record)
{
    ListView_SetItemState(record.gathered.window, -1, 0, LVIS_SELECTED);
    fmt_fill_format_list(record.gathered,
                         [&](const FormatListItem& item) { return record.is_gathered[item.record.number]; });
}

// What has been gathered stays when another file is opened.
void offer(ExchangeDialog& record, const OwnFormats& formats)
{
    std::vector<FormatListItem>& items = record.offered.items;
    record.first_offered = static_cast<int>(items.size());
    for (FormatRecord format : formats) {
        format.number = static_cast<uint16_t>(items.size());
        items.push_back(fmt_make_list_item(format, own_list_group));
    }
    record.gathered.items = items;
    record.is_gathered.resize(items.size());
    fmt_fill_format_list(record.offered,
                         [&](const FormatListItem& item) { return item.record.number >= record.first_offered; });
    show_gathered(record);
}

void gather_all(ExchangeDialog& record, bool gathered)
{
    for (size_t i = 0; i < record.is_gathered.size(); ++i)
        record.is_gathered[i] = gathered && static_cast<int>(i) >= record.first_offered;
    record.is_saved = false;
    show_gathered(record);
}

void gather_selected(HWND dialog, ExchangeDialog& record, const FormatListView& list, bool gathered)
{
    const std::vector<int> selected = ui_selected_rows(list.window);
    for (const int row : selected)
        record.is_gathered[list.rows[row]] = gathered;
    if (selected.empty() && !list.rows.empty())
        ui_message(dialog, txt::bitte_markieren_sie_ein_format);
    record.is_saved &= selected.empty();
    show_gathered(record);
}

FileChoice exchange_file(int title)
{
    return {.title = ui_string(title), .filter = "*.xlb|*.xlb|", .folder = "", .name = ""};
}

void open_file(HWND dialog, ExchangeDialog& record)
{
    FileChoice choice = exchange_file(txt::import_formate);
    // Of an old computer there may be nothing but a copy of its folders.
    choice.filter = "*.xlb|*.xlb;" + app_get_file_name(own_library_path()) + "|";
    const auto path = ui_choose_open_file(dialog, choice);
    if (!path)
        return;
    const auto formats = fmt_read_own_formats(*path);
    if (!formats)
        ui_tell_load_error(dialog, *path);
    else if (formats->empty())
        ui_error(dialog, ui_string(txt::diese_datei_enthaelt_keine_formate) + "\n" + *path);
    else
        offer(record, *formats);
}

bool save_exchange_file(HWND dialog, ExchangeDialog&, const OwnFormats& gathered)
{
    FileChoice choice = exchange_file(txt::export_formate);
    const auto path = ui_choose_save_file(dialog, choice);
    if (!path || fmt_write_own_formats(*path, gathered))
        return path.has_value();
    ui_tell_save_error(dialog, *path);
    return false;
}

// Those that the library has already are left out and stay gathered.
bool save_in_library(HWND dialog, ExchangeDialog& record, const OwnFormats& gathered)
{
    fmt_load_own_library();  // colleagues may have changed it
    const OwnFormats before = own_formats();
    if (!fmt_add_new_own_formats(gathered)) {
        ui_tell_save_error(dialog, own_library_path());
        return false;
    }
    std::vector<std::string> known;
    for (const FormatRecord& format : gathered) {
        record.is_gathered[format.number] =
            std::ranges::find(before, format.description, &FormatRecord::description) != before.end();
        if (record.is_gathered[format.number])
            known.push_back(format.description);
    }
    show_gathered(record);
    if (!known.empty())
        ui_message(dialog, ui_string(txt::formate_schon_vorhanden) + "\n" + ui_list_names(known));
    return true;
}

void save(HWND dialog, ExchangeDialog& record)
{
    OwnFormats gathered;
    for (const FormatListItem& item : record.gathered.items)
        if (record.is_gathered[item.record.number])
            gathered.push_back(item.record);
    record.is_saved |= record.save(dialog, record, gathered);
}

void close(HWND dialog, const ExchangeDialog& record)
{
    const bool has_any = std::ranges::find(record.is_gathered, true) != record.is_gathered.end();
    if (record.is_saved || !has_any || ui_may_drop_entries(dialog))
        EndDialog(dialog, IDCANCEL);
}

// All columns are seen at once. All formats are of one type: its picture is enough.
void set_up_list(HWND dialog, int control, FormatListView& list)
{
    constexpr int widths_px[] = {20, 46, 46, 92, 72, 86, 80, 148, 0, 0, 0};
    fmt_set_up_list(list, GetDlgItem(dialog, control));
    for (int i = 0; i < format_column_count; ++i)
        ListView_SetColumnWidth(list.window, i, widths_px[i]);
    LVCOLUMNA untitled = {};
    untitled.mask = LVCF_TEXT;
    untitled.pszText = const_cast<char*>("");
    SendMessageA(list.window, LVM_SETCOLUMNA, column_type, reinterpret_cast<LPARAM>(&untitled));
}

void set_up(HWND dialog, ExchangeDialog& record)
{
    set_up_list(dialog, id_offered, record.offered);
    set_up_list(dialog, id_gathered, record.gathered);
    offer(record, record.save == save_in_library ? OwnFormats() : own_formats());
}

INT_PTR on_command(HWND dialog, ExchangeDialog& record, int command)
{
    switch (command) {
    case id_exchange_add:
        gather_selected(dialog, record, record.offered, true);
        return TRUE;
    case id_add_all:
    case id_remove_all:
        gather_all(record, command == id_add_all);
        return TRUE;
    case id_exchange_remove:
        gather_selected(dialog, record, record.gathered, false);
        return TRUE;
    case id_exchange_open:
        open_file(dialog, record);
        return TRUE;
    case id_exchange_save:
        save(dialog, record);
        return TRUE;
    case IDCANCEL:
        close(dialog, record);
        return TRUE;
    }
    return FALSE;
}

INT_PTR CALLBACK OwnFormatExchangeProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto& record = dialog_record<ExchangeDialog>(dialog);
    if (auto done = dialog_look(dialog, record.look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG)
        return set_up(dialog, record), TRUE;
    if (message == WM_COMMAND)
        return on_command(dialog, record, LOWORD(wparam));
    if (message != WM_NOTIFY)
        return FALSE;

    NMHDR& notice = *reinterpret_cast<NMHDR*>(lparam);
    if (notice.idFrom != id_offered && notice.idFrom != id_gathered)
        return FALSE;
    FormatListView& list = notice.idFrom == id_offered ? record.offered : record.gathered;
    if (const auto answer = fmt_list_notify(list, notice)) {
        SetWindowLongPtrA(dialog, DWLP_MSGRESULT, *answer);
        return TRUE;
    }
    return FALSE;
}
}  // namespace

void fmt_show_own_format_export(HWND owner)
{
    ExchangeDialog record = {export_look, save_exchange_file, {}, {}, {}};
    run_dialog(owner, "Export", OwnFormatExchangeProc, &record);
}

void fmt_show_own_format_import(HWND owner)
{
    ExchangeDialog record = {import_look, save_in_library, {}, {}, {}};
    run_dialog(owner, "Import", OwnFormatExchangeProc, &record);
}
