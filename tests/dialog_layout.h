#pragma once
// Finds what a user would call broken in an open dialog: controls that overlap or stick out, texts that are cut off,
// doubled mnemonics, fields that the Tab key does not reach.
//
// Controls that take turns at one place are told apart in the template: the last number of a control (its help id) is
// the face it belongs to. Those of different faces may overlap; those without one are always there.
//     EDITTEXT 305, 60, 20, 40, 14, ES_AUTOHSCROLL, 0, 1
#include <windows.h>
#include <commctrl.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace dialog_layout {

// What the window of a control does not tell: its template's name and the faces.
struct Template {
    std::string name;
    std::vector<std::pair<int, DWORD>> controls;  // id and face
};

class TemplateReader {
public:
    explicit TemplateReader(const void* data) : next_(static_cast<const BYTE*>(data)) {}

    template <class T>
    T value()
    {
        T value;
        memcpy(&value, next_, sizeof value);
        next_ += sizeof value;
        return value;
    }
    void skip(size_t size) { next_ += size; }
    void align() { next_ += -reinterpret_cast<UINT_PTR>(next_) & 3; }
    void skip_name()  // none, a number or a text
    {
        WORD letter = value<WORD>();
        if (letter == 0xFFFF)
            skip(2);
        else
            while (letter)
                letter = value<WORD>();
    }

private:
    const BYTE* next_;
};

inline Template read_template(std::string name, const void* data)
{
    Template result = {std::move(name), {}};
    TemplateReader reader(data);
    if (reader.value<DWORD>() != 0xFFFF0001)  // only DIALOGEX has faces
        return result;
    reader.skip(8);
    const DWORD style = reader.value<DWORD>();
    const int count = reader.value<WORD>();
    reader.skip(8);
    for (int i = 0; i < 3; ++i)  // menu, class, title
        reader.skip_name();
    if (style & DS_SETFONT) {
        reader.skip(6);
        reader.skip_name();
    }
    for (int i = 0; i < count; ++i) {
        reader.align();
        const DWORD face = reader.value<DWORD>();
        reader.skip(16);
        result.controls.emplace_back(reader.value<int>(), face);
        reader.skip_name();
        reader.skip_name();
        reader.skip(reader.value<WORD>());
    }
    return result;
}

inline const std::vector<Template>& templates()
{
    static const std::vector<Template> all = [] {
        std::vector<Template> found;
        auto add = [](HMODULE module, LPCSTR type, LPSTR name, LONG_PTR list) CALLBACK -> BOOL {
            const void* data = LockResource(LoadResource(module, FindResourceA(module, name, type)));
            const auto number = reinterpret_cast<UINT_PTR>(name);
            reinterpret_cast<std::vector<Template>*>(list)->push_back(
                read_template(IS_INTRESOURCE(name) ? "#" + std::to_string(number) : name, data));
            return TRUE;
        };
        EnumResourceNamesA(nullptr, RT_DIALOG, add, reinterpret_cast<LONG_PTR>(&found));
        return found;
    }();
    return all;
}

// Found by its controls: those of the template come first.
inline const Template* template_of(HWND dialog)
{
    std::vector<int> ids;
    for (HWND window = GetWindow(dialog, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT))
        ids.push_back(GetDlgCtrlID(window));
    for (const Template& candidate : templates())
        if (!candidate.controls.empty() && candidate.controls.size() <= ids.size() &&
            std::equal(candidate.controls.begin(), candidate.controls.end(), ids.begin(),
                       [](const auto& control, int id) { return control.first == id; }))
            return &candidate;
    return nullptr;
}

struct Control {
    HWND window;
    int id;
    DWORD face;
    LONG style;
    RECT area;  // in the dialog
    std::string kind, text;

    bool is(const char* window_class) const { return lstrcmpiA(kind.c_str(), window_class) == 0; }
    LONG button_type() const { return is("Button") ? style & BS_TYPEMASK : -1; }
    LONG static_type() const { return is("Static") ? style & SS_TYPEMASK : -1; }
    // Lines and boxes that stand around other controls.
    bool is_frame() const
    {
        return button_type() == BS_GROUPBOX || (static_type() >= SS_BLACKRECT && static_type() <= SS_WHITEFRAME) ||
               (static_type() >= SS_ETCHEDHORZ && static_type() <= SS_ETCHEDFRAME);
    }
    int width() const { return area.right - area.left; }
    int height() const { return area.bottom - area.top; }
};

inline std::string describe(const Control& control)
{
    const RECT& a = control.area;
    const std::string text = control.text.empty() ? "" : " \"" + control.text + "\"";
    return control.kind + " " + std::to_string(control.id) + text + " (" + std::to_string(a.left) + "," +
           std::to_string(a.top) + " " + std::to_string(control.width()) + "x" + std::to_string(control.height()) + ")";
}

inline std::vector<Control> controls_of(HWND dialog)
{
    std::vector<Control> controls;
    const Template* made_from = template_of(dialog);
    size_t index = 0;
    for (HWND window = GetWindow(dialog, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT), ++index) {
        const DWORD face = made_from && index < made_from->controls.size() ? made_from->controls[index].second : 0;
        Control control = {window,
                           GetDlgCtrlID(window),
                           face,
                           GetWindowLongA(window, GWL_STYLE),
                           {},
                           std::string(64, '\0'),
                           std::string(1024, '\0')};
        if (!(control.style & WS_VISIBLE))
            continue;
        GetWindowRect(window, &control.area);
        MapWindowPoints(nullptr, dialog, reinterpret_cast<POINT*>(&control.area), 2);
        control.kind.resize(GetClassNameA(window, control.kind.data(), 64));
        control.text.resize(GetWindowTextA(window, control.text.data(), 1024));
        if (!control.is(UPDOWN_CLASSA) && !control.is("#32770"))
            controls.push_back(control);
    }
    return controls;
}

// Room that the text needs in its control, in the control's font.
inline SIZE text_size(const Control& control, int width, bool wraps)
{
    HDC dc = GetDC(control.window);
    HGDIOBJ before = SelectObject(dc, reinterpret_cast<HGDIOBJ>(SendMessageA(control.window, WM_GETFONT, 0, 0)));
    RECT area = {0, 0, width, 0};
    const bool plain = control.is("Static") && (control.style & SS_NOPREFIX);
    DrawTextA(dc, control.text.c_str(), -1, &area,
              DT_CALCRECT | (wraps ? DT_WORDBREAK : DT_SINGLELINE) | (plain ? DT_NOPREFIX : 0));
    SelectObject(dc, before);
    ReleaseDC(control.window, dc);
    return {area.right, area.bottom};
}

inline void find_cut_text(const Control& control, std::vector<std::string>& faults)
{
    constexpr int check_mark_px = 16, button_border_px = 4;
    int width = control.width(), height = control.height();
    bool wraps = false;
    switch (control.button_type()) {
    case -1:
        if (control.static_type() < 0 || control.static_type() == SS_ICON || control.static_type() == SS_BITMAP ||
            control.static_type() == SS_OWNERDRAW || (control.style & SS_ELLIPSISMASK))  // which shortens its text
            return;
        wraps = control.static_type() <= SS_RIGHT;
        break;
    case BS_CHECKBOX:
    case BS_AUTOCHECKBOX:
    case BS_RADIOBUTTON:
    case BS_AUTORADIOBUTTON:
    case BS_3STATE:
    case BS_AUTO3STATE:
        width -= check_mark_px;
        wraps = control.style & BS_MULTILINE;
        break;
    case BS_GROUPBOX:
        width -= check_mark_px;
        break;
    case BS_OWNERDRAW:
        if (GetPropA(control.window, "picture"))
            return;
        wraps = true;
        [[fallthrough]];
    default:
        wraps = wraps || (control.style & BS_MULTILINE);
        width -= button_border_px;
        height -= button_border_px / 2;
    }
    const SIZE needed = text_size(control, width, wraps);
    if (!control.text.empty() && (needed.cx > width || needed.cy > height))
        faults.push_back("text cut off, needs " + std::to_string(needed.cx) + "x" + std::to_string(needed.cy) + " of " +
                         std::to_string(width) + "x" + std::to_string(height) + ": " + describe(control));
}

inline bool exclude_each_other(const Control& a, const Control& b) { return a.face && b.face && a.face != b.face; }

inline void find_overlap(const Control& a, const Control& b, std::vector<std::string>& faults)
{
    RECT common;
    if (exclude_each_other(a, b) || !IntersectRect(&common, &a.area, &b.area))
        return;
    const bool only_rounding = common.right - common.left <= 1 || common.bottom - common.top <= 1;
    const bool framed = (a.is_frame() && EqualRect(&common, &b.area)) || (b.is_frame() && EqualRect(&common, &a.area));
    if (!only_rounding && !framed)
        faults.push_back("overlap of " + std::to_string(common.right - common.left) + "x" +
                         std::to_string(common.bottom - common.top) + ": " + describe(a) + " and " + describe(b));
}

// The letter after a single "&", as a capital; 0 for none.
inline char mnemonic(const Control& control)
{
    const bool plain = control.is("Static") ? control.static_type() > SS_RIGHT || (control.style & SS_NOPREFIX)
                                            : !control.is("Button") || GetPropA(control.window, "picture");
    for (size_t i = 0; !plain && i + 1 < control.text.size(); ++i)
        if (control.text[i] == '&' && control.text[++i] != '&')
            return static_cast<char>(reinterpret_cast<UINT_PTR>(
                CharUpperA(reinterpret_cast<char*>(static_cast<UINT_PTR>(static_cast<BYTE>(control.text[i]))))));
    return 0;
}

inline bool takes_input(const Control& control)
{
    constexpr int banner = 555;  // only to look at, even where it is a button
    if (control.style & WS_DISABLED || control.button_type() == BS_GROUPBOX || control.id == banner)
        return false;
    if (control.is("Edit"))
        return !(control.style & ES_READONLY);
    for (const char* kind : {"Button", "ComboBox", "ListBox", "SysListView32", "SysTreeView32", "msctls_trackbar32"})
        if (control.is(kind))
            return true;
    return false;
}

// Buttons are reached with the arrow keys from a tab stop before them in their group, radio buttons from any.
inline void find_unreachable(const std::vector<Control>& controls, std::vector<std::string>& faults)
{
    auto is_radio = [](const Control& control) {
        return control.button_type() == BS_RADIOBUTTON || control.button_type() == BS_AUTORADIOBUTTON;
    };
    const bool radio_reached = std::any_of(controls.begin(), controls.end(), [&](const Control& control) {
        return is_radio(control) && (control.style & WS_TABSTOP);
    });
    bool group_reached = false;
    for (const Control& control : controls) {
        const bool is_tab_stop = control.style & WS_TABSTOP;
        group_reached = is_tab_stop || (group_reached && !(control.style & WS_GROUP));
        const bool by_arrows = is_radio(control) ? radio_reached : control.is("Button") && group_reached;
        if (takes_input(control) && !is_tab_stop && !by_arrows)
            faults.push_back("not reached by Tab (WS_TABSTOP is missing): " + describe(control));
        if (control.button_type() == BS_RADIOBUTTON)
            faults.push_back("not chosen by the arrow keys (BS_AUTORADIOBUTTON is): " + describe(control));
    }
}

inline std::vector<std::string> faults(HWND dialog)
{
    std::vector<std::string> faults;
    const std::vector<Control> controls = controls_of(dialog);
    RECT room;
    GetClientRect(dialog, &room);
    for (size_t i = 0; i < controls.size(); ++i) {
        const RECT& area = controls[i].area;
        if (area.left < 0 || area.top < 0 || area.right > room.right || area.bottom > room.bottom)
            faults.push_back("sticks out of " + std::to_string(room.right) + "x" + std::to_string(room.bottom) + ": " +
                             describe(controls[i]));
        find_cut_text(controls[i], faults);
        for (size_t k = i + 1; k < controls.size(); ++k) {
            find_overlap(controls[i], controls[k], faults);
            if (mnemonic(controls[i]) && mnemonic(controls[i]) == mnemonic(controls[k]) &&
                !exclude_each_other(controls[i], controls[k]))
                faults.push_back("same mnemonic: " + describe(controls[i]) + " and " + describe(controls[k]));
        }
    }
    find_unreachable(controls, faults);
    return faults;
}

}  // namespace dialog_layout
