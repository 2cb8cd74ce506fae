#include "barcode_dialogs/barcode_picker.h"

#include <algorithm>
#include <string>
#include <vector>

#include "barcode_dialogs/barcode_page.h"
#include "barcode_dialogs/series_sheet.h"
#include "kits/tabs/tabs.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/settings.h"
#include "ui/command_numbers.h"
#include "ui/controls/barcode.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

struct PickerTab {
    int command;
    std::string caption;
    const SymbologyRow* kind;  // none = PDF 417
};

static std::vector<PickerTab> make_tabs()
{
    std::vector<PickerTab> tabs = {{command_pdf417, " PDF 417", nullptr}};
    for (const SymbologyRow& row : bc_symbologies())
        if (row.help_page)
            tabs.push_back({row.command, std::string(" ") + row.name, &row});
    return tabs;
}
static const std::vector<PickerTab> tabs = make_tabs();

struct BarcodePicker {
    int tab;
    std::vector<BarcodePage> pages = std::vector<BarcodePage>(tabs.size());
    std::vector<HWND> windows = std::vector<HWND>(tabs.size());
};

static constexpr DialogLook look = {.position_key = "BarcodeDialog", .title = txt::barcode_32642};

static int first_tab(int command)
{
    const auto tab = std::ranges::find(tabs, command, &PickerTab::command);
    if (tab != tabs.end())
        return static_cast<int>(tab - tabs.begin());
    const int last = ini_read_int("Barcode", "default");
    return last > 0 && last < static_cast<int>(tabs.size()) ? last : 0;
}

static void create_pages(HWND dialog)
{
    auto& picker = dialog_record<BarcodePicker>(dialog);
    std::vector<const char*> captions;
    for (const PickerTab& tab : tabs)
        captions.push_back(tab.caption.c_str());
    HWND control = tabs_create(dialog, id_barcode_tabs, captions);
    const RECT area = tabs_page_area(control);
    for (size_t i = 0; i < tabs.size(); ++i) {
        BarcodePage& page = picker.pages[i];
        page.kind = tabs[i].kind;
        picker.windows[i] = page.kind ? open_dialog(control, "XBarc", BarcodeDialogProc, &page)
                                      : open_dialog(control, "XPDF417", Pdf417PageProc);
        SetWindowPos(picker.windows[i], HWND_TOP, area.left, area.top, width_of(area), height_of(area), 0);
    }
    tabs_activate(control, picker.tab);
}

static void on_command(HWND dialog, int control, int)
{
    const auto& picker = dialog_record<BarcodePicker>(dialog);
    if (control == IDOK)  // Enter in a field of the page
        SendMessageA(picker.windows[picker.tab], WM_COMMAND, IDOK, 0);
    else if (control == IDCANCEL)
        EndDialog(dialog, static_cast<int>(PickerResult::closed));
}

static INT_PTR CALLBACK BarcodeTabDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto& picker = dialog_record<BarcodePicker>(dialog);
    if (message == tab_left)
        ShowWindow(picker.windows[wparam], SW_HIDE);
    if (message == tab_activated) {
        picker.tab = static_cast<int>(wparam);
        ShowWindow(picker.windows[wparam], SW_SHOW);
        if (!tabs_have_focus(GetDlgItem(dialog, id_barcode_tabs)))  // else the arrow keys go on to the next tab
            ui_focus(picker.windows[wparam], id_text);
    }
    return dialog_procedure<look, create_pages, on_command>(dialog, message, wparam, lparam);
}

void bc_end_picker(HWND page, PickerResult result) { EndDialog(GetParent(GetParent(page)), static_cast<int>(result)); }

void bc_show_type_picker(HWND owner, int command)
{
    BarcodePicker picker = {.tab = first_tab(command)};
    const INT_PTR result = run_dialog(owner, "TABBARC", BarcodeTabDialogProc, &picker);
    ini_write("Barcode", "default", picker.tab);
    if (result == static_cast<int>(PickerResult::series_wanted))
        ser_show_series_sheet(owner, SeriesPage::barcode, picker.pages[picker.tab].of_series);
}
