#include "ui/number_fields.h"

#include <commctrl.h>

#include <algorithm>
#include <charconv>
#include <string>

#include "strings_main.h"
#include "support/text.h"
#include "ui/dialog_parts.h"

constexpr UINT_PTR number_subclass = 2;

// A letter that goes into a number; none for others. Below the blank are Backspace, Ctrl+C, Ctrl+V and the like.
static WPARAM letter_of_number(WPARAM letter, bool with_minus)
{
    const bool fits = letter < ' ' || (letter >= '0' && letter <= '9') || (letter == '-' && with_minus);
    return fits ? letter : letter == '.' || letter == ',' ? ',' : 0;
}

static LRESULT CALLBACK number_field(HWND field, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR,
                                     DWORD_PTR with_minus)
{
    if (message == WM_CHAR && !(wparam = letter_of_number(wparam, with_minus)))
        return 0;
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

static void count_fraction(HWND arrows, HWND field, double next, size_t places)
{
    int lowest = 0, highest = 0;
    SendMessageA(arrows, UDM_GETRANGE32, reinterpret_cast<WPARAM>(&lowest), reinterpret_cast<LPARAM>(&highest));
    if (next >= lowest && next <= highest)
        SetWindowTextA(field, shown_decimal(next, static_cast<int>(places)).c_str());
}

// The arrows themselves know whole numbers only, and would begin anew at 99,1.
static LRESULT CALLBACK on_arrows(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    const auto* notice = reinterpret_cast<const NMUPDOWN*>(lparam);
    if (message == WM_NOTIFY && notice->hdr.code == static_cast<UINT>(UDN_DELTAPOS)) {
        const HWND arrows = notice->hdr.hwndFrom;
        const auto field = reinterpret_cast<HWND>(SendMessageA(arrows, UDM_GETBUDDY, 0, 0));
        const std::string text = ui_get_window_text(field);
        const size_t comma = text.find_first_of(",.");
        if (const auto number = typed_decimal(text); number && comma != std::string::npos) {
            count_fraction(arrows, field, *number + notice->iDelta, text.size() - comma - 1);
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
    // One more: a number that is too large is refused, not taken without its last digit.
    ui_attach_numeric_edit(dialog, control, {digits + 1, lowest < 0, true, lowest, highest});
    SetDlgItemInt(dialog, control, value, TRUE);
}

// Says what is wrong and goes back to the field
static std::nullopt_t refuse(HWND dialog, int control, int fault)
{
    ui_error(dialog, fault);
    ui_focus(dialog, control);
    return std::nullopt;
}

template <class Number>
static std::optional<Number> checked(HWND dialog, int control, std::optional<Number> number, Number lowest,
                                     Number highest)
{
    if (!number)
        return refuse(dialog, control, txt::bitte_nur_zahlen_eingeben);
    if (*number < lowest || *number > highest)
        return refuse(dialog, control, *number < lowest ? txt::zahl_ist_zu_klein : txt::zahl_ist_zu_gross);
    return number;
}

std::optional<int> ui_typed_number(HWND dialog, int control)
{
    const std::string text = trimmed(ui_get_text(dialog, control));
    int number = 0;
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    return fault == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::optional<int> ui_read_number(HWND dialog, int control, int lowest, int highest)
{
    return checked(dialog, control, ui_typed_number(dialog, control), lowest, highest);
}

// ---- Numbers with a comma

namespace {
struct KeptValue {
    std::string shown;
    double value;
};
}  // namespace
constexpr char kept_name[] = "KeptValue";

static LRESULT CALLBACK keeping_field(HWND field, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR subclass,
                                      DWORD_PTR)
{
    if (message == WM_NCDESTROY) {
        RemoveWindowSubclass(field, keeping_field, subclass);
        delete static_cast<KeptValue*>(RemovePropA(field, kept_name));
    }
    if (message == WM_CHAR && !(wparam = letter_of_number(wparam, true)))
        return 0;
    return DefSubclassProc(field, message, wparam, lparam);
}

static KeptValue* kept_value(HWND field) { return static_cast<KeptValue*>(GetPropA(field, kept_name)); }

void ui_set_decimal(HWND dialog, int control, double value, int most_places, double unit)
{
    HWND field = GetDlgItem(dialog, control);
    const std::string shown = shown_decimal(value / unit, most_places);
    if (KeptValue* kept = kept_value(field))
        *kept = {shown, value};
    else if (SetWindowSubclass(field, keeping_field, number_subclass, 0))
        SetPropA(field, kept_name, new KeptValue{shown, value});
    SetWindowTextA(field, shown.c_str());
}

std::optional<double> ui_typed_decimal(HWND dialog, int control, double unit)
{
    const std::string text = trimmed(ui_get_text(dialog, control));
    if (const KeptValue* kept = kept_value(GetDlgItem(dialog, control)); kept && kept->shown == text)
        return kept->value;
    const auto typed = typed_decimal(text);
    return typed ? std::optional(*typed * unit) : std::nullopt;
}

std::optional<double> ui_read_decimal(HWND dialog, int control, double lowest, double highest, double unit)
{
    return checked(dialog, control, ui_typed_decimal(dialog, control, unit), lowest, highest);
}
