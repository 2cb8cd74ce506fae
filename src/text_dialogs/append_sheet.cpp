#include "text_dialogs/append_sheet.h"

#include <commctrl.h>

#include "canvas/label_change.h"
#include "geometry/series_following.h"
#include "strings_main.h"
#include "text/ordinals.h"
#include "text_dialogs/text_changes.h"
#include "ui/controls/text.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/property_sheet.h"

struct AppendSheet {
    bool in_front = true;
    bool text_waits = false, ordinals_wait = true;  // for OK: chosen, but not taken over yet
};

static constexpr const char* sheet_position = "HinzuDialog";
static constexpr size_t most_letters = 511;

static void show_side(HWND page)
{
    const bool in_front = dialog_record<AppendSheet>(page).in_front;
    CheckRadioButton(page, id_in_front, id_behind, in_front ? id_in_front : id_behind);
}

static bool choose_side(HWND page, int control)
{
    if (control != id_in_front && control != id_behind)
        return false;
    dialog_record<AppendSheet>(page).in_front = control == id_in_front;
    return true;
}

// ---- A text

static bool text_append_to_selected_texts(HWND page)
{
    auto& sheet = dialog_record<AppendSheet>(page);
    const std::string added = ui_get_text(page, id_text);
    const bool done = added.empty() || text_change_targets(page, [&](ElementRecord& element) {
                          element.text =
                              (sheet.in_front ? added + element.text : element.text + added).substr(0, max_text_length);
                      });
    sheet.text_waits = !done;
    return done;
}

static void write_roman_numeral(HWND page)
{
    constexpr int largest = 9999;
    const auto number = ui_read_number(page, id_append_number, 1, largest);
    if (!number)
        return;
    const std::string numeral = text_roman_numeral(*number);
    ui_set_text(page, id_text, dialog_record<AppendSheet>(page).in_front ? numeral + " " : " " + numeral);
}

constexpr DialogControl text_controls[] = {{id_append_apply, txt::hiermit_uebernehmen_sie_die_32447}};
constexpr DialogLook text_look = {.position_key = sheet_position,
                                  .banner = txt::hinzufuegen_32989,
                                  .help_page = "Text_anfügen.htm",
                                  .movie = "IM040102.SCM",
                                  .controls = text_controls};

static void set_up_text_page(HWND page)
{
    SendDlgItemMessageA(page, id_text, EM_LIMITTEXT, most_letters, 0);
    ui_attach_numeric_edit(page, id_append_number,
                           {.most_characters = 5, .with_arrows = true, .lowest = 1, .highest = 9999});
}

static void on_text_command(HWND page, int control, int notice)
{
    if (control == id_text && notice == EN_CHANGE)
        dialog_record<AppendSheet>(page).text_waits = true;
    if (notice != BN_CLICKED || choose_side(page, control))
        return;
    if (control == id_to_roman)
        write_roman_numeral(page);
    else if (control == id_append_apply)
        text_append_to_selected_texts(page);
}

static bool on_text_notice(HWND page, NMHDR& notice)
{
    if (notice.code == PSN_SETACTIVE)
        show_side(page);
    return notice.code == PSN_APPLY &&
           sheet_answer(page, notice,
                        !dialog_record<AppendSheet>(page).text_waits || text_append_to_selected_texts(page));
}

// ---- Ordinals

static bool text_number_selected_texts(HWND page)
{
    int checked = id_first_style;
    while (checked < id_last_style && !ui_is_checked(page, checked))
        ++checked;
    const auto style = static_cast<OrdinalStyle>(checked - id_first_style);
    auto& sheet = dialog_record<AppendSheet>(page);
    const int count = static_cast<int>(g_open.selection.size());
    int place = 0;
    const bool done = text_change_targets(page, [&](ElementRecord& element) {
        element.text =
            text_with_ordinal(element.text, style, place++, count, sheet.in_front).substr(0, max_text_length);
    });
    sheet.ordinals_wait = !done;
    return done;
}

constexpr DialogControl ordinals_controls[] = {{id_append_apply, txt::hiermit_uebernehmen_sie_die_32447}};
constexpr DialogLook ordinals_look = {.position_key = sheet_position,
                                      .banner = txt::ordnungszahlen,
                                      .help_page = "Ordnungszahlen_vor_den_Text.htm",
                                      .movie = "IM040102.SCM",
                                      .controls = ordinals_controls};

static void set_up_ordinals_page(HWND page) { CheckRadioButton(page, id_first_style, id_last_style, id_first_style); }

static void on_ordinals_command(HWND page, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    if (choose_side(page, control) || (control >= id_first_style && control <= id_last_style))
        dialog_record<AppendSheet>(page).ordinals_wait = true;
    else if (control == id_append_apply)
        text_number_selected_texts(page);
}

static bool on_ordinals_notice(HWND page, NMHDR& notice)
{
    if (notice.code == PSN_SETACTIVE)
        show_side(page);
    // "None" cannot be chosen here, so OK numbers the texts only when the user sees this page.
    const bool is_done = !dialog_record<AppendSheet>(page).ordinals_wait || !IsWindowVisible(page);
    return notice.code == PSN_APPLY && sheet_answer(page, notice, is_done || text_number_selected_texts(page));
}

void text_show_text_input_sheet(HWND owner, AppendPage first_page)
{
    static constexpr SheetPage pages[] = {
        {"TEXTEINF", txt::text_hinzufuegen,
         dialog_procedure<text_look, set_up_text_page, on_text_command, on_text_notice>},
        {"TEXTORDNUNG", txt::ordnungszahlen,
         dialog_procedure<ordinals_look, set_up_ordinals_page, on_ordinals_command, on_ordinals_notice>}};
    AppendSheet sheet;
    LabelChange change;
    run_sheet(owner, txt::text_hinzufuegen, pages, static_cast<int>(first_page), true, &sheet);
    ser_take_words_along(change.before(), g_open.document);
    change.keep();
}
