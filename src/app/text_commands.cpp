#include "app/text_commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "canvas/mouse.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "doc/live_change.h"
#include "geometry/orientation.h"
#include "strings_main.h"
#include "support/message.h"
#include "text/new_text.h"
#include "text_dialogs/append_sheet.h"
#include "text_dialogs/arc_dialog.h"
#include "text_dialogs/char_color_dialog.h"
#include "text_dialogs/charset_dialog.h"
#include "text_dialogs/circle_dialog.h"
#include "text_dialogs/shape_dialog.h"
#include "text_dialogs/text_changes.h"
#include "text_dialogs/text_sheet.h"
#include "text_dialogs/textbox_dialog.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

static bool is_plain(const ElementRecord& element) { return element.kind == ElementKind::text; }

static bool some_text_selected()
{
    if (!g_open.selection.empty())
        return true;
    ui_message(g_hwnd_main, txt::bitte_markieren_sie_mindestens_einen_32891);
    return false;
}

void app_show_text_sheet(int command)
{
    if (command == command_text && g_open.selection.empty())
        return app_insert_text(command);
    // With nothing selected the font is that of the text being typed, else of the next one.
    if (command != command_font && !some_text_selected())
        return;
    if (!app_select_suitable(command == command_font ? text_is_text_like : is_plain))
        return;
    if (command == command_text && g_open.selection.size() > 1)
        return app_refuse(txt::bitte_markieren_sie_nur_einen_text);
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
    text.move_to(canvas_new_element_place());
    geo_place_rotated(g_open.scene(), text);
    LiveChange change;  // one step with all that the sheet does
    if (!canvas_insert_element(std::move(text)))
        return;
    text_show_text_property_sheet(g_hwnd_main, TextPage::text);
    Elements& elements = g_open.document.elements();
    if (!elements.empty() && is_plain(elements.back()) && elements.back().text == " ") {
        canvas_select({});
        elements.pop_back();
    }
    change.keep();
}

void app_show_position(int)
{
    if (g_open.selection.empty())
        return app_refuse(txt::bitte_waehlen_sie_ein_element_aus_mit_2952);
    const CommandDialog dialog;
    if (std::ranges::all_of(app_selected_elements(), [](const ElementRecord* element) { return is_plain(*element); }))
        text_show_text_property_sheet(g_hwnd_main, TextPage::position);
    else
        text_show_picture_position_dialog(g_hwnd_main);
}

void app_show_font_dialog(int)
{
    if (!app_select_suitable(text_is_text_like))
        return;
    const CommandDialog dialog(CommandDialog::typing);
    text_show_font_dialog(g_hwnd_main);
}

void app_show_textbox(int)
{
    if (g_open.selection.empty()) {
        if (doc_has_room_for())
            canvas_set_tool(ToolMode::frame_text_box);  // the dialog follows the frame
        return;
    }
    const auto is_text_box = [](const ElementRecord& element) { return element.kind == ElementKind::text_box; };
    if (g_open.selection.size() > 1 && !app_select_suitable(is_text_box))
        return;
    const CommandDialog dialog;
    text_show_textbox_dialog(g_hwnd_main);
}

void app_show_characters(int)
{
    if (!text_show_charset_dialog(g_hwnd_main))
        ui_message(g_hwnd_main, txt::zeichensatzauswahl_waehrend_der);
}

void app_bend_text(int)
{
    if (!some_text_selected())
        return;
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
    if (!some_text_selected() || !app_select_suitable(is_plain))
        return;
    const CommandDialog dialog;
    text_show_text_input_sheet(g_hwnd_main, command == command_ordinals ? AppendPage::ordinals : AppendPage::text);
}

void app_shape_text(int)
{
    if (g_open.selection.empty())
        return app_refuse(txt::bitte_waehlen_sie_ein_element_aus_mit_2952);
    if (!app_selected_elements()[0]->has_trait(trait_becomes_shape))
        return app_tell_unsuitable();
    if (g_open.selection.size() > 1)
        return app_refuse(txt::bitte_waehlen_sie_ein_element_aus_mit_2952);
    const CommandDialog dialog;
    text_show_text_shape_dialog(g_hwnd_main);
}

void app_color_characters(int)
{
    if (!some_text_selected())
        return;
    const auto elements = app_selected_elements();
    if (std::ranges::none_of(elements, [](const ElementRecord* e) { return text_can_have_char_colors(*e); }))
        return app_tell_unsuitable();
    const CommandDialog dialog;
    text_show_char_color_dialog(g_hwnd_main);
}

void app_join_text_with_line(int)
{
    if (!text_join_selected_with_line())
        ui_message(g_hwnd_main, txt::bitte_markieren_sie_mindestens_zwei_32873);
    app_finish_command();
}
