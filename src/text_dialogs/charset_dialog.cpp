#include "text_dialogs/charset_dialog.h"

#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/text_input.h"
#include "geometry/new_element_fit.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "text/character_grid.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "text_dialogs/text_changes.h"
#include "ui/controls/text.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"

static constexpr DialogLook look = {.position_key = "ZeichensatzDialog",
                                    .title = txt::zeichensatz,
                                    .banner = txt::zeichensatz,
                                    .help_page = "Zeichensatz_und_Sonderzeichen.htm",
                                    .movie = "IM040103.SCM"};

struct CharacterTable {
    std::string face;
    UniqueFont font;
    char chosen = 0;
};

static void show_characters(HWND dialog, CharacterTable& table)
{
    constexpr int height_px = 20;
    LOGFONTA look = {};
    look.lfHeight = -height_px * 3 / 4;
    look.lfCharSet = text_find_font(table.face).value_or(DEFAULT_CHARSET);
    lstrcpynA(look.lfFaceName, table.face.c_str(), sizeof look.lfFaceName);
    UniqueFont font(CreateFontIndirectA(&look));
    for (int code = first_grid_code; code <= last_grid_code; ++code)
        SendMessageA(text_grid_button(dialog, code), WM_SETFONT, reinterpret_cast<WPARAM>(font.get()), TRUE);
    table.font = std::move(font);
}

static void set_up(HWND dialog)
{
    auto& table = dialog_record<CharacterTable>(dialog);
    text_add_character_grid(dialog, id_characters, BS_PUSHBUTTON);
    const HWND faces = GetDlgItem(dialog, id_face);
    ui_list_rows(faces, text_listed_fonts());
    if (!ui_choose_text(faces, table.face))
        ui_choose_row(faces, 0);
    table.face = ui_chosen_text(faces);
    show_characters(dialog, table);
    SetFocus(text_grid_button(dialog, first_grid_code));
}

static void on_command(HWND dialog, int control, int notice)
{
    auto& table = dialog_record<CharacterTable>(dialog);
    if (control == id_face && notice == CBN_SELCHANGE) {
        table.face = ui_chosen_text(GetDlgItem(dialog, id_face));
        show_characters(dialog, table);
    } else if (const auto code = text_code_of_button(control)) {
        table.chosen = static_cast<char>(*code);
        EndDialog(dialog, IDOK);
    } else if (control == IDOK || control == IDCANCEL) {
        EndDialog(dialog, IDCANCEL);
    }
}

std::optional<ChosenCharacter> text_choose_character(HWND owner, const std::string& face)
{
    CharacterTable table = {.face = face, .font = nullptr};
    if (run_dialog(owner, "CHARSET2", dialog_procedure<look, set_up, on_command>, &table) != IDOK)
        return std::nullopt;
    return ChosenCharacter{table.chosen, table.face};
}

static bool holds_symbols(const std::string& face) { return text_find_font(face) == SYMBOL_CHARSET; }

// A text has one font, which would make symbols of its words. So they stand beside it.
static void insert_symbol(const ChosenCharacter& symbol)
{
    ElementRecord text = text_new_element(std::string(1, symbol.code));
    text.set_face(symbol.face, SYMBOL_CHARSET);
    canvas_place_new_element(text);
    if (doc_fit_new_element(text))
        canvas_insert_element(std::move(text));
}

bool text_show_charset_dialog(HWND owner)
{
    if (!g_canvas.caret_shown)
        return false;
    const int index = g_open.current_element;
    const std::string face = g_open.document.elements()[index].face_name;
    const auto character = text_choose_character(owner, face);
    if (!character)
        return true;
    SetFocus(g_canvas.canvas);
    if (canvas_typed_text() && holds_symbols(character->face) && !holds_symbols(face)) {
        insert_symbol(*character);
        return true;
    }
    ElementRecord& text = g_open.document.elements()[index];
    LabelChange change;  // the character and its font are one step
    text.set_face(character->face, text_find_font(character->face).value_or(ANSI_CHARSET));
    text_take_font_of(text);
    canvas_type_character(character->code);
    change.keep();
    return true;
}
