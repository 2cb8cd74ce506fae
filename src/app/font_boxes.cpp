#include "app/font_boxes.h"

#include <commctrl.h>

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>
#include <vector>

#include "canvas/canvas_state.h"
#include "canvas/new_element.h"
#include "canvas/selected_elements.h"
#include "support/text.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "text_dialogs/text_changes.h"
#include "ui/dialog_parts.h"
#include "ui/frame_parts.h"
#include "ui/list_rows.h"
#include "ui/main_window.h"

static HWND font_box, size_box;
static constexpr int smallest_listed = 6, largest_listed = 400;

// What is being typed has the font of new texts.
static ElementRecord* typed_text()
{
    const auto index = canvas_typed_text();
    return index ? &g_open.document.elements()[*index] : nullptr;
}

static bool change_texts(const TextChange& change)  // selected, else being typed, else new ones
{
    return text_change_targets(g_canvas.canvas, [&](ElementRecord& element) {
        if (element.is_text())
            change(element);
    });
}

void tb_switch_bold()
{
    if (g_open.selection.empty() && !typed_text()) {
        MessageBeep(0);
        return;
    }
    const bool are_bold = text_common([](const ElementRecord& text) { return text.font_weight(); }) == FW_BOLD;
    change_texts([=](ElementRecord& text) { text.set_font_weight(are_bold ? FW_NORMAL : FW_BOLD); });
}

static void choose_face(const std::string& face)
{
    const auto charset = text_find_font(face);
    if (!charset)
        return text_tell_missing_font(g_canvas.canvas, face);
    if (!change_texts([&](ElementRecord& text) { text.set_face(face, *charset); }))
        return;
    lstrcpynA(g_text_font.lfFaceName, face.c_str(), sizeof g_text_font.lfFaceName);
    g_text_font.lfCharSet = *charset;
}

static void choose_size(const std::string& size)
{
    const int height = text_font_height(decimal_value(size));
    change_texts([=](ElementRecord& text) { text.set_letter_height(height); });
}

// Letters typed soon after each other are the beginning of one name, or a size.
static std::string typed;

static void apply_choice(HWND box)
{
    std::string choice = ui_chosen_text(box);
    if (choice.empty() && box == font_box)
        choice = typed;  // no name in the list begins so
    if (!choice.empty())
        box == font_box ? choose_face(choice) : choose_size(choice);
}

// Filling the long lists would hold up the start. So each has only what its box shows until the user reaches for it.
static bool is_listed(HWND box) { return SendMessageA(box, CB_GETCOUNT, 0, 0) > 1; }

static LRESULT find_entry(HWND box, UINT how, const std::string& text)
{
    return SendMessageA(box, how, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(text.c_str()));
}

static LRESULT add_entry(HWND box, const std::string& text)
{
    const LPARAM letters = reinterpret_cast<LPARAM>(text.c_str());
    if (box == font_box)
        return SendMessageA(box, CB_ADDSTRING, 0, letters);
    const int larger = static_cast<int>(std::ceil(decimal_value(text))) - smallest_listed;
    const int count = static_cast<int>(SendMessageA(box, CB_GETCOUNT, 0, 0));
    return SendMessageA(box, CB_INSERTSTRING, std::clamp(larger, 0, count), letters);
}

static void select_text(HWND box, const std::string& text)
{
    static std::string odd_size;  // such as 7,5: it stands in the list only while it is shown
    if (ui_chosen_text(box) == text)
        return;
    if (!is_listed(box))
        SendMessageA(box, CB_RESETCONTENT, 0, 0);
    else if (box == size_box && !odd_size.empty())
        SendMessageA(box, CB_DELETESTRING, find_entry(box, CB_FINDSTRINGEXACT, std::exchange(odd_size, "")), 0);
    LRESULT index = find_entry(box, CB_FINDSTRINGEXACT, text);
    if (index == CB_ERR) {
        if (box == size_box && is_listed(box))
            odd_size = text;
        index = add_entry(box, text);
    }
    SendMessageA(box, CB_SETCURSEL, index, 0);
    COMBOBOXINFO parts = {};
    parts.cbSize = sizeof parts;
    if (GetComboBoxInfo(box, &parts))
        InvalidateRect(parts.hwndList, nullptr, TRUE);  // it may be open, and moves its rows but not what marks one
}

static void find_typed(HWND box, char letter)
{
    constexpr LONG pause_ms = 1500;
    static LONG last_time;
    if (GetMessageTime() - last_time > pause_ms)
        typed.clear();
    last_time = GetMessageTime();
    if (letter != VK_BACK)
        typed += letter;
    else if (!typed.empty())
        typed.pop_back();
    if (typed.empty())
        return tb_show_selection_font();
    const double points = std::min<double>(decimal_value(typed), text_largest_points());
    if (box == size_box && points >= smallest_points)
        select_text(box, text_font_size(text_font_height(points)));
    else
        SendMessageA(box, CB_SETCURSEL, find_entry(box, CB_FINDSTRING, typed), 0);
}

// Keys and the wheel only look for a choice: Enter takes it, and whoever leaves otherwise leaves the text as it was.
static bool looking;

static LRESULT CALLBACK box_input(HWND box, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    if (message == WM_CHAR) {
        constexpr WPARAM ctrl_a = 1;
        if (wparam == ctrl_a)
            typed.clear();  // all is marked, and the next letter replaces it
        if (wparam >= ' ' || wparam == VK_BACK)
            find_typed(box, static_cast<char>(wparam));
        return 0;
    }
    if (message == WM_KEYDOWN && (wparam == VK_RETURN || wparam == VK_ESCAPE)) {
        if (wparam == VK_RETURN)
            apply_choice(box);
        SendMessageA(box, CB_SHOWDROPDOWN, FALSE, 0);
        SetFocus(g_canvas.canvas);
        return 0;
    }
    const bool before = std::exchange(looking, looking || message == WM_KEYDOWN || message == WM_MOUSEWHEEL);
    const LRESULT result = DefSubclassProc(box, message, wparam, lparam);
    looking = before;
    if (message == WM_KILLFOCUS) {
        typed.clear();
        tb_show_selection_font();
    }
    return result;
}

static void list_entries(HWND box, const std::vector<std::string>& entries)
{
    const std::string chosen = ui_chosen_text(box);
    SendMessageA(box, WM_SETREDRAW, FALSE, 0);
    ui_list_rows(box, entries);
    select_text(box, chosen);
    SendMessageA(box, WM_SETREDRAW, TRUE, 0);
}

void tb_fill_truetype_fonts()
{
    constexpr int list_width_px = 180;
    const std::set<std::string> faces = text_listed_fonts();
    list_entries(font_box, {faces.begin(), faces.end()});
    SendMessageA(font_box, CB_SETDROPPEDWIDTH, list_width_px, 0);
}

static void list_sizes()
{
    std::vector<std::string> sizes;
    for (int points = smallest_listed; points <= largest_listed; ++points)
        sizes.push_back(std::to_string(points));
    list_entries(size_box, sizes);
}

// A second click on the box closes its list. That is no choice: the user may be about to type one.
static bool is_under_pointer(HWND box)
{
    POINT pointer;
    RECT area;
    return GetCursorPos(&pointer) && GetWindowRect(box, &area) && PtInRect(&area, pointer);
}

// A list lifts the frame above its tool windows, also once more when it has closed and when its box is left.
static void CALLBACK show_tool_windows(HWND frame, UINT, UINT_PTR timer, DWORD)
{
    KillTimer(frame, timer);
    ui_show_owned_windows_in_front(frame);
}

// The toolbar is the parent of the boxes and hears of their choices.
static LRESULT CALLBACK box_choices(HWND toolbar, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    constexpr UINT_PTR closed_list_timer = 1;
    const HWND box = reinterpret_cast<HWND>(lparam);
    if (message == WM_COMMAND && (box == font_box || box == size_box) && box) {
        if (HIWORD(wparam) == CBN_SETFOCUS && !is_listed(box))
            box == font_box ? tb_fill_truetype_fonts() : list_sizes();
        if (HIWORD(wparam) == CBN_SELENDOK && !looking && !is_under_pointer(box)) {
            apply_choice(box);
            SetFocus(g_canvas.canvas);
        }
        if (HIWORD(wparam) == CBN_CLOSEUP || HIWORD(wparam) == CBN_KILLFOCUS)
            SetTimer(g_hwnd_main, closed_list_timer, 0, show_tool_windows);
        return 0;
    }
    return DefSubclassProc(toolbar, message, wparam, lparam);
}

static HWND create_box(HWND toolbar, int left, int width, DWORD style)
{
    constexpr int list_height_px = 300;
    const HWND box =
        CreateWindowExA(0, "COMBOBOX", "", WS_CHILD | WS_VISIBLE | WS_VSCROLL | CBS_DROPDOWNLIST | style, left, 1,
                        width, list_height_px, toolbar, nullptr, GetModuleHandleA(nullptr), nullptr);
    SendMessageA(box, WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)), 0);
    return box;
}

void tb_create_font_boxes(HWND toolbar)
{
    font_box = create_box(toolbar, 254, 107, CBS_SORT);
    size_box = create_box(toolbar, 362, 42, 0);
    select_text(font_box, "Arial");
    select_text(size_box, "8");
    for (HWND box : {font_box, size_box})
        SetWindowSubclass(box, box_input, 1, 0);
    SetWindowSubclass(toolbar, box_choices, 2, 0);
}

// Nothing where the selected texts differ
static void show_common(HWND box, const std::set<std::string>& texts)
{
    if (texts.size() == 1)
        select_text(box, *texts.begin());
    else
        SendMessageA(box, CB_SETCURSEL, static_cast<WPARAM>(-1), 0);
}

void tb_show_selection_font()
{
    std::vector<ElementRecord*> shown = canvas_selected_elements();
    if (ElementRecord* typed = typed_text(); typed && shown.empty())
        shown = {typed};
    std::set<std::string> faces, sizes;
    for (const ElementRecord* element : shown)
        if (element->is_text())
            faces.insert(element->face_name), sizes.insert(text_font_size(element->letter_height()));
    if (shown.empty())
        faces = {g_text_font.lfFaceName}, sizes = {text_font_size(g_text_font.lfHeight)};
    if (sizes.empty())
        return;
    if (faces.size() > 1 || *faces.begin() == ui_chosen_text(font_box) || text_find_font(*faces.begin()))
        show_common(font_box, faces);
    show_common(size_box, sizes);
}
