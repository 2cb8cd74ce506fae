#include "ui/number_fields.h"

#include <commctrl.h>

#include <algorithm>
#include <string>
#include <string_view>

#include "strings_main.h"
#include "ui/dialog_parts.h"

constexpr UINT_PTR number_subclass = 2;
constexpr char first_checked_code = 20;  // below are Backspace, Tab, Return, Ctrl+C

static LRESULT CALLBACK number_field(HWND field, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR,
                                     DWORD_PTR with_minus)
{
    if (message == WM_CHAR && wparam >= first_checked_code) {
        if (wparam == ',')
            wparam = '.';
        const bool fits = (wparam >= '0' && wparam <= '9') || wparam == '.' || (wparam == '-' && with_minus);
        if (!fits)
            return 0;
    }
    return DefSubclassProc(field, message, wparam, lparam);
}

// The up-down control of a field, if it has one.
static HWND arrows_of(HWND dialog, HWND field)
{
    HWND arrows = nullptr;
    while ((arrows = FindWindowExA(dialog, arrows, UPDOWN_CLASSA, nullptr)))
        if (reinterpret_cast<HWND>(SendMessageA(arrows, UDM_GETBUDDY, 0, 0)) == field)
            return arrows;
    return nullptr;
}

static void count_fraction(HWND arrows, int field, int by, const std::string& text, size_t places)
{
    int lowest = 0, highest = 0;
    SendMessageA(arrows, UDM_GETRANGE32, reinterpret_cast<WPARAM>(&lowest), reinterpret_cast<LPARAM>(&highest));
    const double next = decimal_value(text) + by;
    if (next >= lowest && next <= highest)
        ui_set_decimal(GetParent(arrows), field, next, static_cast<int>(places));
}

// The arrows themselves know whole numbers only, and would begin anew at 99.1.
static LRESULT CALLBACK on_arrows(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    const auto* notice = reinterpret_cast<const NMUPDOWN*>(lparam);
    if (message == WM_NOTIFY && notice->hdr.code == static_cast<UINT>(UDN_DELTAPOS)) {
        const HWND arrows = notice->hdr.hwndFrom;
        const int field = GetDlgCtrlID(reinterpret_cast<HWND>(SendMessageA(arrows, UDM_GETBUDDY, 0, 0)));
        const std::string text = ui_get_text(dialog, field);
        if (const size_t point = text.find('.'); point != std::string::npos) {
            count_fraction(arrows, field, notice->iDelta, text, text.size() - point - 1);
            return TRUE;
        }
    }
    return DefSubclassProc(dialog, message, wparam, lparam);
}

static void add_arrows(HWND dialog, HWND field, int lowest, int highest)
{
    SetWindowSubclass(dialog, on_arrows, number_subclass, 0);
    const DWORD style =
        WS_CHILD | WS_VISIBLE | UDS_ARROWKEYS | UDS_ALIGNRIGHT | UDS_NOTHOUSANDS | UDS_SETBUDDYINT | UDS_WRAP;
    HWND arrows = CreateWindowExA(0, UPDOWN_CLASSA, nullptr, style, 0, 0, 8, 8, dialog, nullptr, nullptr, nullptr);
    SendMessageA(arrows, UDM_SETBUDDY, reinterpret_cast<WPARAM>(field), 0);
    SendMessageA(arrows, UDM_SETRANGE32, lowest, highest);
}

void ui_attach_numeric_edit(HWND dialog, int control, const NumberField& kind)
{
    ui_detach_numeric_edit(dialog, control);
    HWND field = GetDlgItem(dialog, control);
    SendMessageA(field, EM_LIMITTEXT, kind.most_characters, 0);
    SetWindowSubclass(field, number_field, number_subclass, kind.with_minus);
    if (kind.with_arrows)
        add_arrows(dialog, field, kind.lowest, kind.highest);
}

void ui_detach_numeric_edit(HWND dialog, int control)
{
    HWND field = GetDlgItem(dialog, control);
    RemoveWindowSubclass(field, number_field, number_subclass);
    if (HWND arrows = arrows_of(dialog, field)) {
        SendMessageA(arrows, UDM_SETBUDDY, 0, 0);  // which gives the field its width back
        DestroyWindow(arrows);
    }
}

void ui_attach_number(HWND dialog, int control, int lowest, int highest, int value)
{
    const int digits = static_cast<int>(std::max(std::to_string(highest).size(), std::to_string(lowest).size()));
    ui_attach_numeric_edit(dialog, control, {digits, lowest < 0, true, lowest, highest});
    SetDlgItemInt(dialog, control, value, TRUE);
}

std::optional<int> ui_read_number(HWND dialog, int control, int lowest, int highest)
{
    BOOL is_number;
    const int number = static_cast<int>(GetDlgItemInt(dialog, control, &is_number, TRUE));
    if (is_number && number >= lowest && number <= highest)
        return number;
    const int fault = !is_number        ? txt::bitte_nur_zahlen_eingeben
                      : number < lowest ? txt::zahl_ist_zu_klein
                                        : txt::zahl_ist_zu_gross;
    ui_error(dialog, fault);
    ui_focus(dialog, control);
    return std::nullopt;
}

bool ui_check_digits(HWND owner, std::string_view text, size_t first_characters)
{
    const std::string_view checked = text.substr(0, first_characters);
    if (std::all_of(checked.begin(), checked.end(), [](char letter) { return letter >= '0' && letter <= '9'; }))
        return true;
    ui_error(owner, txt::bitte_nur_zahlen_eingeben);
    return false;
}

double ui_get_decimal(HWND dialog, int control) { return decimal_value(ui_get_text(dialog, control)); }

void ui_set_decimal(HWND dialog, int control, double value, int places)
{
    ui_set_text(dialog, control, decimal_text(value, places));
}
