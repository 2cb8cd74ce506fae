#include <utility>

#include "canvas/text_place.h"
#include "geometry/next_element.h"
#include "geometry/selection_box.h"
#include "text_dialogs/text_pages.h"
#include "ui/controls/text.h"
#include "ui/controls/ui.h"
#include "ui/questions.h"

constexpr int id_blank = 123, id_first_anchor = 400;

static constexpr DialogControl controls[] = {
    {id_new_text_apply, txt::hiermit_uebernehmen_sie_die_32447},
    {id_next, txt::hiermit_wechseln_sie_zum_naechsten},
};
static constexpr DialogLook look = {
    .position_key = text_sheet_position,
    .banner = txt::text_aendern,
    .help_page = "Text_ändern.htm",
    .movie = "IM060701.SCM",
    .controls = controls,
};

static ElementRecord* changed_text()
{
    if (g_open.selection.empty())
        return nullptr;
    ElementRecord& element = g_open.document.elements()[g_open.selection[0]];
    return element.kind == ElementKind::text ? &element : nullptr;
}

// Blanks in place of the old text would also take the place of what is typed but not applied.
static void note_typing(HWND page, bool has_typed)
{
    dialog_record<TextSheet>(page).has_typed = has_typed;
    ui_enable(page, id_blank, changed_text() && !has_typed);
}

// As for typing. What the user chooses to stay in place then holds for all texts that he goes through.
static void propose_anchor(HWND page, const ElementRecord& text)
{
    if (dialog_record<TextSheet>(page).has_chosen_anchor || text.text.find_first_not_of(' ') == std::string::npos)
        return;
    const bool is_centred = text.has_state(state_centred) || text.is_arc_text();
    const TextAnchor anchor = is_centred ? TextAnchor::middle : canvas_find_hold(g_open.selection[0]).anchor;
    CheckRadioButton(page, id_first_anchor, id_first_anchor + 2, id_first_anchor + static_cast<int>(anchor));
}

static void text_load_text_change(HWND page)
{
    const ElementRecord* text = changed_text();
    for (const int control : {id_text, id_new_text_apply})
        ui_enable(page, control, text != nullptr);
    text_enable_next(page, id_next);
    ui_set_text(page, id_text, text ? text->text : "");
    if (text)
        propose_anchor(page, *text);
    note_typing(page, false);
    TextSheet& sheet = dialog_record<TextSheet>(page);
    if (const std::string refused = std::exchange(sheet.refused_text, ""); !refused.empty())
        if (sheet.refused_for == g_open.selection)
            ui_set_text(page, id_text, refused);
    ui_focus(page, id_text);
}

static void set_up(HWND page)
{
    SendDlgItemMessageA(page, id_text, EM_LIMITTEXT, max_text_length, 0);
    CheckRadioButton(page, id_first_anchor, id_first_anchor + 2, id_first_anchor);
    text_load_text_change(page);
}

static TextAnchor chosen_anchor(HWND page)
{
    int anchor = 0;
    while (anchor < 2 && !ui_is_checked(page, id_first_anchor + anchor))
        ++anchor;
    return static_cast<TextAnchor>(anchor);
}

// False: it does not fit, and the user can mend it.
static bool text_apply_text_change(HWND page, const std::string& new_text)
{
    if (!changed_text())
        return true;
    const bool done = text_replace_selected(page, new_text, chosen_anchor(page));
    if (done)
        note_typing(page, false);
    return done;
}

static bool is_entered(HWND page) { return GetKeyState(VK_RETURN) < 0 && GetFocus() == GetDlgItem(page, id_text); }

// False: the page stays, with the text that was refused.
static bool may_leave(HWND page)
{
    bool& has_typed = dialog_record<TextSheet>(page).has_typed;
    if (has_typed && (is_entered(page) || ui_ask_yes_no(page, txt::moechten_sie_den_text_aendern, txt::text_32955)))
        return text_apply_text_change(page, ui_get_text(page, id_text));
    has_typed = false;
    return true;
}

// The other pages have what makes a refused text fit.
static bool may_change_page(HWND page)
{
    const bool closes = is_entered(page);
    if (may_leave(page))
        return true;
    if (closes)
        return false;
    TextSheet& sheet = dialog_record<TextSheet>(page);
    sheet.refused_text = ui_get_text(page, id_text), sheet.refused_anchor = chosen_anchor(page);
    sheet.refused_for = g_open.selection;
    return true;
}

static void blank_text(HWND page)
{
    if (ElementRecord* text = changed_text()) {
        text->set_underlined(false), text->set_struck_out(false);
        text_apply_text_change(page, std::string(text->text.size(), ' '));
        text_load_text_change(page);
    }
}

INT_PTR CALLBACK TextChangePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (const auto done = dialog_look(page, look, message, wparam, lparam))
        return *done;
    const UINT notice = message == WM_NOTIFY ? reinterpret_cast<const NMHDR*>(lparam)->code : 0;
    if (message == WM_INITDIALOG)
        return set_up(page), FALSE;  // the focus is in the field
    if (notice == PSN_SETACTIVE)
        return text_load_text_change(page), FALSE;
    if (notice == PSN_KILLACTIVE || notice == PSN_QUERYCANCEL)  // for another page or for good
        return sheet_answer(page, *reinterpret_cast<const NMHDR*>(lparam),
                            notice == PSN_KILLACTIVE ? may_change_page(page) : may_leave(page));
    if (message != WM_COMMAND)
        return FALSE;
    switch (LOWORD(wparam)) {
    case id_text:
        if (HIWORD(wparam) == EN_CHANGE)
            note_typing(page, true);
        return TRUE;
    case id_new_text_apply:
        text_apply_text_change(page, ui_get_text(page, id_text));
        return TRUE;
    case id_first_anchor:
    case id_first_anchor + 1:
    case id_first_anchor + 2:
        dialog_record<TextSheet>(page).has_chosen_anchor = true;
        return TRUE;
    case id_blank:
        blank_text(page);
        return TRUE;
    case id_next:
        if (may_leave(page)) {
            text_select_next(geo_next_text_in_line);
            text_load_text_change(page);
        }
        return TRUE;
    }
    return FALSE;
}
