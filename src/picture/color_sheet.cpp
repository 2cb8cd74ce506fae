#include "picture/color_sheet.h"

#include <commctrl.h>

#include <algorithm>
#include <cmath>

#include "picture/color_fields.h"
#include "picture/color_mix.h"
#include "strings_main.h"
#include "support/scrolling.h"
#include "ui/choosers.h"
#include "ui/controls/picture.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/number_fields.h"
#include "ui/property_sheet.h"

constexpr COLORREF button_colors[] = {RGB(255, 0, 0),     RGB(0, 255, 0),     RGB(0, 0, 255),
                                      RGB(0, 255, 255),   RGB(255, 255, 0),   RGB(255, 0, 255),
                                      RGB(194, 194, 194), RGB(255, 255, 255), RGB(0, 0, 0)};

constexpr DialogControl light_controls[] = {{id_system_colors, txt::farbe_auswaehlen_32235}};

// Both pages mix a colour from parts, each with a scroll bar and a field.
struct MixPage {
    DialogLook look;
    int parts, most;
    ColorParts (*parts_of)(COLORREF);
    COLORREF (*color_of)(const ColorParts&);
};
constexpr MixPage light_page = {{.position_key = "ColorDialog",
                                 .banner = txt::farbe_32959,
                                 .help_page = "Farbe_ändern.htm",
                                 .movie = "IM0601.SCM",
                                 .controls = light_controls},
                                3,
                                most_of_light,
                                light_of,
                                color_of_light};
constexpr MixPage ink_page = {
    {.position_key = "ColorDialog", .banner = txt::farbe_32959, .help_page = "Farbe_ändern.htm", .movie = "IM0601.SCM"},
    4,
    most_of_ink,
    ink_of,
    color_of_ink};

struct ColorSheet {
    std::optional<COLORREF> color;  // none until the user chooses one
    const std::function<void(COLORREF)>& show;
    ColorParts parts = {};  // as the page in front has them
};

// Parts are whole: 2,5 counts as 3.
static int typed_part(HWND page, int part)
{
    return static_cast<int>(std::lround(ui_typed_decimal(page, id_color_first_field + part).value_or(0)));
}

// An empty field counts as 0 and stays empty while the user types: a new text would take the caret to its start.
static void show_part(HWND page, int part, int value)
{
    SetScrollPos(GetDlgItem(page, id_first_bar + part), SB_CTL, value, TRUE);
    if (typed_part(page, part) != value)
        SetDlgItemInt(page, id_color_first_field + part, value, FALSE);
}

static void take_color(HWND page, COLORREF color)
{
    ColorSheet& sheet = dialog_record<ColorSheet>(page);
    sheet.color = color;
    color_show_swatch(page, id_swatch, color);
    if (sheet.show)
        sheet.show(color);
}

static void show_color(HWND page, const MixPage& kind, std::optional<COLORREF> color)
{
    ColorSheet& sheet = dialog_record<ColorSheet>(page);
    sheet.parts = color ? kind.parts_of(*color) : ColorParts();  // first: the fields tell of each change
    for (int part = 0; part < kind.parts && color; part++) {
        SetDlgItemInt(page, id_color_first_field + part, sheet.parts[part], FALSE);
        show_part(page, part, sheet.parts[part]);
    }
    color_show_swatch(page, id_swatch, color);
}

static void change_part(HWND page, const MixPage& kind, int part, int value)
{
    ColorSheet& sheet = dialog_record<ColorSheet>(page);
    value = std::clamp(value, 0, kind.most);
    if (sheet.color && sheet.parts[part] == value)
        return;
    sheet.parts[part] = value;
    show_part(page, part, value);
    take_color(page, kind.color_of(sheet.parts));
}

static void scroll(HWND page, const MixPage& kind, HWND bar, int code)
{
    constexpr int page_step = 16;
    change_part(page, kind, GetDlgCtrlID(bar) - id_first_bar, scrolled_position(bar, SB_CTL, code, 1, page_step));
}

static void read_field(HWND page, const MixPage& kind, int part)
{
    if (!dialog_record<ColorSheet>(page).color && ui_get_text(page, id_color_first_field + part).empty())
        return;
    const int typed = typed_part(page, part);
    change_part(page, kind, part, typed);
    if (typed > kind.most)
        SetDlgItemInt(page, id_color_first_field + part, kind.most, FALSE);
}

static void choose(HWND page, const MixPage& kind, COLORREF color)
{
    show_color(page, kind, color);
    take_color(page, color);
}

static void set_up(HWND page, const MixPage& kind)
{
    for (int part = 0; part < kind.parts; part++) {
        SetScrollRange(GetDlgItem(page, id_first_bar + part), SB_CTL, 0, kind.most, FALSE);
        ui_attach_numeric_edit(page, id_color_first_field + part, {.most_characters = 5});
    }
}

template <const MixPage& kind>
static INT_PTR CALLBACK mix_page(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    const int control = LOWORD(wparam), button = control - id_first_button, part = control - id_color_first_field;
    const bool is_color_button = button >= 0 && button < static_cast<int>(std::size(button_colors));
    if (message == WM_DRAWITEM && is_color_button)
        return color_draw_button(*reinterpret_cast<DRAWITEMSTRUCT*>(lparam), button_colors[button]), TRUE;
    if (const auto result = dialog_look(page, kind.look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG:
        return set_up(page, kind), TRUE;
    case WM_HSCROLL:
        return scroll(page, kind, reinterpret_cast<HWND>(lparam), control), TRUE;
    case WM_NOTIFY:
        if (reinterpret_cast<NMHDR*>(lparam)->code == PSN_SETACTIVE)
            show_color(page, kind, dialog_record<ColorSheet>(page).color);
        return FALSE;
    case WM_COMMAND:
        if (HIWORD(wparam) == EN_CHANGE && part >= 0 && part < kind.parts)
            read_field(page, kind, part);
        else if (HIWORD(wparam) == BN_CLICKED && is_color_button) {
            choose(page, kind, button_colors[button]);
            if (GetKeyState(VK_RETURN) < 0)  // the colour clicked before has the focus: Enter means OK
                PropSheet_PressButton(GetParent(page), PSBTN_OK);
        } else if (control == id_system_colors)
            if (const auto color = ui_choose_color(page, dialog_record<ColorSheet>(page).color.value_or(0)))
                choose(page, kind, *color);
        return FALSE;
    }
    return FALSE;
}

std::optional<COLORREF> color_show_color_sheet(HWND owner, std::optional<COLORREF> current,
                                               const std::function<void(COLORREF)>& show)
{
    constexpr SheetPage pages[] = {{"COLOR_RGB_DLG", 0, mix_page<light_page>},
                                   {"COLOR_CMYK_DLG", 0, mix_page<ink_page>}};
    ColorSheet sheet = {current, show};
    if (run_sheet(owner, txt::farbe_auswaehlen_32506, pages, 0, true, &sheet) > 0)
        return sheet.color;
    if (show && current && sheet.color != current)
        show(*current);
    return std::nullopt;
}
