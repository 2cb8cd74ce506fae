#include "text_dialogs/char_color_dialog.h"

#include <bitset>

#include "canvas/label_change.h"
#include "picture/color_sheet.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "text/char_color_presets.h"
#include "text/character_grid.h"
#include "text/text_metrics.h"
#include "text_dialogs/text_changes.h"
#include "ui/controls/text.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/list_rows.h"
#include "ui/name_dialog.h"
#include "ui/painted_button.h"
#include "ui/painting.h"
#include "ui/questions.h"

static constexpr DialogControl controls[] = {{id_char_color_apply, txt::hiermit_uebernehmen_sie_die_32447}};
static constexpr DialogLook look = {.position_key = "ZeichenfarbeDialog",
                                    .title = txt::zeichenfarbe,
                                    .help_page = "Zeichenfarbe.htm",
                                    .movie = "IM0616.SCM",
                                    .controls = controls};
static constexpr DialogLook save_look = {.position_key = "ZeichenfarbeNameDialog",
                                         .banner = txt::zeichenfarbe,
                                         .help_page = "VariableDialogbox___Zeichenfarbe_speichern.htm",
                                         .movie = "IM0616.SCM"};

struct CharColorDialog {
    CharColors colors;         // those of the first text
    std::bitset<256> entered;  // the others take over only these
    UniqueFont font;           // that of the selected text
};

bool text_can_have_char_colors(const ElementRecord& element) { return element.has_trait(trait_char_colors); }

static void draw_character(const DRAWITEMSTRUCT& item, int code, const CharColorDialog& record)
{
    const COLORREF color = record.colors[code];
    RECT area = ui_draw_button_face(item.hDC, item.hwndItem, item.itemState & ODS_SELECTED);
    const SavedDc saved(item.hDC);
    SelectObject(item.hDC, record.font.get());
    SetTextColor(item.hDC, color);
    SetBkMode(item.hDC, TRANSPARENT);
    const char character = static_cast<char>(code);
    DrawTextA(item.hDC, &character, 1, &area, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_NOCLIP);
    area = item.rcItem;
    InflateRect(&area, -1, -1);
    FrameRect(item.hDC, &area, UniqueBrush(CreateSolidBrush(color)).get());
    ui_draw_button_focus(item);
}

static void show_colors(HWND dialog) { RedrawWindow(dialog, nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN); }

static void list_presets(HWND dialog) { ui_list_rows(GetDlgItem(dialog, id_presets), text_list_char_colors()); }

static void set_up(HWND dialog)
{
    text_add_character_grid(dialog, id_characters, BS_OWNERDRAW);
    for (int code = first_grid_code; code <= last_grid_code; ++code)
        set_up_painted_button(text_grid_button(dialog, code));
    list_presets(dialog);
    ui_focus(dialog, GetDlgCtrlID(text_grid_button(dialog, 'A')));
}

static void load_chosen(HWND dialog, CharColorDialog& record)
{
    const std::string name = ui_chosen_text(GetDlgItem(dialog, id_presets));
    if (name.empty())
        return;
    if (const auto colors = text_load_char_colors(name)) {
        record.colors = *colors;
        record.entered.set();
    } else
        ui_tell_load_error(dialog, text_char_color_file(name));
    show_colors(dialog);
}

static void save_as(HWND dialog, const CharColorDialog& record)
{
    ui_ask_name(dialog, "CHAR_COL_SAVENAME", save_look, [&](HWND asking, const std::string& name) {
        if (!ui_may_replace(asking, text_char_color_file(name), txt::hinweis))
            return false;
        const bool done = text_save_char_colors(name, record.colors);
        if (!done)
            ui_tell_save_error(asking, text_char_color_file(name));
        return done;
    });
    list_presets(dialog);
}

// What the user has not changed keeps its colour in each text.
static void apply(const CharColorDialog& record)
{
    LabelChange change;
    for (const int index : g_open.selection)
        if (ElementRecord& element = g_open.document.elements()[index]; text_can_have_char_colors(element)) {
            CharColors colors = text_char_colors(element);
            for (size_t code = 0; code < colors.size(); ++code)
                if (record.entered[code])
                    colors[code] = record.colors[code];
            element.char_colors.set(colors);
            element.set_state(state_char_colors, true);
        }
    change.keep();
}

static void on_command(HWND dialog, int control, int notice)
{
    auto& record = dialog_record<CharColorDialog>(dialog);
    if (control == id_presets && notice == LBN_SELCHANGE)
        load_chosen(dialog, record);
    if (notice != BN_CLICKED)
        return;
    if (const auto code = text_code_of_button(control)) {
        if (const auto chosen = color_show_color_sheet(dialog, record.colors[*code]))
            record.colors[*code] = *chosen, record.entered.set(*code);
        ui_repaint(dialog, control);
    } else if (control == id_char_color_apply) {
        apply(record);
    } else if (control == id_char_color_save) {
        save_as(dialog, record);
    } else if (control == IDCANCEL) {
        EndDialog(dialog, IDCANCEL);
    }
}

static INT_PTR CALLBACK ZeichenfarbeDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_DRAWITEM)
        if (const auto& item = *reinterpret_cast<DRAWITEMSTRUCT*>(lparam);
            const auto code = text_code_of_button(static_cast<int>(item.CtlID))) {
            draw_character(item, *code, dialog_record<CharColorDialog>(dialog));
            return TRUE;
        }
    return dialog_procedure<look, set_up, on_command>(dialog, message, wparam, lparam);
}

void text_show_char_color_dialog(HWND owner)
{
    constexpr int letter_height_px = 20;
    const ElementRecord& first = g_open.document.elements()[g_open.selection.at(0)];
    const LOGFONTA font = text_element_font(first, letter_height_px);
    CharColorDialog record = {
        .colors = text_char_colors(first), .entered = {}, .font = UniqueFont(CreateFontIndirectA(&font))};
    LabelChange change;
    run_dialog(owner, "CHAR_Color", ZeichenfarbeDialogProc, &record);
    change.keep();
}
