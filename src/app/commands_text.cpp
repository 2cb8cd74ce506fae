#include "app/commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/font_boxes.h"
#include "canvas/canvas_state.h"
#include "canvas/element_commands.h"
#include "canvas/go_on_typing.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/new_element.h"
#include "canvas/selected_elements.h"
#include "canvas/selecting.h"
#include "canvas/view_aids.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/label_shape.h"
#include "geometry/new_element_fit.h"
#include "geometry/selection.h"
#include "strings_main.h"
#include "support/message.h"
#include "text/char_color_presets.h"
#include "text/new_text.h"
#include "text_dialogs/append_sheet.h"
#include "text_dialogs/arc_dialog.h"
#include "text_dialogs/char_color_dialog.h"
#include "text_dialogs/charset_dialog.h"
#include "text_dialogs/circle_dialog.h"
#include "text_dialogs/shape_dialog.h"
#include "text_dialogs/text_sheet.h"
#include "text_dialogs/textbox_dialog.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"
#include "ui/questions.h"

static bool is_plain_text(const ElementRecord& element) { return element.kind == ElementKind::text; }

// Where the caret waits for a first letter, it begins there. A text that nothing is typed into goes again.
static void insert_text(int)
{
    if (!doc_has_room_for())
        return;
    const auto typing = canvas_present_typing();
    const CommandDialog dialog;
    ElementRecord text = text_new_element(" ");
    if (typing && typing->text.text.empty())
        text.move_to({typing->text.left, typing->text.top}), text.angle = typing->text.angle;
    else
        canvas_place_new_element(text);
    const LabelPoint begun = {text.left, text.top};
    LabelChange change;  // one step with all that the sheet does
    if (!canvas_insert_element(std::move(text)))
        return;
    text_show_text_property_sheet(g_hwnd_main, TextPage::text);
    Elements& elements = g_open.document.elements();
    if (!elements.empty() && is_plain_text(elements.back()) && elements.back().text == " ") {
        canvas_select({});
        elements.pop_back();
    } else if (!elements.empty() && elements.back().left == begun.x && elements.back().top == begun.y) {
        geo_leave_cut_corner(g_open.scene(), {&elements.back(), 1});  // it is longer now
    }
    change.keep();
}

static void show_text_sheet(int command)
{
    const CommandDialog dialog(CommandDialog::typing);
    text_show_text_property_sheet(g_hwnd_main, command == command_font              ? TextPage::font
                                               : command == command_text_spacing    ? TextPage::spacing
                                               : command == command_text_attributes ? TextPage::attributes
                                                                                    : TextPage::text);
}

static void change_or_insert_text(int command)
{
    if (g_open.selection.empty())
        return insert_text(command);
    if (g_open.selection.size() > 1)
        return app_refuse(txt::bitte_markieren_sie_nur_einen_text);
    if (canvas_selected_elements().front()->kind != ElementKind::text_box)
        return show_text_sheet(command);
    const CommandDialog dialog;
    text_show_textbox_dialog(g_hwnd_main);
}

static void insert_text_box(int)
{
    if (!doc_has_room_for())
        return;
    canvas_select({});
    canvas_set_tool(ToolMode::frame_text_box);  // the dialog follows the frame
}

static void show_characters(int)
{
    if (!text_show_charset_dialog(g_hwnd_main))
        ui_message(g_hwnd_main, txt::zeichensatzauswahl_waehrend_der);
}

static void bend_text(int)
{
    const CommandDialog dialog;
    if (!text_bend_selected(g_hwnd_main))
        app_tell_unsuitable();
}

static void change_text_circle(int)
{
    const CommandDialog dialog;
    if (text_can_have_circle(g_open.document.format))
        text_show_circle_dialog(g_hwnd_main);
    else
        ui_message(g_hwnd_main, txt::gilt_nur_fuer_cd_beschriftung);
}

static void make_text_circle(int)
{
    if (std::ranges::any_of(canvas_selected_elements(), &ElementRecord::is_table_value))
        return app_refuse(txt::felder_stehen_immer_gerade);
    if (text_can_have_circle(g_open.document.format))
        return change_text_circle(0);
    const CommandDialog dialog;
    if (!text_bend_selected_at_once(g_hwnd_main))
        ui_message(g_hwnd_main, txt::gilt_nur_fuer_cd_beschriftung);
}

static void show_append_sheet(int command)
{
    const CommandDialog dialog;
    text_show_text_input_sheet(g_hwnd_main, command == command_ordinals ? AppendPage::ordinals : AppendPage::text);
}

static void join_text_with_line(int)
{
    if (!text_join_selected_with_line())
        ui_message(g_hwnd_main, txt::bitte_markieren_sie_mindestens_zwei_32873);
    app_finish_command();
}

static void split_text(int)
{
    if (!g_open.document.elements().empty() && !canvas_split_editbox_texts())
        canvas_set_tool(ToolMode::split_text);
    app_finish_command();
}

// Letters that only the rest has keep their colours.
static void append_text(ElementRecord& text, const ElementRecord& rest)
{
    if (text.has_state(state_char_colors) || rest.has_state(state_char_colors)) {
        auto colors = text_char_colors(text);
        const auto added = text_char_colors(rest);
        for (const char letter : rest.text)
            if (text.text.find(letter) == std::string::npos)
                colors[static_cast<uint8_t>(letter)] = added[static_cast<uint8_t>(letter)];
        text.char_colors.set(colors);
        text.set_state(state_char_colors, true);
    }
    text.text += rest.text;
}

static void join_texts(int)
{
    g_document_events.leave_tool_mode();
    if (g_open.selection.size() > 2)
        return app_refuse(txt::bitte_markieren_sie_zwei_elemente);

    Elements& elements = g_open.document.elements();
    const auto seen_left = [&](int text) { return geo_get_element_view_box(g_open.scene(), elements[text]).left; };
    int first = g_open.selection[0], second = g_open.selection[1];
    if (seen_left(second) < seen_left(first))
        std::swap(first, second);
    LabelChange change;
    const Document before = g_open.document;
    append_text(elements[first], elements[second]);
    if (elements[first].text.size() > max_side_text_length ||
        !view_settle_text({before, g_open.view}, first, g_open.document, elements[first], TextStays::as_placed)) {
        ui_error(g_canvas.canvas, doc_no_room_for(elements[first]));
        return;
    }
    doc_remove_element(elements, second);
    change.keep();
    canvas_select({});
    app_finish_command();
}

static void keep_in_place(int command)
{
    const bool keep = command == command_keep_in_place;
    const bool was_kept = std::ranges::any_of(canvas_selected_elements(), [](const ElementRecord* element) {
        return element->has_state(state_kept_in_place);
    });
    app_set_state_of_selection(state_kept_in_place, keep);
    if (keep || was_kept)
        ui_show_notice(keep ? txt::markierte_texte_koennen_nicht_mehr : txt::texte_koennen_wieder_verschoben);
    canvas_select({});
    app_finish_command();
}

static bool has_font(const ElementRecord& element) { return element.has_font(); }
static bool is_text(const ElementRecord& element) { return element.is_text(); }
static bool is_text_or_box(const ElementRecord& element)
{
    return is_plain_text(element) || element.kind == ElementKind::text_box;
}

static constexpr int no_text = txt::bitte_markieren_sie_mindestens_einen_32891,
                     not_one = txt::bitte_waehlen_sie_ein_element_aus_mit_2952;
static constexpr Needed plain_texts = or_typed_text({no_text, 1, INT_MAX, is_plain_text, true}),
                        texts_and_boxes_if_any = {0, 0, INT_MAX, is_text_or_box, true},
                        texts_if_any = {0, 0, INT_MAX, has_font, true}, text_or_none = or_typed_text({0, 0}),
                        bold_texts_if_any = {0, 0, INT_MAX, is_text, true},
                        texts_with_colors = or_typed_text({no_text, 1, INT_MAX, text_can_have_char_colors, true}),
                        bent_text = or_typed_text({txt::bitte_markieren_sie_nur_einen_text, 1, 1, text_can_be_bent}),
                        two_texts = {txt::bitte_markieren_sie_mindestens_zwei_2970, 2, INT_MAX, is_plain_text},
                        shaped_text = or_typed_text({not_one, 1, 1, has_trait<trait_becomes_shape>}),
                        kept_elements = {not_one, 1, INT_MAX, has_state<state_kept_in_place>, true};

static constexpr Command commands[] = {
    {command_type_new_text, "Texteingabe.htm", "IM060701.SCM", insert_text},
    {command_text, "Texteingabe.htm", "IM060701.SCM", change_or_insert_text, &texts_and_boxes_if_any},
    {command_text_attributes, "Textattribute.htm", "IM060702.SCM", show_text_sheet, &plain_texts, 0,
     "Text_immer_mittig.htm"},
    {command_text_spacing, "Abstand_der_Buchstaben.htm", "IM060704.SCM", show_text_sheet, &plain_texts},
    {command_font, "Text_Schriftart_ändern.htm", "IM0604.SCM", show_text_sheet, &texts_if_any},
    {command_font_dialog, "Text_Schriftart_ändern.htm", "IM0604.SCM",
     opens<text_show_font_dialog, CommandDialog::typing>, &texts_if_any},
    {command_bold, "Die_Symbolleiste.htm", "IS0012.SCM", does<tb_switch_bold>, &bold_texts_if_any},
    {command_character_color, "Zeichenfarbe.htm", "IM0616.SCM", opens<text_show_char_color_dialog>, &texts_with_colors},
    {command_append_text, "Text_anfügen.htm", "IM040102.SCM", show_append_sheet, &plain_texts},
    {command_ordinals, "Ordnungszahlen_vor_den_Text.htm", "IM0407.SCM", show_append_sheet, &plain_texts},
    {command_characters, "Zeichensatz_und_Sonderzeichen.htm", "IM040103.SCM", show_characters},
    {command_text_box, "TextBox.htm", "IM040105.SCM", insert_text_box},
    {command_text_arc, "Textbogen_erstellen.htm", "IM060705.SCM", bend_text, &bent_text},
    {command_text_circle, "Textkreis_erstellen.htm", "IM060707.SCM", make_text_circle, &text_or_none, not_for_parts},
    {command_change_text_circle, "Textkreis_erstellen.htm", "IM060707.SCM", change_text_circle},
    {command_text_shape, "Textform_erstellen.htm", "IM060706.SCM", opens<text_show_text_shape_dialog>, &shaped_text},
    {command_join_text_with_line, "Text_mit_Freihandlinie_verbinden.htm", "IM060708.SCM", join_text_with_line},
    {command_split_text, "Text_trenne.htm", "IM060709.SCM", split_text, nullptr, needs_elements},
    {command_join_texts, "Text_zusammensetzen.htm", "IM060710.SCM", join_texts, &two_texts},
    {command_keep_in_place, "VariableDialogbox___Schriftart_Attribute.htm", "IM0614.SCM", keep_in_place, &an_element},
    {command_movable, "VariableDialogbox___Schriftart_Attribute.htm", "IM0615.SCM", keep_in_place, &kept_elements},
};
const std::span<const Command> text_commands = commands;
