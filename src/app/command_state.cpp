#include <algorithm>

#include "app/commands.h"
#include "app/menus.h"
#include "app/settings.h"
#include "canvas/canvas_state.h"
#include "canvas/new_element.h"
#include "database/document_link.h"
#include "doc/document_operations.h"
#include "doc/undo.h"
#include "formats/format_applier.h"
#include "formats/zoom_steps.h"
#include "overlays/envelope_aids.h"
#include "support/measure.h"
#include "ui/command_numbers.h"

// Commands that copy, turn, order or join what is on the label
static constexpr int for_elements[] = {940, 460, 600, 230, 550, 701, 710, 520, 510, 382,
                                       383, 238, 590, 169, 224, 440, 570, 890, 420, 269};
static constexpr int for_databases[] = {290, 370, 360, 450};
static constexpr int not_for_parts[] = {940, 12347, 960, 407, 226, 165, 250};  // which do not repeat on the sheet

template <size_t Count>
static bool is_one_of(const int (&commands)[Count], int number)
{
    return std::find(std::begin(commands), std::end(commands), number) != std::end(commands);
}

static bool suits_format(int zoom_command)
{
    const auto step = std::ranges::find(zoom_steps, zoom_command, &ZoomStep::command);
    return step == zoom_steps.end() || fmt_allows_zoom(g_open.document.format, step->percent);
}

static bool suits_document(int number)
{
    const Document& document = g_open.document;
    if (document.current_part >= 0 && is_one_of(not_for_parts, number))
        return false;
    if (is_one_of(for_elements, number))
        return !document.elements().empty();
    if (is_one_of(for_databases, number))
        return document.current_part < 0 && dbs_has_table();
    switch (number) {
    case command_save:
        return !doc_is_blank(document) || !g_open.path.empty();
    case command_print_sheet:
        return doc_any_elements(document) || doc_is_printed(document, document.current_label);
    case command_sheet_view:
        return g_open.sheet_view;
    case command_undo:
        return undo_step_count() > 0;
    case command_redo:
        return redo_step_count() > 0;
    case command_characters:
        return canvas_typed_text().has_value();
    case command_choose_work_area:
        return document.work_area_count > 0;
    case command_work_area_size:
        return document.work_area().defined;
    }
    return suits_format(number);
}

bool app_command_available(int number)
{
    const Command* command = app_find_command(number);
    return command && !g_canvas.commands_refused && app_command_is_built(number) &&
           suits_document(command->acts_as ? command->acts_as : number);
}

static bool is_known_envelope() { return fmt_standard_frame(g_open.document.format.code) != nullptr; }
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
