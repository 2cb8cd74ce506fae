#include <algorithm>

#include "app/command_steps.h"
#include "app/commands.h"
#include "app/menus.h"
#include "app/settings.h"
#include "canvas/canvas_state.h"
#include "canvas/new_element.h"
#include "canvas/register_page.h"
#include "canvas/selected_elements.h"
#include "database/document_link.h"
#include "database/fill_label.h"
#include "doc/document_operations.h"
#include "doc/undo.h"
#include "formats/format_applier.h"
#include "formats/zoom_steps.h"
#include "geometry/mirroring.h"
#include "overlays/envelope_aids.h"
#include "support/measure.h"
#include "text_dialogs/circle_dialog.h"
#include "ui/command_numbers.h"

static bool suits_format(int zoom_command)
{
    const auto step = std::ranges::find(zoom_steps, zoom_command, &ZoomStep::command);
    return step == zoom_steps.end() || fmt_allows_zoom(g_open.document.format, step->percent);
}

static bool has_what_it_needs(int traits)
{
    const Document& document = g_open.document;
    if (document.current_part >= 0 && traits & (not_for_parts | needs_table))
        return false;
    if (document.elements().empty() && traits & needs_elements)
        return false;
    return !(traits & needs_table) || dbs_has_table();  // which looks for the file, perhaps on a slow server
}

static bool is_known_envelope() { return fmt_standard_frame(g_open.document.format.code).has_value(); }

static bool any_selected(bool (*is_meant)(const ElementRecord&))
{
    return std::ranges::any_of(canvas_selected_elements(),
                               [=](const ElementRecord* element) { return is_meant(*element); });
}

static bool suits_document(int number)
{
    const Document& document = g_open.document;
    switch (number) {
    case command_copy_to_other_labels:
    case command_clear_labels:
        return document.labels.size() + document.parts.size() > 1;
    case command_bold:
        return !g_open.selection.empty() || canvas_typed_text();
    case command_same_size:
    case command_same_height:
    case command_same_width:  // one gives its size to the others
        return std::ranges::count_if(canvas_selected_elements(),
                                     [](const ElementRecord* e) { return e->has_trait(trait_gives_size); }) <= 1;
    case command_mirror_surface:
        return std::ranges::all_of(document.elements(), geo_can_be_mirrored);
    case command_turn_all_half:
        return std::ranges::all_of(document.elements(), allows<refuses_turned_copies>);
    case command_cut_out_picture:
        return any_selected([](const ElementRecord& element) { return element.has_picture(); });
    case command_unlock:
    case command_unlock_all:
        return std::ranges::any_of(document.elements(),
                                   [](const ElementRecord& e) { return e.has_state(state_locked); });
    case command_text_circle:
        return text_can_have_circle(document.format) || (g_open.selection.empty() && canvas_typed_text()) ||
               (g_open.selection.size() == 1 &&
                any_selected([](const ElementRecord& element) { return element.kind == ElementKind::text; }));
    case command_change_text_circle:
        return text_can_have_circle(document.format);
    case command_show_records:
    case command_print_records:
        return dbs_has_fields(document);
    case command_register_lines:
    case command_folder_help_line:
        return view_can_have_register(document.format);
    case command_envelope_address:
    case command_envelope_flap:
        return is_known_envelope();
    case command_save:
    case command_save_as:
        return !doc_is_blank(document) || !g_open.path.empty();
    case command_print_sheet:
        return doc_any_elements(document) || doc_is_printed(document, document.current_label);
    case command_sheet_view:
        return g_open.sheet_view;
    case command_select_nothing:
        return !g_open.selection.empty();
    case command_delete:
        return !g_open.selection.empty() || g_canvas.caret_shown;
    case command_undo:
        return undo_step_count() > 0;
    case command_redo:
        return redo_step_count() > 0;
    case command_characters:
        return canvas_typed_text().has_value();
    case command_choose_work_area:
        return document.work_area_count > 0;
    case command_work_area_size:
        return document.work_area().has_value();
    }
    return suits_format(number);
}

bool app_command_available(int number, bool by_key)
{
    const Command* command = app_find_command(number);
    if (command && g_canvas.tool.mode == ToolMode::help_pointer)  // which explains it in any case
        return true;
    if (!command || g_canvas.commands_refused || !app_command_is_built(number))
        return false;
    const Command* acting = app_find_acting(number);
    return has_what_it_needs(command->traits | acting->traits) && (by_key || !app_missing_selection(acting->needed)) &&
           suits_document(acting->number);
}

static const EnvelopeAids& envelope_aids() { return fmt_envelope_aids(g_open.document.format); }

bool app_command_checked(int number)
{
    if (const SwitchRow* row = app_find_switch(number))
        return *row->value;
    switch (number) {
    case command_unit_pixel:
        return measure_unit == MeasureUnit::pixel;
    case command_unit_mm:
        return measure_unit == MeasureUnit::mm;
    case command_unit_inch:
        return measure_unit == MeasureUnit::inch;
    case command_envelope_address:
        return is_known_envelope() && envelope_aids().frame.shown;
    case command_envelope_flap:
        return is_known_envelope() && envelope_aids().flap_view > 0;
    case command_whole_label:
        return g_canvas.fit_page;
    case command_sheet_view:
        return g_canvas.sheet_only;
    case command_show_card_centre:
        return g_canvas.card_centre;
    }
    return !g_canvas.fit_page && !g_canvas.sheet_only && number >= zoom_steps.front().command &&
           number <= zoom_steps.back().command && zoom_step_of_command(number).divisor == g_open.view.zoom;
}
