#include "text_dialogs/text_sheet.h"

#include <commctrl.h>

#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selected_elements.h"
#include "canvas/selecting.h"
#include "geometry/centring.h"
#include "geometry/next_element.h"
#include "strings_main.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "text_dialogs/text_pages.h"
#include "ui/controls/text.h"
#include "ui/controls/ui.h"
#include "ui/property_sheet.h"
#include "ui/quick_clicks.h"

void text_select_next(NextElement next)
{
    if (g_open.selection.size() != 1)
        return;
    canvas_select({next(g_open.scene(), g_open.selection[0])});
}

void text_enable_next(HWND page, int control)
{
    ui_enable(page, control, g_open.document.elements().size() > 1 && g_open.selection.size() == 1);
    ui_take_each_click(page, control);
}

bool text_change_by_typing(HWND page, const TextChange& change)
{
    auto& before_typing = dialog_record<TextSheet>(page).before_typing;
    if (!before_typing)
        before_typing = g_open.document;
    const Document before = *before_typing;  // the message of a refusal takes the focus
    if (text_change_targets(page, change))
        return true;
    change_label([&](Document& document) { document = before; });
    text_take_font_of(text_targets()[0]);
    return false;
}

// ---- Letter spacing

constexpr int id_arrows = 101;

static constexpr DialogControl spacing_controls[] = {
    {id_standard, txt::hiermit_setzen_sie_die_werte_zurueck},
    {id_next, txt::hiermit_wechseln_sie_zum_naechsten},
};
static constexpr DialogLook spacing_look = {
    .position_key = text_sheet_position,
    .banner = txt::zeichenabstand,
    .help_page = "Abstand_der_Buchstaben.htm",
    .movie = "IM060704.SCM",
    .controls = spacing_controls,
};

static bool has_fixed_spacing(const ElementRecord& text)
{
    return text.arc_amount != 0 || text.kind == ElementKind::text_box;
}

struct SpacingRange {
    int smallest, largest;
};

// Letters may come half over each other. The arrows lead as far apart as three of them are wide; a typed number may go
// further, as long as the label has room.
static SpacingRange spacing_range()
{
    const ElementRecord text = text_targets()[0];
    const int width = text_select_element_font(text).width(text.text.empty() ? 'x' : text.text[0]);
    return {-width / 2, 3 * width};
}

static void text_load_letter_spacing(HWND page)
{
    bool& loading = dialog_record<TextSheet>(page).loading;
    loading = true;
    const SpacingRange range = spacing_range();
    SendDlgItemMessageA(page, id_arrows, UDM_SETRANGE32, range.smallest, range.largest);
    const auto spacing = text_common([](const ElementRecord& text) { return text.spacing(); });
    ui_set_text(page, id_text_spacing, spacing ? std::to_string(*spacing) : "");
    loading = false;
    const bool has_text = !g_open.selection.empty() || canvas_typed_text();
    const bool is_free = has_text && !text_common(has_fixed_spacing).value_or(true);
    ui_enable(page, id_text_spacing, is_free);
    ui_enable(page, id_standard, is_free);
    ui_enable(page, id_justify, is_free && g_open.selection.size() > 1);
    text_enable_next(page, id_next);
}

static void take_spacing(HWND page)
{
    const auto spacing = ui_typed_number(page, id_text_spacing);
    if (!spacing)  // not typed to its end yet
        return;
    if (*spacing < spacing_range().smallest) {
        MessageBeep(0);
        return;
    }
    const bool done = text_change_by_typing(page, [spacing](ElementRecord& text) {
        text.set_spacing(*spacing);
        text.set_first_spacing(0);
    });
    if (!done)
        text_load_letter_spacing(page);
}

static void justify_selected()
{
    change_label([](Document&) { text_justify(canvas_selected_elements()); });
}

static void set_up_spacing(HWND page)
{
    dialog_record<TextSheet>(page).loading = true;
    CreateUpDownControl(
        WS_CHILD | WS_VISIBLE | UDS_ARROWKEYS | UDS_ALIGNRIGHT | UDS_NOTHOUSANDS | UDS_SETBUDDYINT | UDS_WRAP, 0, 0, 0,
        0, page, id_arrows, GetModuleHandleA(nullptr), GetDlgItem(page, id_text_spacing), 0, 0, 0);
    SendDlgItemMessageA(page, id_text_spacing, EM_LIMITTEXT, 3, 0);
    text_load_letter_spacing(page);
}

static void on_spacing_command(HWND page, int control, int notice)
{
    switch (control) {
    case id_text_spacing:
        if (notice == EN_CHANGE && !dialog_record<TextSheet>(page).loading)
            take_spacing(page);
        else if (notice == EN_KILLFOCUS) {
            dialog_record<TextSheet>(page).before_typing.reset();
            text_load_letter_spacing(page);  // a number that was not taken does not stay
        }
        return;
    case id_standard:
        return ui_set_text(page, id_text_spacing, "0");
    case id_justify:
        justify_selected();
        return text_load_letter_spacing(page);
    case id_next:
        text_select_next(geo_next_text_like_element);
        text_load_letter_spacing(page);
    }
}

// ---- Attributes

static constexpr DialogControl attribute_controls[] = {
    {id_next, txt::hiermit_wechseln_sie_zum_naechsten},
};
static constexpr DialogLook attribute_look = {
    .position_key = text_sheet_position,
    .banner = txt::attribute,
    .help_page = "Textattribute.htm",
    .movie = "IM060702.SCM",
    .controls = attribute_controls,
};

static void text_load_text_attributes(HWND page)
{
    const auto may_be_centred = [](const ElementRecord& text) { return text.has_trait(trait_stays_centred); };
    text_show_check(page, id_text_centred, [](const ElementRecord& text) { return text.has_state(state_centred); });
    text_show_check(page, id_kept_in_place,
                    [](const ElementRecord& text) { return text.has_state(state_kept_in_place); });
    const bool has_selection = !g_open.selection.empty();
    ui_enable(page, id_text_centred, has_selection && text_common(may_be_centred).value_or(false));
    ui_enable(page, id_kept_in_place, has_selection);
    text_enable_next(page, id_next);
}

static void change_attribute(HWND page, int control)
{
    const bool on = !ui_is_checked(page, control);  // what some have, all get
    LabelChange change;
    for (ElementRecord* element : canvas_selected_elements())
        if (control == id_text_centred)
            geo_keep_centred(g_open.scene(), *element, on);
        else
            element->set_state(state_kept_in_place, on);
    change.keep();
    text_load_text_attributes(page);
}

static void on_attribute_command(HWND page, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    if (control == id_text_centred || control == id_kept_in_place) {
        change_attribute(page, control);
    } else if (control == id_next) {
        text_select_next(geo_next_text_like_element);
        text_load_text_attributes(page);
    }
}

// ---- The sheet

void text_show_text_property_sheet(HWND owner, TextPage first_page)
{
    static constexpr SheetPage pages[] = {
        {"FONTNEU", txt::schriftart_waehlen, FontPageProc},
        {"FONTABSTAND", txt::zeichenabstand,
         dialog_procedure<spacing_look, set_up_spacing, on_spacing_command, load_when_shown<text_load_letter_spacing>>},
        {"FONTATTRIB", txt::attribute,
         dialog_procedure<attribute_look, text_load_text_attributes, on_attribute_command,
                          load_when_shown<text_load_text_attributes>>},
        {"FONTTEXTCHANGE", txt::text_aendern, TextChangePageProc},
        {"FONTPOSITION", txt::position, TextPositionPageProc},
    };
    LabelChange change;
    TextSheet sheet;
    run_sheet(owner, txt::text_32955, pages, static_cast<int>(first_page), false, &sheet);
    if (!sheet.refused_text.empty() && sheet.refused_for == g_open.selection)
        text_replace_selected(owner, sheet.refused_text, sheet.refused_anchor);
    change.keep();
}
