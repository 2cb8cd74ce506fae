#include "app/text_commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/new_element.h"
#include "canvas/selected_elements.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "geometry/label_shape.h"
#include "strings_main.h"
#include "support/message.h"
#include "text/new_text.h"
#include "text_dialogs/append_sheet.h"
#include "text_dialogs/arc_dialog.h"
#include "text_dialogs/charset_dialog.h"
#include "text_dialogs/circle_dialog.h"
#include "text_dialogs/text_changes.h"
#include "text_dialogs/text_sheet.h"
#include "text_dialogs/textbox_dialog.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

bool app_is_plain_text(const ElementRecord& element) { return element.kind == ElementKind::text; }

void app_show_text_sheet(int command)
{
    if (command == command_text && g_open.selection.empty())
        return app_insert_text(command);
    if (command == command_text && g_open.selection.size() > 1)
        return app_refuse(txt::bitte_markieren_sie_nur_einen_text);
    if (command == command_text && canvas_selected_elements().front()->kind == ElementKind::text_box) {
        const CommandDialog dialog;
        return text_show_textbox_dialog(g_hwnd_main);
    }
    const CommandDialog dialog(CommandDialog::typing);
    text_show_text_property_sheet(g_hwnd_main, command == command_font              ? TextPage::font
                                               : command == command_text_spacing    ? TextPage::spacing
                                               : command == command_text_attributes ? TextPage::attributes
                                                                                    : TextPage::text);
}

// A text that nothing is typed into goes again.
void app_insert_text(int)
{
    if (!doc_has_room_for())
        return;
    const CommandDialog dialog;
    ElementRecord text = text_new_element(" ");
    canvas_place_new_element(text);
    const LabelPoint begun = {text.left, text.top};
    LabelChange change;  // one step with all that the sheet does
    if (!canvas_insert_element(std::move(text)))
        return;
    text_show_text_property_sheet(g_hwnd_main, TextPage::text);
    Elements& elements = g_open.document.elements();
    if (!elements.empty() && app_is_plain_text(elements.back()) && elements.back().text == " ") {
        canvas_select({});
        elements.pop_back();
    } else if (!elements.empty() && elements.back().left == begun.x && elements.back().top == begun.y) {
        geo_leave_cut_corner(g_open.scene(), {&elements.back(), 1});  // it is longer now
    }
    change.keep();
}

void app_show_position(int)
{
    const CommandDialog dialog;
    if (std::ranges::all_of(canvas_selected_elements(),
                            [](const ElementRecord* element) { return app_is_plain_text(*element); }))
        text_show_text_property_sheet(g_hwnd_main, TextPage::position);
    else
        text_show_picture_position_dialog(g_hwnd_main);
}

void app_insert_text_box(int)
{
    if (!doc_has_room_for())
        return;
    canvas_select({});
    canvas_set_tool(ToolMode::frame_text_box);  // the dialog follows the frame
}

void app_show_characters(int)
{
    if (!text_show_charset_dialog(g_hwnd_main))
        ui_message(g_hwnd_main, txt::zeichensatzauswahl_waehrend_der);
}

void app_bend_text(int)
{
    const CommandDialog dialog;
    if (!text_bend_selected(g_hwnd_main))
        app_tell_unsuitable();
}

void app_make_text_circle(int)
{
    if (text_can_have_circle(g_open.document.format))
        return app_change_text_circle(0);
    if (!text_bend_selected_at_once())
        ui_message(g_hwnd_main, txt::gilt_nur_fuer_cd_beschriftung);
    app_finish_command();
}

void app_change_text_circle(int)
{
    const CommandDialog dialog;
    if (text_can_have_circle(g_open.document.format))
        text_show_circle_dialog(g_hwnd_main);
    else
        ui_message(g_hwnd_main, txt::gilt_nur_fuer_cd_beschriftung);
}

void app_append_text(int command)
{
    const CommandDialog dialog;
    text_show_text_input_sheet(g_hwnd_main, command == command_ordinals ? AppendPage::ordinals : AppendPage::text);
}

void app_join_text_with_line(int)
{
    if (!text_join_selected_with_line())
        ui_message(g_hwnd_main, txt::bitte_markieren_sie_mindestens_zwei_32873);
    app_finish_command();
}
